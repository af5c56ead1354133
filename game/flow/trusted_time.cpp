/*
 * Takes the time from the Date header of web servers and counts on from there. SyncServerTime asks
 * the servers in turn until askServer has stored a reference time together with the reading of the
 * real-time counter; UtcNow adds what has passed since. PeriodicSync repeats this, and
 * SetOfflineMode stops the counting when no server helps.
 */
#include "game/flow/trusted_time.h"

#include "engine/core/date.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/platform/web.h"
#include "engine/storage/texts.h"

COMPONENT(TimeService, timeServerUrls, syncIntervalSeconds, requestTimeout, maxRetryAttempts)

namespace web = engine::web;

engine::Ref<TimeService> TimeService::Instance;

namespace {

void warnOf(const std::string& address, const web::Answer& answer) {
  std::string text =
      engine::texts::format("TimeService: request error to {0}: {1}",
                            {address, std::string(engine::enumName(answer.outcome))});
  if (!answer.error.empty()) text += " - " + answer.error;
  const bool isCertificate = answer.error.find("SSL") != std::string::npos;
  engine::log::warning(isCertificate ? text + " (SSL issue - skipping)" : text);
}

}  // namespace

DateTime TimeService::GetLocalTime() const { return engine::Date::utc().ticks; }

bool TimeService::IsNetworkAvailable() const { return web::isReachable(); }

DateTime TimeService::UtcNow() const {
  // Before the first sync has finished, the device's clock has to do.
  if (!IsInitialized) return GetLocalTime();
  if (!IsOnline || countsSince_ < 0) return _serverReferenceTime;
  // Unscaled time goes on at the same rate when the game is slowed or paused. 2.5 seconds after
  // the reference, 25,000,000 ticks are added.
  return _serverReferenceTime +
         DateTime((engine::time::unscaledNow() - countsSince_) * double(ticksPerSecond));
}

void TimeService::started() { start(InitializeTimeService()); }

engine::Routine TimeService::InitializeTimeService() {
  co_await SyncServerTime();
  OnInitialized();
  start(PeriodicSync());
}

engine::Routine TimeService::PeriodicSync() {
  while (true) {
    co_await engine::seconds(syncIntervalSeconds);
    co_await SyncServerTime();
  }
}

void TimeService::RefreshServerTime() {
  if (Instance) start(SyncServerTime());
}

engine::Routine TimeService::SyncServerTime() {
  // Cleared first, as the loop below stops as soon as it is true.
  IsOnline = false;
  if (!IsNetworkAvailable()) {
    SetOfflineMode();
    co_return;
  }
  int attempts = 0;
  // Goes through a copy, since the setting could change while the routine is suspended.
  for (const std::string& address : std::vector(timeServerUrls)) {
    // Skipped addresses count as attempts too: with a limit of 3, only the first three entries are
    // considered.
    if (++attempts > maxRetryAttempts || IsOnline) break;
    if (address.starts_with("https://")) co_await askServer(address);
  }
  if (!IsOnline) SetOfflineMode();
  becomeInitialized();
}

engine::Routine TimeService::askServer(std::string address) {
  // Shared with the callback, which may still run after this routine has been stopped.
  const auto answer = std::make_shared<std::optional<web::Answer>>();
  web::head({address, {{"User-Agent", "Quarrydeep/1.0"}}, int(requestTimeout)},
            [answer](const web::Answer& a) { *answer = a; });
  co_await engine::until([answer] { return answer->has_value(); });
  if ((*answer)->outcome != web::Outcome::Success) {
    warnOf(address, **answer);
    co_return;
  }
  const auto header = (*answer)->headers.find("date");
  const auto date = header == (*answer)->headers.end() ? std::optional<engine::Date>()
                                                       : engine::Date::fromHttp(header->second);
  // An answer without a readable date leaves IsOnline false, so the next server is asked.
  if (!date) co_return;
  _serverReferenceTime = date->ticks;
  countsSince_ = engine::time::unscaledNow();
  IsOnline = true;
}

void TimeService::SetOfflineMode() {
  IsOnline = false;
  // The first failure after a success keeps the last server time. If nothing was being counted,
  // the device's time becomes the reference.
  if (countsSince_ >= 0)
    countsSince_ = -1;
  else
    _serverReferenceTime = GetLocalTime();
  becomeInitialized();
}

void TimeService::becomeInitialized() {
  // May be reached twice in one sync. The exchange returns the old value, so the second call ends
  // here.
  if (std::exchange(IsInitialized, true)) return;
  OnInitialized();
}
