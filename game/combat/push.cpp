#include "game/combat/controller.h"

#include "engine/core/unbuilt.h"

void Controller::PushMe(float str) { UNBUILT(); }

void Controller::PushMeRPC(float str) { UNBUILT(); }

engine::Routine Controller::PushCoroutine(float str) {
  UNBUILT();
  co_return;
}

void Controller::PushMeFromPoint(engine::Vec2 point, float str) { UNBUILT(); }

void Controller::PushMeFromPointRPC(engine::Vec2 point, float str) { UNBUILT(); }

engine::Routine Controller::PushPointCoroutine(engine::Vec2 point, float str) {
  UNBUILT();
  co_return;
}
