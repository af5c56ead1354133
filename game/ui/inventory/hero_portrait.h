#pragma once

#include "engine/core/component.h"
#include "game/heroes/forward.h"

// A large picture of the hero, with damage and armour of the current gear.
class HeroPortrait : public engine::Component {
 public:
  engine::Ref<engine::Label> heroName, heroLevel, damage, armour;
  engine::Ref<engine::Image> body, bodyArmour, head, face, helmet, weapon, offHand;

  void show(const Character& hero);
};
