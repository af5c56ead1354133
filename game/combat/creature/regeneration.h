#pragma once

#include "engine/core/time.h"

// What one point of regeneration gives in a tick, whatever the length of a physics step.
constexpr float healthPerTick = 0.032f;
constexpr float staminaPerTick = 0.042f;

// A hero has a tick in every step.
inline float healthPerSecond(float points) {
  return points * healthPerTick / float(engine::time::step());
}
inline float staminaPerSecond(float points) {
  return points * staminaPerTick / float(engine::time::step());
}
