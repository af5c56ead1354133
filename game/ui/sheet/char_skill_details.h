#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Tells what a skill does now, and at its next level.
class CharSkillDetails : public engine::Component {
 public:
  void Toggle_ShowFullDescription() { UNBUILT(); }
};
