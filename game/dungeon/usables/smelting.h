#pragma once

#include "engine/core/unbuilt.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/items/forward.h"

// A furnace or a cauldron: makes one thing of others.
class UO_ItemSmelting : public IUO {
 public:
  bool ShouldHighlightItem(const engine::Ref<SO_Item>& /*item*/) const { return UNBUILT(); }
  void HandleInventorySelection(engine::Ref<Character> /*hero*/, int /*inventoryIndex*/,
                                int /*count*/) {
    UNBUILT();
  }
};
