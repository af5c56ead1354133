#include "game/combat/controller.h"

#include "engine/core/unbuilt.h"

void Controller::Move(engine::Vec3 direction) { UNBUILT(); }

void Controller::MovementEffects() { UNBUILT(); }

void Controller::UpdateSpeedModifier(float value) { UNBUILT(); }

bool Controller::IsLockAttacks() const { return _lockAttacks; }

void Controller::Staing(float mod) { UNBUILT(); }

void Controller::SetPhysicsLocked(bool locked) { UNBUILT(); }

void Controller::ResetVelocity() { UNBUILT(); }

void Controller::MoveFromNet(engine::Vec2 velocity) { UNBUILT(); }
