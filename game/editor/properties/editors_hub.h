#pragma once

#include <string>

class QuarrydeepMap;

// Opens other editors from a map's properties, through the scenario window. If one cannot be
// opened, a message says why.
struct QD_MapEditorsHub {
  static bool isEditorOpen();  // whether any of them is open

  static std::string BuildGlobalVariablesSummary(const QuarrydeepMap* map);

  static bool CanOpenGlobalVariablesEditor();
  static std::string BuildGlobalVariablesUnavailableMessage();
  static void TryOpenGlobalVariablesEditor();

  static bool CanOpenCreatureSpawnPoolsEditor();
  static std::string BuildCreatureSpawnPoolsUnavailableMessage();
  static void TryOpenCreatureSpawnPoolsEditor();
};
