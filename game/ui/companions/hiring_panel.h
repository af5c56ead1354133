#pragma once

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/monsters/forward.h"

class AIBehaviorDatabase;

// Shows the abilities and the price of a creature that can be hired.
class HiringController : public engine::Component {
 public:
  bool PetsShopScreen = false;  // in the fortress: only one price, in gems
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> txt_Title, txt_Lvl, txt_hp, txt_mp, txt_dmg, txt_def;
  engine::Ref<engine::Label> txt_spdMove, txt_spdFight;
  engine::Ref<engine::Label> txt_PriceGold, txt_PriceGems;  // each on its buy button
  engine::Ref<engine::SceneObject> EffectsContainer, EffectGO;
  engine::Ref<AIBehaviorDatabase> AiBehDatabase;

  void ShowPetStats(engine::Ref<Creature> creature, bool fullHP);  // fullHP: only maxima
  // Shows the creature as it would be at that level.
  void ShowPetStats(engine::Ref<Creature> creature, int lvl, float healthShare);
  void UpdateEffects(engine::Ref<AIController> ai);
  void UpdateBuyButtons(bool showBuyGold, bool showBuyGems);

  void frame() override;

 private:
  void showHead(Creature& creature, int level);
  void showRest(Creature& creature);
  void showPrices(Creature& creature);
};
