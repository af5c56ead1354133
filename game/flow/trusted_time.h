#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/component.h"

// A moment, as a count of 100 ns since the beginning of the year 1. 0: never.
using DateTime = std::int64_t;
constexpr DateTime ticksPerSecond = 10'000'000;
constexpr DateTime ticksPerHour = 3600 * ticksPerSecond;

// A clock that the player cannot set: web servers tell the time, and from there on it counts. While
// none can be asked, it stands still and is not trusted.
class TimeService : public engine::Component {
 public:
  static engine::Ref<TimeService> Instance;  // the one that was made last

  // Settings
  std::vector<std::string> timeServerUrls{"https://www.iana.org/", "https://www.ietf.org/",
                                          "https://www.w3.org/"};  // tried in this order
  float syncIntervalSeconds = 1800;
  float requestTimeout = 10;  // seconds
  int maxRetryAttempts = 3;   // so many of the servers are asked

  // State
  bool IsInitialized = false;  // the first attempt to ask for the time is over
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
  double countsSince_ = -1;  // real time at which the reference was taken; -1: it does not count
};
