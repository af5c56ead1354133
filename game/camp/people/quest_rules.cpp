#include "game/camp/people/quest_rules.h"

#include <algorithm>
#include <cmath>

#include "engine/core/maths.h"

namespace {

int roundedUp(float value) { return engine::toIntTowardZero(std::ceil(value)); }

}  // namespace

float quest_rules::dayFactor(int day) {
  return day >= 0 && day <= 8 ? 0.5f + 0.25f * float(day) : 3;
}

int quest_rules::floorBonus(int endlessRecord) {
  for (const int bonus : {50, 25, 10, 5})
    if (endlessRecord >= bonus) return bonus;
  return 0;
}

int quest_rules::killTarget(int drawn, float dayFactor, bool isRare) {
  const int target = engine::toIntFloor(float(drawn) * dayFactor);
  return isRare ? engine::toIntFloor(float(target) * 0.6f) : target;
}

int quest_rules::floorTarget(int drawn, float dayFactor, int bonus) {
  const float factor = drawn >= 7 ? std::max(dayFactor, 1.f) : dayFactor;
  return std::max(3, engine::toIntFloor(float(drawn) * factor) + bonus);
}

int quest_rules::reward(const Work& work, int effort, float dayFactor) {
  constexpr float step = 2.5f, share = 1.2f;
  float raw = std::floor(float(effort * work.target) / step) * step;
  if (work.isCommon) raw = std::max(raw / 3, float(work.target + 4));
  const int most = engine::toIntTowardZero(dayFactor) * 10 + 30;
  int gems = std::clamp(roundedUp(raw), 5, most);
  gems = roundedUp(float(gems) * share);
  return work.isRare ? roundedUp(float(gems) * share) : gems;
}
