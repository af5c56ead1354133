#pragma once

#include "game/heroes/character.h"

// One of the hero's sums that effects and worn things raise as long as they last.
class HeroCounter {
 public:
  constexpr HeroCounter(int Character::*sum) : whole_(sum) {}
  constexpr HeroCounter(float Character::*sum) : exact_(sum) {}

  // A whole number takes the value cut off, so that taking it back leaves nothing.
  void add(Character& hero, float value) const {
    if (whole_)
      hero.*whole_ += engine::toIntTowardZero(value);
    else
      hero.*exact_ += value;
  }

 private:
  int Character::*whole_ = nullptr;
  float Character::*exact_ = nullptr;
};
