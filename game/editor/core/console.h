#pragma once

#include <string>

#include "engine/core/unbuilt.h"

// The editor's lines of text at the top of its window.
struct InEditor_Console {
  static void DebugLine(const std::string& line, bool keep) { UNBUILT(); }
};
