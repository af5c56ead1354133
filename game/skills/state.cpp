#include "game/skills/state.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/foundation/constants.h"
#include "game/monsters/kinds.h"

RECORD(ConditionSelfClass, condition, condValue, valueIsGreater, valueIsEquals, charClasses,
       onlyOtherFaction, mobClasses, dynamicRange, range)

RECORD(SkillState, stateType, showDescriptionLine, isMainLine, bigDescr, defaultValue, baseTime,
       addTimePerLvl, customValues, selfEffect, showPopup, customEffect, customLocalization,
       customIcon, conditions)

bool ConditionSelfClass::Check(engine::Ref<Controller> source, int lvl,
                               const std::vector<SkillDamageInjectContainer>* injects) const {
  return UNBUILT(true);
}

void SkillState::OnEnter(engine::Ref<Controller> source, int lvl, float animationSpeed) const {
  UNBUILT();
}

void SkillState::OnExit(engine::Ref<Controller> source, int lvl) const { UNBUILT(); }

bool SkillState::CheckConditions(engine::Ref<Controller> source, int lvl) const {
  return UNBUILT();
}

float SkillState::GetResult(int lvl) const { return UNBUILT(); }

float SkillState::GetResultTime(int lvl) const { return UNBUILT(); }

int SkillState::GetMaxLvl() const { return UNBUILT(); }
