#pragma once

#include "engine/core/component.h"

// Fades a part of the screen while a hero or an enemy is behind it.
class SeeThrough : public engine::Component {
 public:
  bool forEnemies = true;  // false: only for heroes

  void physicsStep() override;
};
