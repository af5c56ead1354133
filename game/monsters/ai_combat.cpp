#include "game/monsters/ai_controller.h"

#include "engine/core/unbuilt.h"

void AIController::AI(float distance) { UNBUILT(); }

void AIController::NpcStopFight() { UNBUILT(); }

bool AIController::ShouldAttackContainers() { return UNBUILT(); }

void AIController::AttackContainersInFront() { UNBUILT(); }
