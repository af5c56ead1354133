#pragma once

#include "engine/core/component.h"

class CustomMapManager;
class QD_ScenarioRuntime;
class QuarrydeepMap;
struct QD_MapDebugSettings;

// Gives the author of a map what he wants to see while he plays it.
struct QD_MapTestModeDebugRuntime {
  // None: no map. Players get nothing of what its author may see in his test plays.
  static const QD_MapDebugSettings* Resolve(QuarrydeepMap* map);
  // editorDefault: where no settings tell.
  static bool ShouldEnableDebugConsole(const QD_MapDebugSettings* debug, bool editorDefault);
  static void ApplyFromMap(QuarrydeepMap* map, const engine::Ref<CustomMapManager>& manager,
                           const engine::Ref<QD_ScenarioRuntime>& scenarioRuntime);
  static void ApplyZoneOverlayVisibility(const QD_MapDebugSettings* debug);
};
