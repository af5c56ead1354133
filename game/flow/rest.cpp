#include "game/flow/rest.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(NotificationManager)

engine::Ref<NotificationManager> NotificationManager::Instance;

void NotificationManager::created() { Instance = this; }

int TimePrefs::RestDelayHours() { return UNBUILT(12); }

double TimePrefs::RestBuffMinutes() { return UNBUILT(10.0); }

void TimePrefs::SaveLastPlayedTime(int idx, DateTime utc) { UNBUILT(); }

DateTime TimePrefs::LoadLastPlayedTime(int idx) { return UNBUILT(); }

void TimePrefs::SaveRestBuffRemaining(int idx, double minutesRemaining) { UNBUILT(); }

double TimePrefs::LoadRestBuffRemaining(int idx) { return UNBUILT(); }
