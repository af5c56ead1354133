#pragma once

#include "engine/core/component.h"
#include "game/heroes/forward.h"

// Spheres that circle round a hero and strike his enemies.
class CircleOfSpheresController : public engine::Component {
 public:
  engine::Ref<Character> parentCharacter;
  float sphereDamagePercent = 100;  // of his damage
};
