#pragma once

#include <algorithm>

#include "engine/core/maths.h"

// Levels of a skill. In an interval, the last level means "and above".
constexpr int lastSkillLevel = 25;
constexpr int lastInjectorLevel = 50;

constexpr bool holdsLevel(engine::Int2 interval, int lvl, int last = lastSkillLevel) {
  return lvl >= interval.x && (lvl <= interval.y || (interval.y == last && lvl >= last));
}

// For level blocks and their effects. Levels above the last one count as the last one.
constexpr bool worksAtLevel(engine::Int2 interval, int lvl) {
  return lvl >= interval.x && std::min(lvl, lastSkillLevel) <= interval.y;
}
