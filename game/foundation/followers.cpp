#include "game/foundation/followers.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "engine/scene/scene_object.h"

COMPONENT(ParticleToTarget, Target, system)

COMPONENT(RotateToObject, _followObject, _localOffset, _offset, _multiplier, _zMod, _modifier,
          _defOffset)

void ParticleToTarget::started() { UNBUILT(); }

void ParticleToTarget::frame() { UNBUILT(); }

void RotateToObject::SetTarget(engine::Ref<engine::SceneObject> newTarget, engine::Vec2 offset) {
  _followObject = newTarget;
  _offset = offset;
}

void RotateToObject::SetParams(engine::Vec2 localOffset, engine::Vec2 offset, float zMod) {
  _localOffset = localOffset;
  _offset = offset;
  _zMod = zMod;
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
  if (away != engine::Vec2{}) object().angle(away.angle());
}
