#pragma once

#include "engine/core/maths.h"

// A total of a creature that effects and equipment increase while they last.
template <class Owner>
class Counter {
 public:
  constexpr Counter(int Owner::*sum) : whole_(sum) {}
  constexpr Counter(float Owner::*sum) : exact_(sum) {}

  // Whole numbers get the truncated value, so that subtracting it later leaves no remainder.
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
