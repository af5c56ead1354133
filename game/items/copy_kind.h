#pragma once

#include "game/items/item.h"

// For the `Copy` of each kind of item: copies what all items have in common, then calls `more`.
template <class Item, class More>
engine::Ref<Item> copyKind(const engine::Ref<Item>& item, engine::Ref<Item> itemOut, More more) {
  if (!item) return {};
  if (!itemOut) itemOut = engine::makeAsset<Item>();
  SO_Item::Copy(item, itemOut);
  more(*item, *itemOut);
  return itemOut;
}
