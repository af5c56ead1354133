/*
 * Changes a DamageStruct in place by a value that grows linearly with the level. The container
 * turns its percentages into fractions and hands them to its modifier, whose override decides
 * which channels are affected; the base class leaves the damage as it is.
 */
#include "game/unused/damage_modifier.h"

#include "engine/core/types/type.h"
#include "game/combat/damage.h"

ASSET(SkillDamageModifier)

ASSET(SkillDM_ModifyByLvlLinear, damageTypes)

ASSET(SkillDM_SpreadToOtherType, targetDamageType)

RECORD(SkillDamageModifierContainer, modifier, baseValue, addValuePerLvl)

void SkillDamageModifier::UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                                       float perLvlValue) const {}

void SkillDM_ModifyByLvlLinear::UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                                             float perLvlValue) const {
  // A type listed twice is multiplied twice.
  for (const c::DamageTypes type : damageTypes)
    damage.Multiply(type, static_cast<float>(lvl) * perLvlValue + baseValue);
}

void SkillDM_SpreadToOtherType::UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                                             float perLvlValue) const {
  damage.SpreadDamagePart(targetDamageType, static_cast<float>(lvl) * perLvlValue + baseValue);
}

void SkillDamageModifierContainer::UpdateDamage(DamageStruct& damage, int lvl) const {
  // With baseValue 50, addValuePerLvl 10 and lvl 3, the overrides compute 3 * 0.1 + 0.5 = 0.8.
  modifier->UpdateDamage(damage, lvl, baseValue * 0.01f, addValuePerLvl * 0.01f);
}
