#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/foundation/constants.h"
#include "game/items/forward.h"

struct DungItem;

// Items that are only looked at.
struct ItemsMessagePopupItemBuilder {
  static engine::Ref<SO_Item> CreateDisplayItem(const DungItem& dungItem);  // none: it is unknown
  static std::vector<engine::Ref<engine::Picture>> GetEffectIcons(engine::Ref<SO_Item> item,
                                                                  int maxCount);

  // For developers: an item to show, as a drop would have it when that is wanted.
  static engine::Ref<SO_Item> PrepareDebugItem(engine::Ref<SO_Item> item, bool likeDrop);
  static void ApplyDropLikeRandomEquip(SO_ItemEquip& equip);
  static Qualities RollDebugEquipQuality();
};
