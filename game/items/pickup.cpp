#include "game/items/drop.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ItemDrop_Trigger)

COMPONENT(ItemDrop_IfPlayerHavent)

void ItemDrop::OnPickupEnter(engine::Collider& other) { UNBUILT(); }

void ItemDrop::OnPickupExit(engine::Collider& other) { UNBUILT(); }

void ItemDrop::DisableMe(engine::Ref<Character> picker) { UNBUILT(); }

void ItemDrop::PrepareItemForPickup() { UNBUILT(); }

void ItemDrop::GetGoldEvent(int value) { UNBUILT(); }

void ItemDrop::GetGemEvent() { UNBUILT(); }

void ItemDrop::ShowPopup(const std::string& text, DropEffect kind) { UNBUILT(); }

void ItemDrop::GetRecipe(engine::Ref<SO_Item> item) { UNBUILT(); }

void ItemDrop::GetRecipe(const std::string& itemPath) { UNBUILT(); }

void ItemDrop::GetRecipeUsable(const std::string& itemName) { UNBUILT(); }

void ItemDrop::InventoryAddUsable(engine::Ref<Character> hero, bool& wasUsed, bool& success) {
  UNBUILT();
}

bool ItemDrop::CheckIfAutodestroy(engine::Ref<SO_Item> item, engine::Ref<Character> hero) {
  return UNBUILT();
}

void ItemDrop_Trigger::enabled() { UNBUILT(); }

void ItemDrop_Trigger::triggerEntered(engine::Collider& other) { UNBUILT(); }

void ItemDrop_Trigger::triggerLeft(engine::Collider& other) { UNBUILT(); }

void ItemDrop_IfPlayerHavent::enabled() { UNBUILT(); }
