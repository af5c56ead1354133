/*
 * Charges the time between two changes to the kind that was current, and hands that kind back so
 * that an ending Effort can restore it.
 */
#include "engine/core/effort.h"

#include <chrono>

namespace engine {

namespace {

using Steady = std::chrono::steady_clock;

Effort::Seconds spent;
Steady::time_point since;
int current = Effort::Rest;

}  // namespace

int Effort::change(int kind) {
  const Steady::time_point now = Steady::now();
  spent[std::size_t(current)] +=
      std::chrono::duration<double>(now - std::exchange(since, now)).count();
  return std::exchange(current, kind);
}

void Effort::measure() {
  spent = {};
  current = Rest;
  since = Steady::now();
  measures_ = true;
}

Effort::Seconds Effort::measured() {
  // Adds the time since the last change, which would otherwise be missing.
  change(Rest);
  measures_ = false;
  return spent;
}

}  // namespace engine
