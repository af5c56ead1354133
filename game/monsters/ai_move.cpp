#include "game/monsters/ai_controller.h"

#include "engine/core/unbuilt.h"

void AIController::MoveMain(engine::Vec2 target, float distance, bool rotateMe,
                            std::optional<bool> losToTarget) {
  UNBUILT();
}

void AIController::MoveTo(engine::Vec2 targetPosition) { UNBUILT(); }

void AIController::Walk(float distance) { UNBUILT(); }

bool AIController::IsReturningHomeMove() { return UNBUILT(); }

void AIController::RotateToStartFacing() { UNBUILT(); }

bool AIController::HasUOInteractionTarget() { return UNBUILT(); }

bool AIController::AllowExternalDefaultRotation() { return UNBUILT(); }

bool AIController::ObstacleDestroyed() { return UNBUILT(); }

void AIController::EnsureCustomRunTrailPool() { UNBUILT(); }

bool AIController::ShouldPlaceCustomRunMarker(engine::Vec2 position) { return UNBUILT(); }

void AIController::PlaceCustomRunMarker(engine::Vec2 position) { UNBUILT(); }

void AIController::ClearCustomRunTrail(bool staggerRelease) { UNBUILT(); }

engine::Routine AIController::DeactivateCustomRunMarkerDelayed(
    engine::Ref<engine::SceneObject> marker, float delay, int generation) {
  return UNBUILT();
}

bool AIController::VectorsEquals(engine::Vec2 a, engine::Vec2 b) { return UNBUILT(); }
