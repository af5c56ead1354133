#pragma once

#include <cstdint>
#include <string>

struct ExecutionTimerUtility {
  // Whether so many seconds have passed since the last time that the answer was yes, also when the
  // game ended in between.
  static bool CanExecute(const std::string& id, double minTimeInSeconds);
};

// The date and time of the player's clock: units of 100 ns since the year 1.
std::int64_t localTicks();
