#include "game/dungeon/objects/breakable.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(DestroyableWall::CustomHealthSprite, hpValue, sprite)
COMPONENT(DestroyableWall, HP, destrStates, damageParticles, destroyParticles, SR, SFX_OnHit,
          SFX_OnDestroy, maxMobs, spawnChance_mob, spawnOnDestroy_mobs, maxLoot, spawnChance_loot,
          spawnOnDestroy_loot, spawnOnDestroy_lootItems)

void DestroyableWall::created() { UNBUILT(); }

void DestroyableWall::SetDamage(float damage, engine::Vec3 sourcePosition,
                                bool ignoreSpawnOnDestroy) {
  UNBUILT();
}

void DestroyableWall::SpawnOnDestroy() { UNBUILT(); }
