#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/foundation/constants.h"
#include "game/items/forward.h"

struct DungItem;

// Creates items that are only shown, not owned.
struct ItemsMessagePopupItemBuilder {
  static engine::Ref<SO_Item> CreateDisplayItem(const DungItem& dungItem);  // empty: unknown item
  static std::vector<engine::Ref<engine::Picture>> GetEffectIcons(engine::Ref<SO_Item> item,
                                                                  int maxCount);

  // For developers: creates an item to show. With likeDrop, it is randomised like a real drop.
  static engine::Ref<SO_Item> PrepareDebugItem(engine::Ref<SO_Item> item, bool likeDrop);
  static void ApplyDropLikeRandomEquip(SO_ItemEquip& equip);
  static Qualities RollDebugEquipQuality();
};
