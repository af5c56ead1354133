#include "game/foundation/clock.h"

#include <charconv>
#include <chrono>
#include <ctime>

#include "engine/core/date.h"
#include "engine/storage/store.h"

namespace {

constexpr std::int64_t ticksPerSecond = 10'000'000;
constexpr std::int64_t secondsFromYear1To1970 = 62'135'596'800;

}  // namespace

bool ExecutionTimerUtility::CanExecute(const std::string& id, double minTimeInSeconds) {
  const std::string key = "LastExTime_" + id;
  const std::int64_t now = localTicks();
  const std::string stored = engine::store::getText(key);
  std::int64_t last = 0;
  const auto [end, error] = std::from_chars(stored.data(), stored.data() + stored.size(), last);
  const bool isKnown = error == std::errc() && end == stored.data() + stored.size();
  const double passed = (double(now) - double(last)) / ticksPerSecond;
  // Negative if the clock was set back. The stored time is then ignored.
  if (isKnown && passed >= 0 && passed < minTimeInSeconds) return false;
  engine::store::set(key, std::to_string(now));
  return true;
}

std::int64_t localTicks() {
  using namespace std::chrono;
  const auto now = system_clock::now().time_since_epoch();
  const std::time_t seconds = duration_cast<std::chrono::seconds>(now).count();
  std::tm local{};
  localtime_r(&seconds, &local);
  return duration_cast<nanoseconds>(now).count() / 100 +
         (local.tm_gmtoff + secondsFromYear1To1970) * ticksPerSecond;
}

bool isFirstOfApril() {
  const engine::Date today = engine::Date::local();
  return today.month() == 4 && today.day() == 1;
}
