#pragma once

#include "game/flow/trusted_time.h"

// How long heroes stay away until they are rested, and what is left of their rest. By class.
class TimePrefs {
 public:
  static int RestDelayHours();
  static double RestBuffMinutes();

  static void SaveLastPlayedTime(int idx, DateTime utc);
  static DateTime LoadLastPlayedTime(int idx);
  static bool hasStayedAway(int idx, DateTime now);  // long enough to be rested
  static void SaveRestBuffRemaining(int idx, double minutesRemaining);
  static double LoadRestBuffRemaining(int idx);
  static void ClearRestBuffRemaining(int idx);
};

class RestService {
 public:
  // Whether a hero has rest left. While the time cannot be trusted, nobody has.
  static bool CharacterHasRest(int characterIndex);
  static bool CharacterHasRest(int characterIndex, double& minutesRemaining);
};

// Reminders on the device. They are switched off: it takes them and shows none.
class NotificationManager : public engine::Component {
 public:
  static engine::Ref<NotificationManager> Instance;

  void created() override;

  void ScheduleMineNotification(int customTimer = 0) {}  // in so many seconds
  void ScheduleHeroesRestNotification(int customTimer = 0) {}
  void ScheduleDailyReminder() {}
  void RegisterPlayerVisit();
};

// Asks for no permission: nothing is ever shown.
class NotificationInitializer : public engine::Component {};
