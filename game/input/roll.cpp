/*
 * Defines five PlayerController methods whose bodies are the UNBUILT marker alone;
 * RollCloudRoutine returns its result as the routine.
 */
#include "game/input/player_controller.h"

#include "engine/core/unbuilt.h"

void PlayerController::Roll() { UNBUILT(); }

void PlayerController::RollEffect() { UNBUILT(); }

engine::Routine PlayerController::RollCloudRoutine(engine::Vec2 position) { return UNBUILT(); }

void PlayerController::CheckStablePosition() { UNBUILT(); }

void PlayerController::ResetLastStablePosition() { UNBUILT(); }
