#pragma once

#include <string>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/core/asset.h"
#include "engine/core/ref.h"
#include "game/camp/forward.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/heroes/kinds.h"

// Replaced by roll.cpp.
class DashEffects : public engine::StateBehaviour {};

// Replaced by MovementSlowdown, which also prevents other attacks.
class DisableSkills : public engine::StateBehaviour {};

// A value that perks give. Replaced by CharacterPassiveSkills, which adds them up.
struct PerkParam {
  PerkEffectTypes type{};
  int value = 0;
};

// Changes the damage of a skill by its level. Values are fractions. Replaced by injector.h.
class SkillDamageModifier : public engine::Asset {
 public:
  virtual void UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                            float perLvlValue) const;
};

// Multiplies the damage of some types. Replaced by injector.h.
class SkillDM_ModifyByLvlLinear : public SkillDamageModifier {
 public:
  std::vector<c::DamageTypes> damageTypes;

  void UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                    float perLvlValue) const override;
};

// Converts a part of the whole damage to one type. Replaced by injector.h.
class SkillDM_SpreadToOtherType : public SkillDamageModifier {
 public:
  c::DamageTypes targetDamageType{};

  void UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                    float perLvlValue) const override;
};

// Replaced by injector.h.
struct SkillDamageModifierContainer {
  engine::Ref<SkillDamageModifier> modifier;
  float baseValue = 0;  // percent
  float addValuePerLvl = 0;

  void UpdateDamage(DamageStruct& damage, int lvl) const;
};

// For developers: a row of the table that balances companions' skills.
struct PetSkillsDB_Parser {
  using Sheet = std::vector<std::vector<std::string>>;  // rows of cells

  std::string id;
  std::string icon;
  engine::Ref<PetSkill> skill;
  std::string available;
  int price_points = 0;
  int price_gems = 0;

  void ReadCell(const std::string& text);  // reads the id from a text like "revive,icon"
  std::string State() const;
  // Writes titles and descriptions into the third and fourth column.
  static void ParseTo(Sheet& sheet, const std::vector<engine::Ref<PetSkill>>& skills);
};
