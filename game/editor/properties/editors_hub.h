#pragma once

#include <string>

#include "engine/core/unbuilt.h"

class QuarrydeepMap;

// Leads from a map's properties to other editors.
struct QD_MapEditorsHub {
  static std::string BuildGlobalVariablesSummary(const QuarrydeepMap* map);

  // The scenario window has these editors.
  static bool CanOpenGlobalVariablesEditor() { return UNBUILT(true); }
  static std::string BuildGlobalVariablesUnavailableMessage();
  static void TryOpenGlobalVariablesEditor() { UNBUILT(); }
  static bool CanOpenCreatureSpawnPoolsEditor() { return UNBUILT(); }
  static std::string BuildCreatureSpawnPoolsUnavailableMessage();
  static void TryOpenCreatureSpawnPoolsEditor() { UNBUILT(); }
};
