#pragma once

#include <algorithm>

#include "engine/core/maths.h"

// Levels of a skill. Authors write the last level that a skill can reach for "from here on".
constexpr int lastSkillLevel = 25;
constexpr int lastInjectorLevel = 50;

constexpr bool holdsLevel(engine::Int2 interval, int lvl, int last = lastSkillLevel) {
  return lvl >= interval.x && (lvl <= interval.y || (interval.y == last && lvl >= last));
}

// Level blocks and their effects: higher levels count as the last one.
constexpr bool worksAtLevel(engine::Int2 interval, int lvl) {
  return lvl >= interval.x && std::min(lvl, lastSkillLevel) <= interval.y;
}
