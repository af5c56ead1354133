#pragma once

#include <string>

// The three objectives that a map's scenario shows in place of the followed quests. They belong to
// no scene, but do not outlast their scenario.
class QD_ScenarioObjectiveTracker {
 public:
  static constexpr int SlotCount = 3;

  static bool ScenarioObjectiveMode();
  static void SetScenarioObjectiveMode(bool on);

  // What a line shows. A slot that does not exist has nothing.
  static bool IsSlotActiveForDisplay(int slot);
  static bool GetSlotCompleted(int slot);
  static std::string GetResolvedDisplayText(int slot);

  // Changes. A slot that does not exist is the nearest one that does.
  static void SetObjective(int slot, const std::string& textTemplate, bool completed);
  static void SetCompleted(int slot, bool completed);
  static void SetVisible(int slot, bool visible);
  static void ClearObjective(int slot);
  static void ClearAllObjectives();
  static void ResetForExitFromCustomMap();
};
