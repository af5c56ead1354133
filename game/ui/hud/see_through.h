#pragma once

#include "engine/core/component.h"

// A control that lies over the fight: it fades while an enemy of the hero stands behind it.
class SeeThrough : public engine::Component {
 public:
  void physicsStep() override;
};
