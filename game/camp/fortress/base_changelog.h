#pragma once

#include <string>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The game's version, and the window that tells what is new in it.
class BaseChangelog : public engine::Component {
 public:
  static std::string GetCurrentVersion() { return UNBUILT("1.0"); }
};
