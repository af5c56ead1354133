#pragma once

#include <string>

#include "engine/assets/resources.h"
#include "game/items/item.h"

// The items that a map's author can choose from.
struct InEditor_EditorItemCatalog {
  // Also while no editor runs.
  static engine::Ref<SO_Item> TryGetItemByName(const std::string& itemName) {
    return engine::resources::find<SO_Item>(itemName);
  }
};
