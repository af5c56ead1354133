#pragma once

#include <string>

#include "engine/core/unbuilt.h"

// Leads from a map's properties to other editors.
struct QD_MapEditorsHub {
  static bool CanOpenGlobalVariablesEditor() { return UNBUILT(true); }
  static std::string BuildGlobalVariablesUnavailableMessage() { return UNBUILT(); }
};
