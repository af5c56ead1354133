#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// The monsters that the player knows, a page beside the bag.
class BasicListAdapterBestiary : public engine::Component {
 public:
  bool IsInitialized() const { return UNBUILT(); }
  void UpdateLocationsList() { UNBUILT(); }
};
