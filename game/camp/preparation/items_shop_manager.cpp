#include "game/camp/preparation/items_shop_manager.h"

#include "engine/core/type.h"
#include "game/items/equipment.h"
#include "game/ui/companions/hiring_panel.h"
#include "game/ui/rows/item_preview_full.h"

COMPONENT(ItemsShopManager, QualitySlotBg, SlotBg_Empty, SlotBg_Arts, SlotBg_Consumables,
          SlotBg_Material, SlotBg_Passives, ui_overlayImage, HiringScreen, itemPreviewScreen,
          sfx_changeTabMain, sfx_changeTab)
