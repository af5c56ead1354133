// InventoryManager: the description of an item, and the notes that fold away.
#include "engine/core/unbuilt.h"
#include "engine/ui/label.h"
#include "game/items/item.h"
#include "game/ui/inventory/inventory_manager.h"

void InventoryManager::drawDescription(const engine::Ref<SO_Item>& item) {
  detailsDescription->text(item->GetDescription(false));
  drawNotes(item);
}

void InventoryManager::drawNotes(const engine::Ref<SO_Item>& item) { UNBUILT(); }

void InventoryManager::Switch_ShowDetails_CantUseWeapons() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_Ingots() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_Bastard() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_CraftGems() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_Equip() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_OTHER() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_Artifacts() { UNBUILT(); }
void InventoryManager::SwitchDescrMinimize() { UNBUILT(); }
