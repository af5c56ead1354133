#pragma once

#include "engine/core/component.h"

// Carries the camera that it sits on along with the hero, until cameras do so by themselves.
class SandboxVisitor : public engine::Component {
 public:
  void lateFrame() override;
};
