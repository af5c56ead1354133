#include "game/combat/controller.h"

#include "engine/core/unbuilt.h"

void Controller::Rotate(engine::Vec2 direction) { UNBUILT(); }

void Controller::RotateTo(engine::Vec3 position) { UNBUILT(); }

void Controller::RotateToForced(engine::Vec3 position) { UNBUILT(); }

void Controller::RotateActivate(float speedMod) { UNBUILT(); }

void Controller::RotateToTarget(bool rotate) { UNBUILT(); }

void Controller::SetTarget(engine::Vec2 offset) { UNBUILT(); }

void Controller::UpdTarget(engine::Vec2 offset) { UNBUILT(); }
