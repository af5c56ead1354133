#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/heroes/forward.h"

class ArrowForTrap;

// Spheres that circle a hero and hit enemies.
class CircleOfSpheresController : public engine::Component {
 public:
  engine::Ref<Character> parentCharacter;
  std::vector<engine::Ref<ArrowForTrap>> spheresList;
  std::vector<float> timers;        // seconds; a sphere appears when its timer is above 0
  float sphereDamagePercent = 100;  // percent of the hero's damage

  void enabled() override;
  void physicsStep() override;
  void ResetTimer(engine::Ref<ArrowForTrap> arrow);
};
