#pragma once

#include "engine/core/component.h"
#include "game/combat/forward.h"

// On a creature that strikes faster or slower than its kind, whatever its attack.
class AttackPace : public engine::Component {
 public:
  float factor = 1;

  static float of(const Creature& creature);
  static void set(Creature& creature, float factor);
};
