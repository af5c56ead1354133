#pragma once

#include <string>
#include <vector>

#include "game/dungeon/usables/usable_object.h"
#include "game/foundation/constants.h"
#include "game/items/forward.h"

class LocationManager_Camp;

namespace engine {
class Random;
}

// The quality of what a statue gives for a victim of that level.
Qualities sacrificeQuality(int victimLevel, engine::Random& dice);

// A statue that watches those who have companions, and pays for one with a cursed thing.
class UO_SacrificeCompanion : public IUO {
 public:
  engine::Ref<engine::SceneObject> template_sacrificeCompanionUI;
  std::vector<engine::Ref<engine::SceneObject>> enableOnActivate;  // seen after the sacrifice
  engine::Ref<engine::SceneObject> part_head;
  float rotateHeadSpeed = 0;
  float maxHeadAngle = 30;    // degrees to either side
  float chanceResist = 0.2f;  // that the victim turns on the hero
  engine::Ref<engine::Sound> sfx_onFail;
  engine::Ref<engine::Sound> sfx_onSuccess;
  engine::Ref<engine::SceneObject> reward_point;
  std::vector<engine::Ref<ItemEffectCurse>> reward_cursesArray;
  std::vector<engine::Ref<SO_Item>> reward_dropItems;
  std::string changeSavePathAfterUse;  // template that saves hold from then on

  // State
  bool activated = false;  // a victim is chosen
  bool finished = false;   // and dead
  float defaultRot = 0;    // of the head
  bool hasPets = false;    // the last hero who came
  int victimLevel = 0;

  void Initialize() override;
  void OnEnter(engine::Ref<engine::SceneObject> thing) override;
  bool Condition(engine::Ref<Creature> hero) override { return !activated || finished; }
  void OnStay() override;
  void StayWithoutTarget() override;
  void OnUse() override;
  void Activate(engine::Ref<Creature> creature);
  engine::Routine WaitWhileCreatureDie(engine::Ref<Creature> creature);
  void RewardPlayer();
  void finish();  // it has served the heroes of this program

 private:
  engine::Ref<Character> giver_;  // whose companion it was
};

// The trapper improves companions.
class UO_PetsTrapper : public IUO_NPC {
 public:
  engine::Ref<engine::SceneObject> template_petStatsUI;
  engine::Ref<LocationManager_Camp> campManager;

  void OnUse() override;
};

// The mystic takes perks away.
class UO_RemovePerks : public IUO_NPC {
 public:
  engine::Ref<engine::SceneObject> template_removePerksUI;

  void OnUse() override;
};
