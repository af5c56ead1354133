#pragma once

#include "engine/core/component.h"

// Steers all particles so that they reach the target at the end of their lifetime.
class ParticleToTarget : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> Target;  // if it is gone or inactive, this object is deactivated
  engine::Ref<engine::Particles> system;    // empty: its object's own

  void started() override;
  void frame() override;
};

// Rotates its object so that the x axis points away from another one.
class RotateToObject : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> _followObject;
  engine::Vec2 _localOffset;       // not read
  engine::Vec2 _offset;            // added to the other's position, relative to the root's rotation
  engine::Vec2 _multiplier{1, 1};  // factor for the resulting point; only used with an offset
  float _zMod = 0;                 // not read
  float _modifier = 1;             // -1: points towards it
  engine::Vec2 _defOffset{-0.04f, 0.06f};  // the object's normal local position

  void SetTarget(engine::Ref<engine::SceneObject> newTarget, engine::Vec2 offset);
  void SetParams(engine::Vec2 localOffset, engine::Vec2 offset, float zMod);

  void lateFrame() override;
};
