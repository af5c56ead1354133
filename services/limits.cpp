#include "services/limits.h"

#include <arpa/inet.h>

#include <algorithm>
#include <chrono>

namespace services {

namespace {

constexpr double minute = 60, day = 24 * 60 * minute;

// Allows `most` requests at once, which are forgotten evenly within `seconds`.
struct Limit {
  std::string_view question;  // ending in "/": all others that start with it
  int most;
  double seconds;
};
constexpr Limit limits[] = {
    {"", 3000, minute},                // a connection, whatever it is for
    {"/account/register", 100, day},   // each can fill a part of the disk
    {"/account/sign-in", 32, minute},  // against trying out passwords
    {"/account/", 600, minute},
    {"/rooms/create", 20, minute},
    {"/rooms/join", 60, minute},
    {storedBytes, 10'000'000, day},  // bytes; enough for the first saves of 250 new players
};

bool appliesTo(const Limit& limit, std::string_view question) {
  return limit.question == question ||
         (limit.question.ends_with('/') && question.starts_with(limit.question));
}

}  // namespace

Caller callerAt(const std::string& address) {
  in_addr one{};
  if (inet_pton(AF_INET, address.c_str(), &one) == 1) return ntohl(one.s_addr);
  in6_addr other{};
  if (inet_pton(AF_INET6, address.c_str(), &other) != 1) return 0;
  const bool isOldOne = IN6_IS_ADDR_V4MAPPED(&other);
  Caller caller = 0;
  for (int i = 0; i < (isOldOne ? 4 : 8); ++i)
    caller = caller << 8 | other.s6_addr[isOldOne ? 12 + i : i];
  return caller;
}

double Limits::now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

bool Limits::allow(Caller caller, std::string_view question, double now, double count) {
  static_assert(std::size(limits) == kinds);
  const auto limit =
      std::ranges::find_if(limits, [&](const Limit& one) { return appliesTo(one, question); });
  if (limit == std::end(limits)) return true;
  std::lock_guard lock(mutex_);
  if (callers_.size() >= mostCallers && !callers_.contains(caller)) forget(now);
  Past& past = callers_[caller];
  past.seen = now;
  double& usedUntil = past.usedUntil[std::size_t(limit - limits)];
  const double share = limit->seconds / limit->most,
               next = std::max(usedUntil, now) + share * count;
  if (next > now + limit->seconds + share / 100) return false;  // tolerates rounding errors
  usedUntil = next;
  return true;
}

bool Limits::hasCalledLately(Caller caller, double now) const {
  std::lock_guard lock(mutex_);
  const auto found = callers_.find(caller);
  return found != callers_.end() && now < found->second.seen + minute;
}

// Forgets callers without recent requests. If there are too many others, it forgets all: no table
// could hold that many attackers.
void Limits::forget(double now) {
  std::erase_if(callers_, [now](const auto& entry) {
    const Past& past = entry.second;
    return std::max(past.seen + minute, std::ranges::max(past.usedUntil)) <= now;
  });
  if (callers_.size() > mostCallers / 2) callers_.clear();
}

}  // namespace services
