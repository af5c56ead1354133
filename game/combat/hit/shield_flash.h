#pragma once

#include "engine/core/component.h"

// A shield that takes a blow throws sparks, and its bearer gleams like steel.
class ShieldFlash : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> sparks;  // they fly where their object looks
  engine::Colour gleam;

  void show();

 private:
  engine::Routine fade();
  engine::RoutineHandle fading_;
};
