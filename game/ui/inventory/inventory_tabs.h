#pragma once

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

// Bag, journal and character sheet.
class InventoryTabs : public engine::Component {
 public:
  NESTED_ENUM(Tabs, INVENTORY = 0, STATS = 1, QUESTS = 2, BESTIARY = 3, TRADE = 4, BUYBACK = 5)

  Tabs currentTab = Tabs::INVENTORY;

  void ChangeTab(int index) { UNBUILT(); }
};
