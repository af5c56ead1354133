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
