#include "game/monsters/ai_controller.h"

#include "engine/core/unbuilt.h"

bool AIController::CheckWarriorTacktics(engine::Vec2 target, float distance, float angle) {
  return UNBUILT();
}

bool AIController::CheckArcherTactics(engine::Vec2 target, float distance, float angle) {
  return UNBUILT();
}

float AIController::GetArcherTacticsStep() { return UNBUILT(); }

void AIController::BeginArcherTacticsMovement(float distance, float angle) { UNBUILT(); }

void AIController::UpdateDistanceSprint(float distSqr) { UNBUILT(); }
