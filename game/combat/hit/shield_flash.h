#pragma once

#include "engine/core/component.h"

// Sparks and a steel-like gleam for creatures that block a hit.
class ShieldFlash : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> sparks;  // fly in the forward direction of their object
  engine::Colour gleam;

  void show();

 private:
  engine::Routine fade();
  engine::RoutineHandle fading_;
};
