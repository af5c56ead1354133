/*
 * Defines the members of ItemsDataBase and CustomSort with bodies that do nothing but call
 * UNBUILT. These are the same symbols as in items_data_base.cpp, so one program can link only one
 * of the two files.
 */
#include "game/items/items_data_base.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ItemsDataBase, usableItems, passiveItems, artifactItems, equipmentHead, equipmentBody,
          equipmentWeapon_WARRIOR, equipmentSecondWeapon_WARRIOR, equipmentWeapon_ARCHER,
          equipmentSecondWeapon_ARCHER, equipmentWeapon_WIZARD, equipmentSecondWeapon_WIZARD,
          equipmentWeapon_HUNTER, equipmentSecondWeapon_HUNTER, equipmentWeapon_BERSERKER,
          equipmentWeapon_NECROMANCER, equipmentSecondWeapon_NECROMANCER, defaultItems)

engine::Ref<ItemsDataBase> ItemsDataBase::Instance;

void ItemsDataBase::created() { UNBUILT(); }

std::vector<engine::Ref<SO_ItemWeapon>> ItemsDataBase::GetStoreWeaponsForClass(
    CharacterClasses characterClass) const {
  return UNBUILT();
}

void ItemsDataBase::SortByPrice() { UNBUILT(); }

void ItemsDataBase::CheckRecipes() const { UNBUILT(); }

void ItemsDataBase::CheckDuplicates(const std::vector<engine::Ref<SO_Item>>& items,
                                    const std::string& listName) {
  UNBUILT();
}

std::vector<engine::Ref<SO_Item>> SO_ItemExtensions::CustomSort(
    std::vector<engine::Ref<SO_Item>> list) {
  // The list is passed along here, while the other bodies call UNBUILT without arguments.
  return UNBUILT(list);
}
