#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Explains the world map.
class Tutorial_WorldMap : public engine::Component {
 public:
  void StartTutorial() { UNBUILT(); }
};
