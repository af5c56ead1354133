#pragma once

#include <string>

#include "engine/core/unbuilt.h"

// The three objectives that a map's scenario shows in place of the followed quests.
class QD_ScenarioObjectiveTracker {
 public:
  static bool ScenarioObjectiveMode() { return UNBUILT(); }
  static bool IsSlotActiveForDisplay(int slot) { return UNBUILT(); }
  static bool GetSlotCompleted(int slot) { return UNBUILT(); }
  static std::string GetResolvedDisplayText(int slot) { return UNBUILT(); }
  static void ResetForExitFromCustomMap() { UNBUILT(); }
};
