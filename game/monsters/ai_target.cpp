#include "game/monsters/ai_controller.h"

#include "engine/core/unbuilt.h"

void AIController::UpdateTarget() { UNBUILT(); }

bool AIController::HasTarget() { return UNBUILT(); }

void AIController::ResetTarget(float timeDelay) { UNBUILT(); }

void AIController::ResetTargetFunction() { UNBUILT(); }

void AIController::OverlapTargets(bool callToFind) { UNBUILT(); }

void AIController::OnFirstTargetFounded() { UNBUILT(); }

bool AIController::LosBlocksCurrentTarget() { return UNBUILT(); }

const std::vector<engine::Ref<engine::Collider>>& AIController::GetOverlapCircleResults(
    engine::Vec2 position, float radius, engine::LayerMask layerMask) {
  UNBUILT();
  return overlapQueryResults;
}

const std::vector<engine::Ref<engine::Collider>>& AIController::GetStaticOverlapCircleResults(
    engine::Vec2 position, float radius, engine::LayerMask layerMask) {
  UNBUILT();
  return staticOverlapQueryResults;
}

void AIController::UpdateSpawnedList() { UNBUILT(); }
