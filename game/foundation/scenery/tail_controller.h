#pragma once

#include <vector>

#include "engine/core/component.h"

// Bends a chain of objects as its creature runs and turns, for tails, scarves and tentacles.
class TailController : public engine::Component {
 public:
  NESTED_ENUM(AnimationBlendMode, OverrideRestPose, AdditiveOnAnimator)
  using Chain = std::vector<engine::Ref<engine::SceneObject>>;

  Chain _segments;  // starting at the base; empty: its object, the first child, and so on
  int _maxAutoDepth = 32;
  engine::Ref<engine::SceneObject> _motionReference;   // empty: the body above it, or the root
  engine::Ref<engine::SceneObject> _angularReference;  // empty: its parent
  bool _preferRigidbodyVelocity = true;
  AnimationBlendMode _blendMode = AnimationBlendMode::OverrideRestPose;

  // Angles are degrees
  float _angularFollow = 0.9f;  // bend for each degree of rotation
  float _propagation = 0.55f;   // share of a bend passed on to the next segment
  float _velocityInfluence = 28, _maxVelocityAngle = 32;
  float _moveSpeedForFullEffect = 2.5f;
  float _maxAngleBase = 12, _maxAngleTip = 42;
  float _smoothTime = 0.09f;

  bool _idleSway = false;
  float _idleAmplitude = 1.8f;
  float _idleFrequency = 1.4f;   // per second
  float _idlePhaseStep = 0.65f;  // radians between neighbouring segments

  bool _distanceCulling = false;  // stops when far from all players
  float _cullDistance = 28;
  engine::Ref<engine::SceneObject> _cullReference;  // empty: its object

  void RebuildChain();  // call this after changing the segments
  void ResetRuntimeState();
  void RestoreRestPose();
  Chain BuildChain() const;
  bool IsCulled() const;
  engine::Vec2 GetWorldVelocity(float dt) const;
  static float NormalizeAngle(float angle);  // -180 to 180

  void created() override;
  void enabled() override;
  void disabled() override;
  void lateFrame() override;

 private:
  struct Link {
    engine::Ref<engine::SceneObject> segment;
    float restAngle = 0, bend = 0, bendVelocity = 0;
  };
  float speedBend(float dt) const;
  float takeTurn();
  float sway(int index) const;

  std::vector<Link> _chain;
  engine::Ref<engine::SceneObject> _cachedMotionRef, _cachedAngularRef;
  engine::Ref<engine::Body> _rigidbody;
  engine::Vec2 _lastMotionPos;
  float _prevAngularRefZ = 0;
  float _idlePhase = 0;
};
