#pragma once

#include "engine/core/unbuilt.h"

// The rectangle that one draws around things to select them.
struct InEditor_SelectorZone {
  static bool HasMesh() { return UNBUILT(); }
  static void DestroyMesh() { UNBUILT(); }
};
