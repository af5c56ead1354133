#pragma once

#include <string>

#include "engine/core/component.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

struct AIBehaviorData;

// Returns the whole creature, whose body is often only one of several pictures.
engine::Ref<engine::Picture> portraitOf(Creature& creature);

// A slot for a hunter's prey: filled, empty or locked.
class BestiaryCreaturePreview : public engine::Component {
 public:
  engine::Ref<engine::Image> img_creaturePreview;  // its parent's image is the background
  engine::Ref<engine::Image> img_creatureRank, img_previewLocked;
  engine::Ref<engine::Label> txt_creatureName, txt_creatureDescription;
  engine::Vec2 defaultPreviewSize;

  void SetCreature(engine::Ref<Mob> creature);  // empty: clears the slot
  void SetLocked();

  void created() override;
};

// A creature that a skill summons. Clicking it shows details.
class CreaturePreview_Simple : public engine::Component {
 public:
  engine::Ref<engine::Image> img_icon;
  engine::Ref<engine::Label> label_title, label_stat_HP, label_stat_Dmg;
  engine::Ref<engine::Image> img_statUpgrArrow_HP, img_statUpgrArrow_Dmg;

  engine::Ref<Creature> tempCreature;
  int tempLvl = -1;  // -1: the creature's own values

  void Initialize(engine::Ref<Creature> creature, bool titleToUpper);
  void AddToTitle(const std::string& text, bool prefix);
  void SetUpgraded(bool hp);  // true: health; false: damage
  void SetLvl(int lvl, float healthShare = 1);
  void Btn_OnClick();

 private:
  float healthShare_ = 1;  // share of the health at `tempLvl`
};

// One ability of a creature.
class AIBehaviorDataUI : public engine::Component {
 public:
  engine::Ref<engine::Image> icon;
  engine::Ref<engine::Label> title, description;

  void Initialize(BEHAVIORS behaviour, const AIBehaviorData& data);
  void Initialize(ADDITIONAL_BEHAVIORS behaviour, const AIBehaviorData& data);

 private:
  void fill(const std::string& key, const AIBehaviorData& data);
};
