#pragma once

#include "game/flow/trusted_time.h"

// When heroes were last played, and how much of their rest bonus is left, by class.
class TimePrefs {
 public:
  static int RestDelayHours();
  static double RestBuffMinutes();

  static void SaveLastPlayedTime(int idx, DateTime utc);
  static DateTime LoadLastPlayedTime(int idx);
  static bool hasStayedAway(int idx, DateTime now);  // whether the hero is rested
  static void SaveRestBuffRemaining(int idx, double minutesRemaining);
  static double LoadRestBuffRemaining(int idx);
  static void ClearRestBuffRemaining(int idx);
};

class RestService {
 public:
  // Whether the hero has a rest bonus left. False while the time is not trusted.
  static bool CharacterHasRest(int characterIndex);
  static bool CharacterHasRest(int characterIndex, double& minutesRemaining);
};

// Reminders on the device. Switched off: never shows any.
class NotificationManager : public engine::Component {
 public:
  static engine::Ref<NotificationManager> Instance;

  void created() override;

  void ScheduleMineNotification(int customTimer = 0) {}  // customTimer: seconds
  void ScheduleHeroesRestNotification(int customTimer = 0) {}
  void ScheduleDailyReminder() {}
  void RegisterPlayerVisit();
};

// Switched off: no permission is needed, as nothing is shown.
class NotificationInitializer : public engine::Component {};
