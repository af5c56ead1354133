#pragma once

#include <vector>

#include "engine/core/values.h"
#include "game/items/forward.h"

struct DungItem;

// Items that are only looked at.
struct ItemsMessagePopupItemBuilder {
  static engine::Ref<SO_Item> CreateDisplayItem(const DungItem& dungItem);  // none: it is unknown
  static std::vector<engine::Ref<engine::Picture>> GetEffectIcons(engine::Ref<SO_Item> item,
                                                                  int maxCount);
};
