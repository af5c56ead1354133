#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Builds the map that a player has chosen, and runs it.
class CustomMapManager : public engine::Component {
 public:
  static engine::Ref<CustomMapManager> Current() { return UNBUILT(); }  // none: no map is played
};
