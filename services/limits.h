#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <string_view>

namespace services {

constexpr int tooManyStatus = 429;  // of an answer: ask again in a minute

constexpr std::string_view storedBytes = "bytes";  // a limit beside those of questions

// Whoever shares an address counts as one, and so does all that one house can have of the newer,
// long ones.
using Caller = std::uint64_t;
Caller callerAt(const std::string& address);  // 0: that is none

// What each caller has asked lately. Players need far less than they may, even when a whole café
// shares an address.
class Limits {
 public:
  static double now();  // in seconds

  bool allow(Caller caller, std::string_view question, double now = Limits::now(),
             double count = 1);  // and counts it
  // Whether he has called over the web lately. Then he is where he says he is.
  bool know(Caller caller, double now = Limits::now()) const;

  static constexpr std::size_t mostCallers = 20000;  // remembered

 private:
  static constexpr std::size_t kinds = 7;
  struct Past {
    double seen = 0;
    std::array<double, kinds> paid = {};  // until when his questions of each kind count
  };
  void forget(double now);

  mutable std::mutex mutex_;
  std::map<Caller, Past> callers_;
};

}  // namespace services
