#include "game/skills/spawn.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/combat/damage.h"

ASSET(SE_SpawnObject, spawnPrefab, customLvlPrefabs, setAsChild, disableType, disableOnExit,
      autoDestroyTimer, useAttackOffset, attackOffsetMultiplier, multiplyAttackRange,
      attackRangeMultiplier, particleSize, particleTime, particleLifetimeMod, useLocalRotation,
      additionalAngle, offset, useLocalOffset)

ASSET(SE_SpawnObjectFromInjector, useEffectsDictionary)

ASSET(SE_SpawnSpecialZone, zoneType, mpSealDebuff, prefab_spawnOnDestroy)

ASSET(SE_SpawnCreature, colorPurple)

void SE_SpawnObject::OnExit(engine::Ref<Controller> source, int lvl,
                            const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_SpawnObject::Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                              const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_SpawnObject::Activate(engine::Ref<Controller> source, int lvl,
                              const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_SpawnObject::DisableSpawnedObject(engine::Ref<engine::SceneObject> object,
                                          engine::Ref<Controller> source, float seconds) const {
  UNBUILT();
}

engine::Routine SE_SpawnObject::DisableAfterDelay(engine::Ref<engine::SceneObject> object,
                                                  float seconds) const {
  return UNBUILT();
}

void SE_SpawnObjectFromInjector::Activate(DamageStruct damage, engine::Ref<Controller> source,
                                          int lvl, const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_SpawnObjectFromInjector::Activate(engine::Ref<Controller> source, int lvl,
                                          const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_SpawnSpecialZone::Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                                   const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_SpawnSpecialZone::Activate(engine::Ref<Controller> source, int lvl,
                                   const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_SpawnSpecialZone::OnLongPress(engine::Ref<Controller> source, int lvl) const { UNBUILT(); }

void SE_SpawnCreature::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                              const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_SpawnCreature::OnLongPress(engine::Ref<Controller> source, int lvl) const { UNBUILT(); }
