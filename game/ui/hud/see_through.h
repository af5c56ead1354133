#pragma once

#include "engine/core/component.h"

// A part of the screen that lies over the fight: it fades while a hero or his enemy stands behind
// it.
class SeeThrough : public engine::Component {
 public:
  bool forEnemies = true;  // else only for heroes

  void physicsStep() override;
};
