/*
 * Keeps for each class the time it was last played and the minutes left of its rest bonus, and
 * derives from the tavern's level how long resting takes and how long the bonus lasts. These
 * values live in the preferences, so the functions need no object. RestService reports the bonus
 * only while TimeService is initialized and online. NotificationManager records the player's
 * visits.
 */
#include "game/flow/rest.h"

#include "engine/core/date.h"
#include "engine/core/types/type.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/class_key.h"
#include "game/foundation/prefs.h"

COMPONENT(NotificationManager)
COMPONENT(NotificationInitializer)

using Prefs = FileBasedPrefs;

engine::Ref<NotificationManager> NotificationManager::Instance;

namespace {

constexpr const char *KeyLastPlayed = "LastPlayedUtc_",
                     *KeyRestRemainingMin = "RestBuffRemainingMin_";

int tavernLevel() { return Prefs::GetInt(keys::bld_tavern, 0); }

}  // namespace

int TimePrefs::RestDelayHours() {
  const int tavern = tavernLevel();
  // Levels up to 2 need 12 hours, 3 to 6 need 10, and from 7 on 8.
  return tavern <= 2 ? 12 : tavern <= 6 ? 10 : 8;
}

double TimePrefs::RestBuffMinutes() {
  const int tavern = tavernLevel();
  // The steps lie one level later than those of the delay: level 3 already shortens the wait to 10
  // hours but still gives 10 minutes.
  return tavern <= 3 ? 10 : tavern <= 7 ? 15 : 20;
}

void TimePrefs::SaveLastPlayedTime(int idx, DateTime utc) {
  Prefs::SetString(classKey(KeyLastPlayed, idx), engine::Date{utc}.toIso());
}

DateTime TimePrefs::LoadLastPlayedTime(int idx) {
  // A missing or unreadable time becomes the default Date instead of an error.
  return engine::Date::fromIso(Prefs::GetString(classKey(KeyLastPlayed, idx), ""))
      .value_or(engine::Date())
      .ticks;
}

// The difference can be negative after a wrong clock, which must not prevent resting.
bool TimePrefs::hasStayedAway(int idx, DateTime now) {
  // With a delay of 12 hours, exactly 12 hours are enough, and so is a stored time that lies 12
  // hours ahead.
  return std::abs(now - LoadLastPlayedTime(idx)) >= RestDelayHours() * ticksPerHour;
}

void TimePrefs::SaveRestBuffRemaining(int idx, double minutesRemaining) {
  Prefs::SetFloat(classKey(KeyRestRemainingMin, idx), float(minutesRemaining));
}

double TimePrefs::LoadRestBuffRemaining(int idx) {
  return Prefs::GetFloat(classKey(KeyRestRemainingMin, idx), 0);
}

void TimePrefs::ClearRestBuffRemaining(int idx) {
  Prefs::DeleteKey(classKey(KeyRestRemainingMin, idx));
}

bool RestService::CharacterHasRest(int characterIndex) {
  double minutes = 0;
  return CharacterHasRest(characterIndex, minutes);
}

bool RestService::CharacterHasRest(int characterIndex, double& minutesRemaining) {
  const auto time = TimeService::Instance;
  // Offline this reports 0, but the stored minutes are untouched and count again once the time is
  // available.
  minutesRemaining = time && time->IsInitialized && time->IsOnline
                         ? TimePrefs::LoadRestBuffRemaining(characterIndex)
                         : 0;
  return minutesRemaining > 0;
}

void NotificationManager::created() { Instance = this; }

void NotificationManager::RegisterPlayerVisit() {
  // Local times are marked by the highest bit.
  constexpr std::int64_t isLocal = std::numeric_limits<std::int64_t>::min();
  // The highest bit is the sign, so the number is stored with a minus.
  Prefs::SetString("LastDailyVisitTime", std::to_string(engine::Date::utc().ticks | isLocal));
  Prefs::ManualySave();
  ScheduleDailyReminder();
}
