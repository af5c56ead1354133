/*
 * Defines members of Controller for attacking and blocking. BlockWasPressed stores its argument;
 * the others call UNBUILT.
 */
#include "game/combat/controller.h"

#include "engine/core/unbuilt.h"

void Controller::Attack(int index) { UNBUILT(); }

void Controller::AttackRPC(int index) { UNBUILT(); }

void Controller::ChangeRandomAnimation(int randomIndexMax) { UNBUILT(); }

engine::Routine Controller::RandomAnimationCoroutine(int index) {
  UNBUILT();
  // Makes this function a coroutine, so it needs no return statement for the Routine.
  co_return;
}

void Controller::NoMana() { UNBUILT(); }

void Controller::Block(bool press) { UNBUILT(); }

void Controller::BlockWasPressed(bool value) { blockWasPressed = value; }

void Controller::AnimHyperArmorState(int state) { UNBUILT(); }
