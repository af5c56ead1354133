#pragma once

#include "game/items/forward.h"
#include "game/ui/hud/counters.h"

class InventoryManager;

// A price at a trader.
struct Price {
  int amount = 0;
  MoneyType currency = MoneyType::gold;

  Price times(int count) const { return {amount * count, currency}; }
  bool canBePaid() const;
  void pay() const;
};

// Returns the price of one piece on the current page: to sell or to buy it.
Price priceOf(const InventoryManager& bag, const SO_Item& item);
// Returns the trader's price for a whole entry when all similar items are sold at once.
int bulkPrice(const InventoryManager& bag, const engine::Ref<SO_Item>& item);
