/*
 * Registers the fields of the injector records and defines the methods through which skill states
 * and level blocks work with them.
 */
#include "game/skills/injector.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/monsters/kinds.h"

// These three fields are what a SkillState keeps for its defaultValue and for each entry of
// customValues.
RECORD(InjectorValue, baseValue, perLvlMod, lvlsInterval)

RECORD(ConditionClass, condition, self, armorTypeAnyPhys, armorType, customValue, condValue,
       condPerLvlMod, customValues, mobClasses, lessValue, lvlsInterval)

RECORD(SpawnedObjectData, spawnedPrefab, spawnCount, randomOffset, destroyTimer, setParentFaction,
       damageOnlySameType)

RECORD(SkillDamageInjectContainer, indexInList, injectType, showEffect, injectAmmoType,
       injectSummon, customDescription, replaceTexts, percentValue, showDescriptionLine, isMainLine,
       mainType, ammoInject, bigDescr, addDebuffsToTarget, addBuffSelf, _buffShowPopup,
       _hideInStatsPreview, spawnObjData, _useMainDmgType, _damageType, defaultValue,
       useRandomDebuff, _multiplyValue_KillCount, baseTime, addTimePerLvl, _multiplyTime_KillCount,
       statEffect, customValues, debuffValuesAlt, debuffTimeAlt, conditions,
       useConditionsInCustomDescr, valuePrefix, valuePostfix, customTip, onActivate, IsEnabled,
       customIconPreview, itemClass)

float InjectorValue::Get(int lvl) const { return UNBUILT(); }

bool ConditionClass::CheckLvl(int lvl) const { return UNBUILT(true); }

bool ConditionClass::Check(engine::Ref<engine::SceneObject> target, int lvl, int minLvl) const {
  return UNBUILT(true);
}

bool ConditionClass::CheckKilled(const std::vector<engine::Ref<engine::SceneObject>>& targets,
                                 int lvl, int minLvl, int& counter) const {
  return UNBUILT();
}

float ConditionClass::GetResult(int lvl, int minLvl) const { return UNBUILT(); }

int ConditionClass::GetMobPriority(int lvl, int minLvl) const { return UNBUILT(); }

std::vector<engine::Ref<engine::SceneObject>> SpawnedObjectData::SpawnObjects(
    engine::Ref<Controller> source, engine::Ref<engine::SceneObject> target,
    const DamageStruct* damage) const {
  return UNBUILT();
}

std::string SpawnedObjectData::GetObjectTitle() const { return UNBUILT(); }

// For a MultiplyRange injector, reachOf multiplies the attack range by this result, so 1 leaves
// the reach as it is and 0 removes it.
float SkillDamageInjectContainer::GetResult(int lvl) const { return UNBUILT(); }

float SkillDamageInjectContainer::GetResultTime(int lvl) const { return UNBUILT(); }

engine::Ref<Debuff> SkillDamageInjectContainer::GetDebuff(engine::Ref<Debuff> sourceDebuff,
                                                          int lvl) const {
  return UNBUILT();
}

bool SkillDamageInjectContainer::CheckLvl(int lvl) const { return UNBUILT(); }

bool SkillDamageInjectContainer::CheckTarget(engine::Ref<engine::SceneObject> target, int lvl,
                                             engine::Ref<engine::SceneObject> source) const {
  return UNBUILT();
}

bool SkillDamageInjectContainer::HasTargetCondition() const { return UNBUILT(); }

bool SkillDamageInjectContainer::CheckKilled(
    const std::vector<engine::Ref<engine::SceneObject>>& targets, int lvl, int& counter) const {
  return UNBUILT();
}

bool SkillDamageInjectContainer::CheckEquals(const SkillDamageInjectContainer& otherInj) const {
  return UNBUILT();
}

int SkillDamageInjectContainer::GetMaxLvl() const { return UNBUILT(); }

std::string SkillDamageInjectContainer::GetIndex() const { return UNBUILT(); }
