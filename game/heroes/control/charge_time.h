#pragma once

#include <algorithm>

// Factor for the charging time, which agility and `speedMod` (percent) reduce.
constexpr float chargeTimeFactor(int agility, int speedMod) {
  return (1 - 0.005f * static_cast<float>(agility)) * (1 - 0.01f * static_cast<float>(speedMod));
}

// Seconds per segment, before effects.
constexpr float chargeSegment(float base, float quickness) {
  return std::max(0.35f, base * quickness);
}
