#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Bag, journal and character sheet.
class InventoryTabs : public engine::Component {
 public:
  void ChangeTab(int index) { UNBUILT(); }
};
