#pragma once

#include "engine/core/component.h"

// Steers every particle so that it arrives at the target when its life ends.
class ParticleToTarget : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> Target;  // gone: so is the effect
  engine::Ref<engine::Particles> system;    // none: its object's own

  void started() override;
  void frame() override;
};

// Turns its object so that the x axis points away from another one.
class RotateToObject : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> _followObject;
  engine::Vec2 _localOffset;  // not read
  engine::Vec2 _offset;       // added to the other's place, in the axes of the hierarchy's root
  engine::Vec2 _multiplier{1, 1};          // on the point aimed at, when there is an offset
  float _zMod = 0;                         // not read
  float _modifier = 1;                     // -1: points toward it
  engine::Vec2 _defOffset{-0.04f, 0.06f};  // the object's usual place in its parent

  void SetTarget(engine::Ref<engine::SceneObject> newTarget, engine::Vec2 offset);
  void SetParams(engine::Vec2 localOffset, engine::Vec2 offset, float zMod);

  void lateFrame() override;
};
