#include "game/combat/arrow_controller.h"

#include "engine/core/unbuilt.h"

float ArrowController::CheckSkillTargetStats(
    engine::Ref<Creature> cr, const std::vector<SkillDamageInjectContainer>& injectors) {
  return UNBUILT();
}

void ArrowController::CheckSkillAfterDamage(
    engine::Ref<Creature> cr, const std::vector<SkillDamageInjectContainer>& injectors) {
  UNBUILT();
}

void ArrowController::CheckSkillExplosion() { UNBUILT(); }
