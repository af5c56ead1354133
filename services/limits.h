#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <string_view>

namespace services {

constexpr int tooManyStatus = 429;  // HTTP status: try again in a minute

constexpr std::string_view storedBytes = "bytes";  // a limit on data, not on requests

// Identifies a caller by address. Of IPv6 addresses, it only contains the half that all devices of
// a household share.
using Caller = std::uint64_t;
Caller callerAt(const std::string& address);  // 0 if invalid

// Counts each caller's recent requests. The limits are far above what players need, even if a whole
// café shares an address.
class Limits {
 public:
  static double now();  // in seconds

  bool allow(Caller caller, std::string_view question, double now = Limits::now(),
             double count = 1);  // also counts the request
  // Whether the caller has used the web lately. This proves that the address is not forged.
  bool hasCalledLately(Caller caller, double now = Limits::now()) const;

  static constexpr std::size_t mostCallers = 20000;  // whose requests are remembered

 private:
  static constexpr std::size_t kinds = 7;
  struct Past {
    double seen = 0;
    // For each limit, the time when all requests so far are forgotten.
    std::array<double, kinds> usedUntil = {};
  };
  void forget(double now);

  mutable std::mutex mutex_;
  std::map<Caller, Past> callers_;
};

}  // namespace services
