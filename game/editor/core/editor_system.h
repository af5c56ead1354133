#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The map editor, for as long as it is open.
class InEditor_System : public engine::Component {
 public:
  static bool exists() { return UNBUILT(); }
};
