/*
 * Changes skill damage by level and fills a table of pet skills. A container turns its percentages
 * into fractions and hands them to its modifier, whose class decides what happens to the damage;
 * the base class leaves it as it is. The parser part works separately on texts and sheet rows.
 */
#include "game/unused/heroes.h"

#include <sstream>

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "game/camp/people/pet_skills.h"
#include "game/combat/damage.h"
#include "game/items/equipment.h"

RECORD(DashEffects)
RECORD(DisableSkills)
RECORD(PerkParam, type, value)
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
  // With `baseValue` 20, `addValuePerLvl` 5 and level 3, the modifier gets 0.2 and 0.05 and works
  // with 0.35. `modifier` must be set.
  modifier->UpdateDamage(damage, lvl, baseValue * 0.01f, addValuePerLvl * 0.01f);
}

void PetSkillsDB_Parser::ReadCell(const std::string& text) {
  std::vector<std::string> parts;
  std::istringstream cell(text);
  for (std::string part; std::getline(cell, part, ',');)
    if (!part.empty()) parts.push_back(part);
  // Empty parts are dropped first, so "revive,,icon" still counts as two. With any other number of
  // parts the old id stays.
  if (parts.size() == 2) id = parts[0];
}

std::string PetSkillsDB_Parser::State() const {
  if (!skill) return "-EMPTY-";
  if (!skill->IsEnabled()) return "-DISABLED-";
  if (skill->IsDefaultAvailable()) return "DEFAULT";
  return skill->IsAvailable() ? "AVAILABLE" : "NOT AVAILABLE";
}

void PetSkillsDB_Parser::ParseTo(Sheet& sheet, const std::vector<engine::Ref<PetSkill>>& skills) {
  // The sheet only grows, so extra rows and the first two columns keep their contents.
  if (sheet.size() < skills.size()) sheet.resize(skills.size());
  for (std::size_t row = 0; row < skills.size(); ++row) {
    if (sheet[row].size() < 4) sheet[row].resize(4);
    sheet[row][2] = skills[row]->GetTitle(-1);
    sheet[row][3] = skills[row]->GetDescription(0);
  }
}
