#include "game/ui/inventory/inventory_manager.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(InventoryManager, selectedIndex, character, sell, onlyTrade, CurrentState,
          activeShopObject, activeItemSmeltingObject, inventorySlots, curUsableIndex, inited,
          autoUpdateStats, destroyAll, showInventoryDelay, _sortType, sortButtons, quickSellList,
          quickSellIndexes, quickSellCheckmarks, quickSell_GamepadSelect, slotIconColor_normal,
          slotIconColor_cantCraft, showDetails_bastard, showDetails_customSkill,
          showDetails_cantUseWeapons, showDetails_craftGems, showDetails_ingots,
          showDetails_artifacts, showDetails_equip, showDetails_OTHER, showDetails_gamepad, SFX,
          colorArtifacts, colorUsables, colorPassives, colorTreasures, QualitySlotBg, SlotBg_Empty,
          SlotBg_Arts, SlotBg_Consumables, SlotBg_Material, SlotBg_Passives, SlotBg_Treasures,
          InvOpenSound, InvCloseSound, EquipItemSound, UnequipItemSound, SelectItemSound, SellSound,
          ItemLockSound, ItemUnlockSound, CantDestroySound, OnSlotDown, OnEquipDown,
          OnSelectMoveVerticalBar, EquipThisItemButton)

InventoryManager::InventoryManager() = default;

InventoryManager::~InventoryManager() = default;

int InventoryManager::playerID() { return UNBUILT(); }

engine::Ref<SO_Item> InventoryManager::GetItem() { return UNBUILT(); }

int InventoryManager::GetCorrespondingEquipSlot(bool altSlot) { return UNBUILT(-1); }

bool InventoryManager::IsInventoryFull() { return UNBUILT(); }

void InventoryManager::Init() { UNBUILT(); }

void InventoryManager::SetCharacter(engine::Ref<Character> hero) { character = hero; }

void InventoryManager::ShowPlayerPreview(engine::Ref<Character> hero) { UNBUILT(); }

void InventoryManager::UpdateInventorySlots() { UNBUILT(); }

void InventoryManager::UpdateEquipedInteractable(bool defaultState) { UNBUILT(); }

void InventoryManager::DisplayInventory(const std::vector<engine::Ref<SO_Item>>& itemsList,
                                        engine::Ref<SO_Item> curItem) {
  UNBUILT();
}

void InventoryManager::UpdateStats() { UNBUILT(); }

void InventoryManager::InventoryNormalize() { UNBUILT(); }

void InventoryManager::UpdateAnimationState() { UNBUILT(); }

void InventoryManager::OnSlotDown(int index) { UNBUILT(); }

void InventoryManager::OnEquipDown(int slot) { UNBUILT(); }

void InventoryManager::OnSlotDown_RightClick(int index) { UNBUILT(); }

void InventoryManager::OnSlotDown_MiddleClick(int index) { UNBUILT(); }

void InventoryManager::OnSelectMoveVerticalBar(int row) { UNBUILT(); }

void InventoryManager::CreateChildImage(engine::Ref<engine::SceneObject> parent,
                                        engine::Ref<engine::Picture> icon, bool mainEquip,
                                        engine::Ref<SO_Item> targetItem, int quality,
                                        int customBorder) {
  UNBUILT();
}

void InventoryManager::UpdateSort() { UNBUILT(); }

void InventoryManager::DisplayItemDetails(engine::Ref<SO_Item> item, float damageModifier) {
  UNBUILT();
}

void InventoryManager::Drop(engine::Ref<SO_Item> item, float dropDistanceModifier) { UNBUILT(); }

float InventoryManager::GetLandfillBonus() { return UNBUILT(); }

void InventoryManager::Switch_ShowDetails_CantUseWeapons() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_Ingots() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_Bastard() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_CraftGems() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_Equip() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_OTHER() { UNBUILT(); }
void InventoryManager::Switch_ShowDetails_Artifacts() { UNBUILT(); }
