#include "game/monsters/ai_controller.h"

#include "engine/core/unbuilt.h"

void AIController::FixedUpdateTick() { UNBUILT(); }

void AIController::UpdateTick() { UNBUILT(); }

void AIController::EscapeFromFloor() { UNBUILT(); }
