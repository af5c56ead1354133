#pragma once

#include "engine/core/maths.h"

// Full red is too dim to be read on dark plates.
constexpr engine::Colour fullRed{1, 0, 0, 1}, lightRed{1, 0.45f, 0.4f, 1};

// A price that he cannot pay. It can be read on a button that is off, too.
constexpr engine::Colour tooDear = lightRed;

// But for what floats lose.
inline bool isSame(engine::Colour a, engine::Colour b) {
  const auto squared = [](float difference) { return difference * difference; };
  return squared(a.r - b.r) + squared(a.g - b.g) + squared(a.b - b.b) + squared(a.a - b.a) < 1e-10f;
}
