// AIController: special attacks.
#include "game/monsters/ai/ai_controller.h"

#include "engine/core/unbuilt.h"

void AIController::contactBegan(engine::Collider& other) {
  Controller::contactBegan(other);
  UNBUILT();
}

void AIController::UseContinusAttack(float angle, float distance) { UNBUILT(); }

engine::Routine AIController::ContinusAttackCoroutine() { return UNBUILT(); }

void AIController::EndContinusAttack() { UNBUILT(); }

engine::Routine AIController::AreaFireCoroutine() { return UNBUILT(); }

void AIController::StopAreaFireCoroutine() { UNBUILT(); }

void AIController::RunAttack() { UNBUILT(); }

void AIController::RunAttackEvent() { UNBUILT(); }

engine::Routine AIController::RunAttackCoroutine() { return UNBUILT(); }

void AIController::Necr_SpawnPet() { UNBUILT(); }

engine::Routine AIController::SpawnCreaturesCoroutine() { return UNBUILT(); }

void AIController::MagicEvent() { UNBUILT(); }

bool AIController::ReclaimStolenGroundLoot(NPC& trader) { return UNBUILT(); }
