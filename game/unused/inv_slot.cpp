/*
 * Shows an item's icon in the image of the slot's own object, or no picture without an item.
 */
#include "game/unused/inv_slot.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"

ASSET(ItemEquip, icon)
COMPONENT(InvSlot, icon, item, DisplaySlot)

void InvSlot::created() { icon = get<engine::Image>(); }

void InvSlot::DisplaySlot() { icon->picture = item ? item->icon : nullptr; }
