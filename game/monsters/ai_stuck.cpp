#include "game/monsters/ai_controller.h"

#include "engine/core/unbuilt.h"

bool AIController::TryApplyStuckRelocation(engine::Vec2& target, float& distance) {
  return UNBUILT();
}

void AIController::NotifyStuckRelocationDamage() { UNBUILT(); }

void AIController::UpdateStuckChaseState() { UNBUILT(); }

void AIController::UpdateStuckProgress() { UNBUILT(); }

bool AIController::IsBlockedByStaticObstacleTowardTarget() { return UNBUILT(); }

bool AIController::TryBeginStuckRelocation(StuckRelocationReason reason, engine::Vec2& target,
                                           float& distance) {
  return UNBUILT();
}

bool AIController::TryFindStuckRelocationPoint(StuckRelocationReason reason, engine::Vec2& point) {
  return UNBUILT();
}

bool AIController::IsStuckRelocationCandidateValid(engine::Vec2 candidate) { return UNBUILT(); }

bool AIController::TryGetStaticBlockNormal(engine::Vec2& normal) { return UNBUILT(); }

float AIController::GetStuckBodyRadius() { return UNBUILT(); }

void AIController::FinishStuckRelocation() { UNBUILT(); }
