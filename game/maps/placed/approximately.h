#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

// Whether two values are equal, apart from rounding errors.
inline bool approximately(float a, float b) {
  constexpr float least = 8 * std::numeric_limits<float>::denorm_min();
  return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), least);
}
