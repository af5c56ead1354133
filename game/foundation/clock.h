#pragma once

#include <cstdint>
#include <string>

struct ExecutionTimerUtility {
  // Returns true if it has not done so for this id in the last `minTimeInSeconds`, also across
  // restarts.
  static bool CanExecute(const std::string& id, double minTimeInSeconds);
};

// Returns the local date and time, in units of 100 ns since the year 1.
std::int64_t localTicks();

bool isFirstOfApril();  // today, in local time
