#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/component.h"

// A point in time, in units of 100 ns since the start of the year 1. 0: never.
using DateTime = std::int64_t;
constexpr DateTime ticksPerSecond = 10'000'000;
constexpr DateTime ticksPerHour = 3600 * ticksPerSecond;

// A clock that players cannot change. It gets the time from web servers and then counts on. If no
// server can be reached, it stands still and is not trusted.
class TimeService : public engine::Component {
 public:
  static engine::Ref<TimeService> Instance;  // the one created last

  // Settings
  std::vector<std::string> timeServerUrls{"https://www.iana.org/", "https://www.ietf.org/",
                                          "https://www.w3.org/"};  // tried in this order
  float syncIntervalSeconds = 1800;
  float requestTimeout = 10;  // seconds
  int maxRetryAttempts = 3;   // maximum number of servers to ask

  bool IsInitialized = false;  // the first request has finished, even if it failed
  bool IsOnline = false;       // the time can be trusted
  engine::Event<> OnInitialized;

  DateTime UtcNow() const;
  bool IsTimeTrusted() const { return IsOnline; }
  DateTime GetLastSyncTime() const { return _serverReferenceTime; }
  DateTime GetLocalTime() const;
  bool IsNetworkAvailable() const;
  void RefreshServerTime();
  void SetOfflineMode();

  void created() override { Instance = this; }
  void started() override;

 private:
  engine::Routine InitializeTimeService();
  engine::Routine PeriodicSync();
  engine::Routine SyncServerTime();
  engine::Routine askServer(std::string address);
  void becomeInitialized();

  DateTime _serverReferenceTime = 0;
  double countsSince_ = -1;  // real time of the reference; -1: not counting
};
