#pragma once

#include "game/dungeon/traps/trap.h"

// The projectile of a trap, and whatever bosses throw.
class ArrowForTrap : public TrapObject {
 public:
  float damage = 1;
  bool rotate = true;      // flies where it points; false: along direction
  engine::Vec3 direction;  // a longer one flies faster

  void physicsStep() override;

  void InitDontRotate(engine::Vec2 direction);
};
