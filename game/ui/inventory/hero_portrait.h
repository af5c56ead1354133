#pragma once

#include "engine/core/component.h"
#include "game/heroes/forward.h"

// A hero as he stands in the dungeon, large, and what his gear comes to.
class HeroPortrait : public engine::Component {
 public:
  engine::Ref<engine::Label> heroName, heroLevel, damage, armour;
  engine::Ref<engine::Image> body, bodyArmour, head, helmet, weapon, offHand;

  void show(const Character& hero);
};
