#pragma once

#include <vector>

#include "engine/core/asset.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"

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
