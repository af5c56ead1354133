#pragma once

#include "engine/core/maths.h"

// Red text on dark panels: full red is too dark to read.
constexpr engine::Colour fullRed{1, 0, 0, 1}, lightRed{1, 0.45f, 0.4f, 1};

constexpr engine::Colour grey(float light, float alpha = 1) { return {light, light, light, alpha}; }

// For prices that the player cannot afford. Readable even on disabled buttons.
constexpr engine::Colour tooDear = lightRed;

// Whether two colours are equal, apart from rounding errors.
inline bool isSame(engine::Colour a, engine::Colour b) {
  const auto squared = [](float difference) { return difference * difference; };
  return squared(a.r - b.r) + squared(a.g - b.g) + squared(a.b - b.b) + squared(a.a - b.a) < 1e-10f;
}
