#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"

void Character::LoadItems(bool onlyEmptySlots) { UNBUILT(); }

void Character::AddItem(engine::Ref<SO_Item> item, engine::Ref<engine::Sound> SFX_OnGet,
                        bool showPoput, bool wasCreatedInFortress) {
  UNBUILT();
}

void Character::AddRecipe(engine::Ref<SO_Item> item,
                          const std::vector<engine::Ref<engine::Sound>>& SFX_OnGet) {
  UNBUILT();
}

engine::Ref<SO_Item> Character::ItemCopy(engine::Ref<SO_Item> item) { return UNBUILT(item); }

bool Character::CheckUniqueItem(engine::Ref<SO_Item> item) const { return UNBUILT(true); }

bool Character::InventoryContainsItem(engine::Ref<SO_Item> item) const { return UNBUILT(); }

bool Character::HasItem(const std::string& keyID) const { return UNBUILT(); }

void Character::RemoveItem(engine::Ref<SO_Item> item, int count) { UNBUILT(); }

void Character::RemoveFromInventory(std::vector<engine::Ref<SO_Item>>& itemsList) { UNBUILT(); }

bool Character::RemoveFromEquip(engine::Ref<SO_Item> itemEquip, engine::Ref<SO_Item> itemTarget) {
  return UNBUILT();
}

void Character::UseItemCharacter(engine::Ref<SO_ItemUsable> item) { UNBUILT(); }

void Character::EquipCheckDefaults() { UNBUILT(); }
