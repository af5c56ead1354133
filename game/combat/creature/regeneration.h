#pragma once

#include "engine/core/time.h"

// What one point of regeneration restores per tick, regardless of the length of a physics step.
constexpr float healthPerTick = 0.032f;
constexpr float staminaPerTick = 0.042f;

// Heroes have one tick per physics step.
inline float healthPerSecond(float points) {
  return points * healthPerTick / float(engine::time::step());
}
inline float staminaPerSecond(float points) {
  return points * staminaPerTick / float(engine::time::step());
}
