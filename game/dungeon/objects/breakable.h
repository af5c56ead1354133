#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/items/forward.h"

// A wall that can be broken. It may hide monsters and loot.
class DestroyableWall : public engine::Component {
 public:
  // The picture from a certain health downwards.
  struct CustomHealthSprite {
    float hpValue = 0;
    engine::Ref<engine::Picture> sprite;
  };

  float HP = 0;
  std::vector<CustomHealthSprite> destrStates;
  std::vector<engine::Ref<engine::SceneObject>> damageParticles;
  engine::Ref<engine::SceneObject> destroyParticles;
  engine::Ref<engine::Sprite> SR;  // empty: its first sprite
  std::vector<engine::Ref<engine::Sound>> SFX_OnHit;
  std::vector<engine::Ref<engine::Sound>> SFX_OnDestroy;

  // What comes out. Each maximum is a number of rolls, each with a chance of 0 to 1.
  int maxMobs = 0;
  float spawnChance_mob = 0;
  std::vector<engine::Ref<engine::SceneObject>> spawnOnDestroy_mobs;
  int maxLoot = 0;
  float spawnChance_loot = 0;
  std::vector<engine::Ref<engine::SceneObject>> spawnOnDestroy_loot;
  std::vector<engine::Ref<SO_Item>> spawnOnDestroy_lootItems;

  void created() override;
  // For an attacker who is close enough. Only the attacker's own game acts, and tells the others.
  void strike(const engine::SceneObject& attacker, float damage, bool ignoreSpawnOnDestroy);
  void SetDamage(float damage, engine::Vec3 sourcePosition, bool ignoreSpawnOnDestroy);
  void SpawnOnDestroy();

 private:
  void collapse(bool ignoreSpawnOnDestroy);
};

// Supports the wall behind it. The wall falls when the beam's child, a container, breaks.
class DestroyWall_Beam : public engine::Component {
 public:
  engine::Int2 positionInt;  // the wall's cell
  engine::Ref<engine::SceneObject> particlesOnDestroy;
  int spawnObjectsCount = 4;  // rounds of scattering `spawnOnDestroy`
  std::vector<engine::Ref<engine::SceneObject>> spawnOnDestroy;

  // The blast
  engine::LayerMask targetsLayer;
  float range = 1;
  float pushPower = 0.6f;
  float damagePercentFromMaxHP = 10;
  float damageDefault = 30;  // health, added to the percentage, except for heroes

  void started() override;
  void destroyed() override;
  void DestroyVoid();

 private:
  bool hasFallen_ = false;
  engine::Routine findWall();
  void blast();
};
