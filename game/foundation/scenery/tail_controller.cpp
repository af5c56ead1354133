#include "game/foundation/scenery/tail_controller.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/camera/camera_controller.h"

COMPONENT(TailController, _segments, _maxAutoDepth, _motionReference, _angularReference,
          _preferRigidbodyVelocity, _blendMode, _angularFollow, _propagation, _velocityInfluence,
          _maxVelocityAngle, _moveSpeedForFullEffect, _maxAngleBase, _maxAngleTip, _smoothTime,
          _idleSway, _idleAmplitude, _idleFrequency, _idlePhaseStep, _distanceCulling,
          _cullDistance, _cullReference)

using engine::Vec2;

void TailController::created() { RebuildChain(); }

void TailController::enabled() { _chain.empty() ? RebuildChain() : ResetRuntimeState(); }

void TailController::disabled() {
  if (_blendMode == AnimationBlendMode::OverrideRestPose) RestoreRestPose();
}

float TailController::NormalizeAngle(float angle) {
  return angle - std::floor((angle + 180) / 360) * 360;
}

TailController::Chain TailController::BuildChain() const {
  Chain chain = _segments;
  std::erase_if(chain, [](const auto& segment) { return !segment; });
  if (!chain.empty()) return chain;
  for (engine::SceneObject* next = &object(); next && int(chain.size()) < _maxAutoDepth;
       next = next->childCount() > 0 ? next->children()[0] : nullptr)
    chain.emplace_back(next);
  return chain;
}

void TailController::RebuildChain() {
  _chain.clear();
  for (const auto& segment : BuildChain())
    _chain.push_back({segment, NormalizeAngle(segment->localAngle())});
  if (_chain.empty()) return;

  _rigidbody = object().getInParents<engine::Body>();
  _cachedMotionRef = _motionReference;
  if (!_cachedMotionRef && _rigidbody) _cachedMotionRef = &_rigidbody->object();
  if (!_cachedMotionRef) {
    _cachedMotionRef = &object();
    while (const auto parent = _cachedMotionRef->parent()) _cachedMotionRef = parent;
  }
  _cachedAngularRef = _angularReference ? _angularReference : object().parent();
  if (!_cachedAngularRef) _cachedAngularRef = _cachedMotionRef;
  ResetRuntimeState();
  _idlePhase = engine::cosmeticRandom().unit() * 2 * engine::pi;
}

void TailController::ResetRuntimeState() {
  for (Link& link : _chain) link.bend = link.bendVelocity = 0;
  if (_cachedMotionRef) _lastMotionPos = _cachedMotionRef->position();
  if (_cachedAngularRef) _prevAngularRefZ = _cachedAngularRef->angle();
}

void TailController::RestoreRestPose() {
  for (const Link& link : _chain)
    if (link.segment) link.segment->localAngle(link.restAngle);
}

bool TailController::IsCulled() const {
  const auto camera = engine::CameraView::main();
  if (!camera) return false;
  const float limit = std::max(_cullDistance, 2.5f * camera->size);
  const Vec2 here = (_cullReference ? *_cullReference : object()).position();
  return CameraController::distanceToView(here) > limit * limit;
}

Vec2 TailController::GetWorldVelocity(float dt) const {
  const Vec2 moved =
      _cachedMotionRef ? (Vec2(_cachedMotionRef->position()) - _lastMotionPos) / dt : Vec2{};
  if (!_preferRigidbodyVelocity || !_rigidbody) return moved;
  const Vec2 driven = _rigidbody->velocity();
  return driven.squaredLength() >= moved.squaredLength() ? driven : moved;
}

float TailController::speedBend(float dt) const {
  const Vec2 velocity = GetWorldVelocity(dt);
  const float share = _moveSpeedForFullEffect <= 0.001f
                          ? 1
                          : std::min(1.f, velocity.length() / _moveSpeedForFullEffect);
  if (share <= 0.001f || !_cachedMotionRef) return 0;
  const Vec2 local = _cachedMotionRef->toWorld().inverse().direction(velocity);
  return std::clamp(share * (-local.x - local.y) * _velocityInfluence * 0.04f, -_maxVelocityAngle,
                    _maxVelocityAngle);
}

float TailController::takeTurn() {
  if (!_cachedAngularRef) return 0;
  const float angle = _cachedAngularRef->angle();
  return engine::turnBetween(std::exchange(_prevAngularRefZ, angle), angle);
}

float TailController::sway(int index) const {
  if (!_idleSway) return 0;
  const auto cycle = float(std::fmod(engine::time::now() * _idleFrequency, 1.));
  return _idleAmplitude *
         std::sin(_idlePhaseStep * float(index) + _idlePhase + cycle * 2 * engine::pi);
}

void TailController::lateFrame() {
  const float dt = engine::time::delta();
  if (_chain.empty() || dt <= 0 || (_distanceCulling && IsCulled())) return;
  const float atBase = speedBend(dt), turn = takeTurn();
  const int count = int(_chain.size());
  float previous = 0;
  for (int i = 0; i < count; ++i) {
    Link& link = _chain[std::size_t(i)];
    if (!link.segment) continue;
    const float along = count == 1 ? 1 : float(i) / float(count - 1);
    const float weight = float(i + 1) / float(count);
    const float limit = engine::lerp(_maxAngleBase, _maxAngleTip, along);
    const float passedOn = i == 0 ? atBase : previous * _propagation;
    const float desired =
        std::clamp(passedOn + weight * (sway(i) - _angularFollow * turn), -limit, limit);
    link.bend = engine::smoothDamp(link.bend, link.bend + engine::turnBetween(link.bend, desired),
                                   link.bendVelocity, _smoothTime, dt);
    const float base = _blendMode == AnimationBlendMode::OverrideRestPose
                           ? link.restAngle
                           : NormalizeAngle(link.segment->localAngle());
    link.segment->localAngle(base + link.bend);
    previous = link.bend;
  }
  if (_cachedMotionRef) _lastMotionPos = _cachedMotionRef->position();
}
