#pragma once

#include <cstdint>

#include "engine/core/component.h"

// A moment, as a count of 100 ns since the beginning of the year 1. 0: never.
using DateTime = std::int64_t;
constexpr DateTime ticksPerHour = 36'000'000'000;

// A clock that the player cannot set.
class TimeService : public engine::Component {
 public:
  static engine::Ref<TimeService> Instance;

  bool IsInitialized = false;  // the first attempt to ask for the time is over
  bool IsOnline = false;       // the time can be trusted

  DateTime UtcNow() const;
};
