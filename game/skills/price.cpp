#include "game/skills/price.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(SkillSTPrice, defaultPriceModifier, additionalPrice)

float SkillSTPrice::GetPrice(engine::Ref<Controller> source, const SkillLvl& skillLvl,
                             int lvl) const {
  return UNBUILT();
}

bool SkillSTPrice::CheckST(engine::Ref<Controller> source, const SkillLvl& skillLvl,
                           int lvl) const {
  return UNBUILT(true);
}

float SkillSTPrice::UseST(engine::Ref<Controller> source, const SkillLvl& skillLvl, int lvl) const {
  return UNBUILT();
}

float SkillSTPrice::ModifierPrice(engine::Ref<Controller> source, c::DamageTypes damageType) {
  return UNBUILT(1.f);
}
