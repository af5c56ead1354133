// InventoryManager: at a trader, a chest, the forge and the smelter.
#include "engine/core/unbuilt.h"
#include "game/ui/inventory/inventory_manager.h"

using Item = engine::Ref<SO_Item>;

Item InventoryManager::tradersItem(int index) const { return UNBUILT(); }

bool InventoryManager::smelterWants(const Item& item) const { return UNBUILT(); }

void InventoryManager::SellThis(int index, bool playSound) { UNBUILT(); }

void InventoryManager::Btn_ShowQuickSell(bool show) { UNBUILT(); }

void InventoryManager::drawSellButtons(const Item& item) { UNBUILT(); }

void InventoryManager::DrawBuyScreen(Item item) { UNBUILT(); }
