/*
 * Keeps the motion settings of an object and passes them on to Physics. Velocity and spin are
 * stored and pushed on every call, while the other setters return early if the value is the same.
 * Enabling and disabling also register the object with smooth or take it out; destruction concerns
 * only Physics.
 */
#include "engine/physics/body.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/physics/smooth.h"
#include "engine/physics/world.h"

COMPONENT(engine::Body, kind_, simulated_, freezePosition_, freezeRotation_, mass_, drag_)

namespace engine {

void Body::velocity(Vec2 v) {
  // Adding the parts tests both at once, since an infinite or NaN part makes the sum infinite or
  // NaN.
  if (!std::isfinite(v.x + v.y)) return log::error("a velocity that is no number", this);
  velocity_ = freezePosition_ || kind_ == Kind::Static ? Vec2{} : v;
  Physics::push(*this);
}
void Body::spin(float s) {
  if (!std::isfinite(s)) return log::error("a spin that is no number", this);
  spin_ = freezeRotation_ || kind_ == Kind::Static ? 0 : s;
  Physics::push(*this);
}

void Body::kind(Kind k) {
  if (k == kind_) return;
  kind_ = k;
  Physics::updateSettings(*this);
}
void Body::simulated(bool on) {
  if (on == simulated_) return;
  simulated_ = on;
  Physics::change(object());
}
void Body::freezePosition(bool on) {
  if (on == freezePosition_) return;
  freezePosition_ = on;
  Physics::updateSettings(*this);
}
void Body::freezeRotation(bool on) {
  if (on == freezeRotation_) return;
  freezeRotation_ = on;
  Physics::updateSettings(*this);
}
void Body::mass(float m) {
  if (m == mass_) return;
  mass_ = m;
  Physics::updateSettings(*this);
}

void Body::enabled() {
  Physics::add(*this);
  smooth::add(object());
}
void Body::disabled() {
  Physics::changeBelow(object());
  smooth::remove(object());
}
void Body::destroyed() { Physics::remove(*this); }

}  // namespace engine
