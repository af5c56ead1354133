#include "game/skills/shoot.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/combat/damage.h"

RECORD(CustomLvlPrefab, prefab, lvlsInterval)

ASSET(SE_Shoot, arrowPrefab, customLvlPrefabs, useCustomArrowSprice, multiArchSequence, series360,
      spawnOffset, addToCluster, scatter)

ASSET(SE_ShootShieldThrow, projectilePrefab, replaceDamageType, replaceDamagePercent, spawnOffset,
      addToCluster)

ASSET(SE_SlashTrail, distanceMod, rangeMod)

void SE_Shoot::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                      const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_Shoot::SpawnProjectile(engine::Vec2 direction, DamageStruct damage,
                               engine::Ref<Controller> source, int lvl,
                               const SkillLvl* effectsContainer, bool powerShoot,
                               const InjectProjectileData& projectileData, bool addToCluster,
                               engine::Vec2 spawnOffset) const {
  UNBUILT();
}

engine::Routine SE_Shoot::ShootCoroutine(int maxProjectiles, DamageStruct damage,
                                         engine::Ref<Controller> source, int lvl,
                                         const SkillLvl* effectsContainer,
                                         InjectProjectileData projectileData,
                                         bool powerShoot) const {
  return UNBUILT();
}

void SE_ShootShieldThrow::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                                 const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_SlashTrail::Activate(engine::Ref<Controller> source, int lvl,
                             const SkillLvl* effectsContainer) const {
  UNBUILT();
}
