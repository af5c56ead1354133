/*
 * Turns the start of the tutorial and each unlocked location into named events. The latter also
 * carries the number stored under maxRaids, or 0.
 */
#include "game/flow/analytics.h"

#include "engine/core/types/type.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"

COMPONENT(EventAnalyticsManager)
COMPONENT(AnalyticsManager, timer)

using Prefs = FileBasedPrefs;

void AnalyticsManager::OnTutorialStarted() { EventAnalyticsManager::SendEvent("tutorial_started"); }

void AnalyticsManager::OnLevelUnlocked(const std::string& levelName) {
  EventAnalyticsManager::SendEvent("locationUnlocked:" + levelName,
                                   Prefs::GetInt(keys::maxRaids, 0));
}
