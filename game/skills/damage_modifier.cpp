/*
 * Defines the assets that alter damage by level, and the container that joins one to its numbers.
 * UpdateDamage takes the damage by reference, so a change reaches the caller; the base form leaves
 * it as it was.
 */
#include "game/skills/damage_modifier.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

ASSET(SkillDamageModifier)

ASSET(SkillDM_ModifyByLvlLinear, damageTypes)

ASSET(SkillDM_SpreadToOtherType, targetDamageType)

RECORD(SkillDamageModifierContainer, modifier, baseValue, addValuePerLvl)

void SkillDamageModifier::UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                                       float perLvlValue) const {}

void SkillDM_ModifyByLvlLinear::UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                                             float perLvlValue) const {
  UNBUILT();
}

void SkillDM_SpreadToOtherType::UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                                             float perLvlValue) const {
  UNBUILT();
}

// The base and per-level values are the container's own fields, so callers give only the level.
void SkillDamageModifierContainer::UpdateDamage(DamageStruct& damage, int lvl) const { UNBUILT(); }
