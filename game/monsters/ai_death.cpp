#include "game/monsters/ai_controller.h"

#include "engine/core/unbuilt.h"

void AIController::OnDeath() { UNBUILT(); }

void AIController::AddExplosionOnDie() { UNBUILT(); }

void AIController::OnAnyCreatureDiedNearby(engine::Ref<Creature> deadCreature) { UNBUILT(); }

void AIController::ChangeFaction(c::Factions newFaction) { UNBUILT(); }

void AIController::OnDamage() {
  Controller::OnDamage();
  UNBUILT();
}

void AIController::UpdateAnimator() { UNBUILT(); }

bool AIController::UpdateAnimatorDirection() { return UNBUILT(); }
