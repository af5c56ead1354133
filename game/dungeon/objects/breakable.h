#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/items/forward.h"

// A wall that blows break. It may hide monsters and loot.
class DestroyableWall : public engine::Component {
 public:
  // Its look from some health downwards.
  struct CustomHealthSprite {
    float hpValue = 0;
    engine::Ref<engine::Picture> sprite;
  };

  float HP = 0;
  std::vector<CustomHealthSprite> destrStates;
  std::vector<engine::Ref<engine::SceneObject>> damageParticles;
  engine::Ref<engine::SceneObject> destroyParticles;
  engine::Ref<engine::Sprite> SR;  // shows its look; none: the first one on it or below
  std::vector<engine::Ref<engine::Sound>> SFX_OnHit;
  std::vector<engine::Ref<engine::Sound>> SFX_OnDestroy;

  // What comes out of it: so many rolls, each with a chance of 0 to 1
  int maxMobs = 0;
  float spawnChance_mob = 0;
  std::vector<engine::Ref<engine::SceneObject>> spawnOnDestroy_mobs;
  int maxLoot = 0;
  float spawnChance_loot = 0;
  std::vector<engine::Ref<engine::SceneObject>> spawnOnDestroy_loot;
  std::vector<engine::Ref<SO_Item>> spawnOnDestroy_lootItems;

  void created() override;
  void SetDamage(float damage, engine::Vec3 sourcePosition, bool ignoreSpawnOnDestroy);
  void SpawnOnDestroy();
};
