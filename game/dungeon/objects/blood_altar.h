#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/items/forward.h"
#include "game/monsters/mob.h"

// Drinks the deaths of monsters near it, a rune for each, and pays when all runes burn.
class BloodAltar : public engine::Component {
 public:
  float activationRadius = 3;
  std::vector<Mob::MobClassess> targetMobClasses;

  // One of each for every sacrifice
  std::vector<engine::Ref<engine::Sprite>> sprites_runes;
  std::vector<engine::Ref<engine::Sprite>> sprites_lines;
  std::vector<engine::Ref<engine::SceneObject>> pointsForSpheres;  // where the blood flies
  engine::Colour color_active_runes{0, 0, 0, 0};
  engine::Colour color_active_lines{0, 0, 0, 0};

  // The reward: one object, or one item
  std::vector<engine::Ref<engine::SceneObject>> spawnOnSacrificeDone;
  std::vector<engine::Ref<SO_Item>> spawnOnSactificeDone_Items;
  std::vector<Qualities> spawnOnSactificeDone_ItemsQualities;
  std::vector<engine::Ref<ItemEffectCurse>> spawnOnSactificeDone_ItemsCurses;

  engine::Ref<engine::SceneObject> particles_OnActivate;
  std::vector<engine::Ref<engine::Sound>> sfx_onGetSacrifice;
  engine::Ref<engine::Sound> sfx_onActivate;
  engine::Ref<engine::Sound> sfx_onDone;

  // State
  bool _wasAdded = false;  // listens to deaths
  int _maxIndex = 0;       // sacrifices that it needs

  void started() override;
  void destroyed() override;
  int GetSacrificeCounter() const { return sacrifices; }
  void SetSacrificeCounter(int value) { sacrifices = value; }
  bool isToPay() const;                            // it is full, and the reward comes in a moment
  void OnGetSacrifice(engine::Ref<Mob> mob = {});  // none: counts wherever it happened
  void UpdateState(bool activateBonus);
  void SpawnLootManually();

 private:
  void stopListening();
  void giveReward();

  int sacrifices = 0;
};
