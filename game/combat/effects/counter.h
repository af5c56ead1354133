#pragma once

#include "engine/core/maths.h"

// One of a creature's sums that effects and worn things raise as long as they last.
template <class Owner>
class Counter {
 public:
  constexpr Counter(int Owner::*sum) : whole_(sum) {}
  constexpr Counter(float Owner::*sum) : exact_(sum) {}

  // A whole number takes the value cut off, so that taking it back leaves nothing.
  void add(Owner& owner, float value) const {
    if (whole_)
      owner.*whole_ += engine::toIntTowardZero(value);
    else
      owner.*exact_ += value;
  }

 private:
  int Owner::*whole_ = nullptr;
  float Owner::*exact_ = nullptr;
};
