/*
 * Charges elapsed time to one kind at a time: each change adds the time since the previous one to
 * the kind that was current, then returns that kind so that a scope can restore it.
 */
#include "engine/core/profile_scope.h"

#include <chrono>

namespace engine {

namespace {

using Steady = std::chrono::steady_clock;

ProfileScope::Seconds spent;
Steady::time_point since;
int current = ProfileScope::Rest;

}  // namespace

int ProfileScope::change(int kind) {
  const Steady::time_point now = Steady::now();
  spent[std::size_t(current)] +=
      std::chrono::duration<double>(now - std::exchange(since, now)).count();
  return std::exchange(current, kind);
}

void ProfileScope::measure() {
  spent = {};
  current = Rest;
  since = Steady::now();
  measures_ = true;
}

ProfileScope::Seconds ProfileScope::measured() {
  // Charges the time still running to its kind before the results are read.
  change(Rest);
  measures_ = false;
  return spent;
}

}  // namespace engine
