#pragma once

#include "engine/core/component.h"

class CustomMapManager;
class QD_ScenarioRuntime;
class QuarrydeepMap;
struct QD_MapDebugSettings;

// Shows debugging aids to the author of a map while he tests it.
struct QD_MapTestModeDebugRuntime {
  // Null without a map. Players always get defaults, without the author's aids.
  static const QD_MapDebugSettings* Resolve(QuarrydeepMap* map);
  // `editorDefault` is used if there are no settings.
  static bool ShouldEnableDebugConsole(const QD_MapDebugSettings* debug, bool editorDefault);
  static void ApplyFromMap(QuarrydeepMap* map, const engine::Ref<CustomMapManager>& manager,
                           const engine::Ref<QD_ScenarioRuntime>& scenarioRuntime);
  static void ApplyZoneOverlayVisibility(const QD_MapDebugSettings* debug);
};
