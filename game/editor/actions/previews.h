#pragma once

#include "engine/core/unbuilt.h"

// Previews of what an action changes in a creature or object. Only one preview is open at a time.
struct QD_ScenarioEditCreaturePropertiesPreviewSession {
  static void CloseAndSync() { UNBUILT(); }
};
struct QD_ScenarioEditObjectPropertiesPreviewSession {
  static void CloseAndSync() { UNBUILT(); }
};
