/*
 * Moves particles to a target and turns an object relative to another one. ParticleToTarget finds
 * its particle system in started() and then shortens each particle's distance in frame().
 * RotateToObject works in lateFrame() from the values that SetTarget() and SetParams() have
 * stored.
 */
#include "game/foundation/followers.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/particles.h"
#include "engine/scene/scene_object.h"

COMPONENT(ParticleToTarget, Target, system)

COMPONENT(RotateToObject, _followObject, _localOffset, _offset, _multiplier, _zMod, _modifier,
          _defOffset)

void ParticleToTarget::started() {
  if (!system) system = get<engine::Particles>();
  // frame() uses the system without checking it, so the component is switched off if there is
  // none.
  if (!system) return setEnabled(false);
  if (!system->isPlaying()) system->play();
}

// Returns the remaining share of the way at this age. Particles start slowly, and arrive at the end
// of their lifetime at any frame rate.
static float remainingShare(const engine::Particles::Particle& p, float age) {
  // At half of the lifetime the share is 0.5, and 1 - 0.25 = 0.75 of the way remains.
  const float share = std::clamp(age / p.lifetime, 0.f, 1.f);
  return 1 - share * share;
}

void ParticleToTarget::frame() {
  if (system->alive().empty()) return;
  if (!Target || !Target->isActiveInHierarchy()) return object().setActive(false);
  const engine::Vec2 aim = Target->position();
  // Unless the system is in world space, particle positions are relative to its object, so the
  // target must be converted too.
  const engine::Vec2 goal = system->inWorld ? aim : system->object().toWorld().inverse().point(aim);
  // The distance shrinks by the ratio of the remaining shares now and one frame ago. From age 0.5
  // to 0.6 of a lifetime of 1, that is 0.64 / 0.75. The check prevents a division by zero for
  // particles whose time was already up.
  for (engine::Particles::Particle& p : system->alive())
    if (const float before = remainingShare(p, p.age - engine::time::delta()); before > 0)
      p.position = goal - (goal - p.position) * (remainingShare(p, p.age) / before);
}

void RotateToObject::SetTarget(engine::Ref<engine::SceneObject> newTarget, engine::Vec2 offset) {
  _followObject = newTarget;
  _offset = offset;
}

void RotateToObject::SetParams(engine::Vec2 localOffset, engine::Vec2 offset, float zMod) {
  _localOffset = localOffset;
  _offset = offset;
  _zMod = zMod;
  // Without a local offset, the object goes to its normal place, and offset then only affects the
  // aim in lateFrame().
  const bool usual = localOffset == engine::Vec2{} && _defOffset != engine::Vec2{};
  object().localPosition(usual ? _defOffset : offset);
}

void RotateToObject::lateFrame() {
  if (!_followObject) return;
  engine::Vec2 aim = _followObject->position();
  if (_offset != engine::Vec2{}) {
    const engine::SceneObject* root = &object();
    while (const auto parent = root->parent()) root = parent.get();
    aim = (aim + _offset.turned(root->angle())) * _multiplier;
  }
  const engine::Vec2 here = object().position();
  const engine::Vec2 away = (here - aim).unit() * _modifier;
  // A zero vector has no direction, so the object keeps its angle.
  if (away != engine::Vec2{}) object().angle(away.angle());
}
