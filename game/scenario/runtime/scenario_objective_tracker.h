#pragma once

#include <string>

// The three objectives of a scenario, which replace the followed quests. They belong to no scene,
// but are reset when the player leaves the map.
class QD_ScenarioObjectiveTracker {
 public:
  static constexpr int SlotCount = 3;

  static bool ScenarioObjectiveMode();
  static void SetScenarioObjectiveMode(bool on);

  // For display. Slots that do not exist are empty.
  static bool IsSlotActiveForDisplay(int slot);
  static bool GetSlotCompleted(int slot);
  static std::string GetResolvedDisplayText(int slot);

  // Changes. Slots that do not exist mean the nearest existing one.
  static void SetObjective(int slot, const std::string& textTemplate, bool completed);
  static void SetCompleted(int slot, bool completed);
  static void SetVisible(int slot, bool visible);
  static void ClearObjective(int slot);
  static void ClearAllObjectives();
  static void ResetForExitFromCustomMap();
};
