#pragma once

#include "engine/core/maths.h"

// A price that he cannot pay. It can be read on a button that is off, too.
constexpr engine::Colour tooDear{1, 0.45f, 0.4f, 1};

// But for what floats lose.
inline bool isSame(engine::Colour a, engine::Colour b) {
  const auto squared = [](float difference) { return difference * difference; };
  return squared(a.r - b.r) + squared(a.g - b.g) + squared(a.b - b.b) + squared(a.a - b.a) < 1e-10f;
}
