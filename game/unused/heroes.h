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

// A dash is in roll.cpp.
class DashEffects : public engine::StateBehaviour {};

// MovementSlowdown keeps off other attacks.
class DisableSkills : public engine::StateBehaviour {};

// CharacterPassiveSkills sums up what perks give.
struct PerkParam {
  PerkEffectTypes type{};
  int value = 0;
};

// Changes the damage of a skill by its level. Values are fractions.
class SkillDamageModifier : public engine::Asset {
 public:
  virtual void UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                            float perLvlValue) const;
};

// The damage of skills changes in injector.h. Multiplies some channels.
class SkillDM_ModifyByLvlLinear : public SkillDamageModifier {
 public:
  std::vector<c::DamageTypes> damageTypes;

  void UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                    float perLvlValue) const override;
};

// See injector.h. Moves a part of the whole damage into one channel.
class SkillDM_SpreadToOtherType : public SkillDamageModifier {
 public:
  c::DamageTypes targetDamageType{};

  void UpdateDamage(DamageStruct& damage, int lvl, float baseValue,
                    float perLvlValue) const override;
};

// See injector.h.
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

  void ReadCell(const std::string& text);  // "revive,icon": its id
  std::string State() const;
  // Titles and texts go into the third and fourth column.
  static void ParseTo(Sheet& sheet, const std::vector<engine::Ref<PetSkill>>& skills);
};
