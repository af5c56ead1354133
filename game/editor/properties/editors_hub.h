#pragma once

#include <string>

class QuarrydeepMap;

// Leads from a map's properties to other editors, by way of the scenario window that has them. One
// that cannot be opened says why.
struct QD_MapEditorsHub {
  static bool isEditorOpen();  // one of them

  static std::string BuildGlobalVariablesSummary(const QuarrydeepMap* map);

  static bool CanOpenGlobalVariablesEditor();
  static std::string BuildGlobalVariablesUnavailableMessage();
  static void TryOpenGlobalVariablesEditor();

  static bool CanOpenCreatureSpawnPoolsEditor();
  static std::string BuildCreatureSpawnPoolsUnavailableMessage();
  static void TryOpenCreatureSpawnPoolsEditor();
};
