#pragma once

#include "engine/core/component.h"

// Walks and fights as the hero of a generated floor, with the camera that it sits on, until heroes
// and cameras do so by themselves.
class SandboxVisitor : public engine::Component {
 public:
  void lateFrame() override;
};
