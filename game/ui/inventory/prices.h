#pragma once

#include "game/items/forward.h"
#include "game/ui/hud/counters.h"

class InventoryManager;

// What is shown at a trader, and what is paid there.
struct Price {
  int amount = 0;
  MoneyType currency = MoneyType::gold;

  Price times(int count) const { return {amount * count, currency}; }
  bool canBePaid() const;
  void pay() const;
};

// Of one piece on the page that the bag shows: what the trader pays, or what he asks.
Price priceOf(const InventoryManager& bag, const SO_Item& item);
// What he pays for a whole entry that is sold with all its like: he haggles once more.
int gainInBulk(const InventoryManager& bag, const engine::Ref<SO_Item>& item);
