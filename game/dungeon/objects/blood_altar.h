#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/items/forward.h"
#include "game/monsters/mob.h"

// Each monster that dies nearby lights a rune. When all are lit, the altar gives a reward.
class BloodAltar : public engine::Component {
 public:
  float activationRadius = 3;
  std::vector<Mob::MobClassess> targetMobClasses;

  // One of each per sacrifice
  std::vector<engine::Ref<engine::Sprite>> sprites_runes;
  std::vector<engine::Ref<engine::Sprite>> sprites_lines;
  std::vector<engine::Ref<engine::SceneObject>> pointsForSpheres;  // targets of the flying blood
  engine::Colour color_active_runes{0, 0, 0, 0};
  engine::Colour color_active_lines{0, 0, 0, 0};

  // The reward: one of the objects or items
  std::vector<engine::Ref<engine::SceneObject>> spawnOnSacrificeDone;
  std::vector<engine::Ref<SO_Item>> spawnOnSactificeDone_Items;
  std::vector<Qualities> spawnOnSactificeDone_ItemsQualities;
  std::vector<engine::Ref<ItemEffectCurse>> spawnOnSactificeDone_ItemsCurses;

  engine::Ref<engine::SceneObject> particles_OnActivate;
  std::vector<engine::Ref<engine::Sound>> sfx_onGetSacrifice;
  engine::Ref<engine::Sound> sfx_onActivate;
  engine::Ref<engine::Sound> sfx_onDone;

  // State
  bool _wasAdded = false;  // listening to deaths
  int _maxIndex = 0;       // sacrifices needed

  void started() override;
  void destroyed() override;
  int GetSacrificeCounter() const { return sacrifices; }
  void SetSacrificeCounter(int value) { sacrifices = value; }
  bool owesReward() const;                         // complete, but the reward is still to come
  void OnGetSacrifice(engine::Ref<Mob> mob = {});  // empty: counts wherever it happened
  void UpdateState(bool activateBonus);
  void SpawnLootManually();

 private:
  void stopListening();
  void giveReward();

  int sacrifices = 0;
};
