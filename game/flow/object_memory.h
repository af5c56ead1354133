#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Remembers which objects of a place are gone when the heroes come back to it.
class TempSavingManager : public engine::Component {
 public:
  void OnDestroyFunction() { UNBUILT(); }
};
