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

// Returns the quality of the reward for sacrificing a companion of that level.
Qualities sacrificeQuality(int victimLevel, engine::Random& dice);

// A statue that watches heroes with companions, and gives a cursed item for sacrificing one.
class UO_SacrificeCompanion : public IUO {
 public:
  engine::Ref<engine::SceneObject> template_sacrificeCompanionUI;
  std::vector<engine::Ref<engine::SceneObject>> enableOnActivate;  // shown after the sacrifice
  engine::Ref<engine::SceneObject> part_head;
  float rotateHeadSpeed = 0;
  float maxHeadAngle = 30;    // degrees to either side
  float chanceResist = 0.2f;  // that the companion attacks the hero
  engine::Ref<engine::Sound> sfx_onFail;
  engine::Ref<engine::Sound> sfx_onSuccess;
  engine::Ref<engine::SceneObject> reward_point;
  std::vector<engine::Ref<ItemEffectCurse>> reward_cursesArray;
  std::vector<engine::Ref<SO_Item>> reward_dropItems;
  std::string changeSavePathAfterUse;  // template for saves after the sacrifice

  // State
  bool activated = false;  // a companion has been chosen
  bool finished = false;   // the companion is dead
  float defaultRot = 0;    // of the head, in degrees
  bool hasPets = false;    // whether the last hero nearby had companions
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
  void finish();  // marks it as used for the players of this game

 private:
  engine::Ref<Character> giver_;  // the hero who gave the companion
};

// The trapper, who improves companions.
class UO_PetsTrapper : public IUO_NPC {
 public:
  engine::Ref<engine::SceneObject> template_petStatsUI;
  engine::Ref<LocationManager_Camp> campManager;

  void OnUse() override;
};

// The mystic, who removes perks.
class UO_RemovePerks : public IUO_NPC {
 public:
  engine::Ref<engine::SceneObject> template_removePerksUI;

  void OnUse() override;
};
