#pragma once

#include "engine/core/unbuilt.h"

// The author looks for something on the map that a window of the scenario has asked for.
struct InEditor_ScenarioObjectPickSession {
  // True: the mouse is his, and the map does not hear of it.
  static bool ConsumeEditorUpdateIfPicking() { return UNBUILT(); }
  static bool IsActive() { return UNBUILT(); }
  static void CancelFromToolbar() { UNBUILT(); }
};
