/*
 * Defines PlayerController's charge methods, each with UNBUILT() as its whole body.
 */
#include "game/input/player_controller.h"

#include "engine/core/unbuilt.h"

void PlayerController::ChargedSkill() { UNBUILT(); }

void PlayerController::ActivateCharge(CharacterSkillHolder& holder) { UNBUILT(); }

void PlayerController::StopCharges() { UNBUILT(); }
