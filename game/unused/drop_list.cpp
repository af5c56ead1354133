/*
 * Sorts the three tables of a DropList in place, in ascending order. Each public method pairs one
 * table with one key function and leaves the work to sortBy, so the methods share no state beyond
 * the tables themselves.
 */
#include "game/unused/drop_list.h"

#include "engine/core/types/type.h"
#include "game/items/equipment.h"

RECORD(ItemChanceTrash, item, chance)
RECORD(ItemChanceArmor, item, chance)
RECORD(ItemChanceUsable, item, chance)
ASSET(DropList, trash, equipment, usables, SortTrashIndex, SortTrashName, SortTrashPrice,
      SortTrashChance, SortEqupIndex, SortEquipName, SortEquipPrice, SortEquipChance,
      SortUsableIndex, SortUsableName, SortUsablePrice, SortUsableChance)

namespace {

template <class Entry, class Key>
void sortBy(std::vector<Entry>& list, Key key) {
  // Stable, so entries with equal keys keep their earlier order and sorts can be chained: by name,
  // then by price, leaves items of one price sorted by name.
  std::stable_sort(list.begin(), list.end(),
                   [&](const Entry& a, const Entry& b) { return key(a) < key(b); });
}

// The keys for index, name and price read through item, so each entry needs one before such a
// sort; chanceOf does not.
int indexOf(const auto& entry) { return entry.item->sortIndex; }
std::string nameOf(const auto& entry) { return entry.item->name; }
int priceOf(const auto& entry) { return entry.item->PriceNormal; }
int chanceOf(const auto& entry) { return entry.chance; }

}  // namespace

// The entry type is spelled out because sortBy cannot deduce it from the name of a function
// template.
void DropList::SortTrashIndex() { sortBy(trash, indexOf<ItemChanceTrash>); }

void DropList::SortTrashName() { sortBy(trash, nameOf<ItemChanceTrash>); }

void DropList::SortTrashPrice() { sortBy(trash, priceOf<ItemChanceTrash>); }

void DropList::SortTrashChance() { sortBy(trash, chanceOf<ItemChanceTrash>); }

void DropList::SortEqupIndex() { sortBy(equipment, indexOf<ItemChanceArmor>); }

void DropList::SortEquipName() { sortBy(equipment, nameOf<ItemChanceArmor>); }

void DropList::SortEquipPrice() { sortBy(equipment, priceOf<ItemChanceArmor>); }

void DropList::SortEquipChance() { sortBy(equipment, chanceOf<ItemChanceArmor>); }

void DropList::SortUsableIndex() { sortBy(usables, indexOf<ItemChanceUsable>); }

void DropList::SortUsableName() { sortBy(usables, nameOf<ItemChanceUsable>); }

void DropList::SortUsablePrice() { sortBy(usables, priceOf<ItemChanceUsable>); }

void DropList::SortUsableChance() { sortBy(usables, chanceOf<ItemChanceUsable>); }
