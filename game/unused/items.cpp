/*
 * Shows item icons in slots, sorts the lists of a loot table and appends the effects of one item
 * to another. The twelve sort methods differ only in the list and the key that they pass to
 * `sortBy`. Copying tries one item class after another until both items fit.
 */
#include "game/unused/items.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "game/items/equipment.h"

ASSET(ItemEquip, icon)
COMPONENT(InvSlot, icon, item, DisplaySlot)

void InvSlot::created() { icon = get<engine::Image>(); }

void InvSlot::DisplaySlot() { icon->picture = item ? item->icon : nullptr; }

RECORD(ItemChanceTrash, item, chance)
RECORD(ItemChanceArmor, item, chance)
RECORD(ItemChanceUsable, item, chance)
ASSET(DropList, trash, equipment, usables, SortTrashIndex, SortTrashName, SortTrashPrice,
      SortTrashChance, SortEqupIndex, SortEquipName, SortEquipPrice, SortEquipChance,
      SortUsableIndex, SortUsableName, SortUsablePrice, SortUsableChance)

namespace {

// Sorts in ascending order and leaves entries with equal keys in their old order. Sorting by name
// and then by chance therefore keeps all entries of chance 5 sorted by name.
template <class Entry, class Key>
void sortBy(std::vector<Entry>& list, Key key) {
  std::stable_sort(list.begin(), list.end(),
                   [&](const Entry& a, const Entry& b) { return key(a) < key(b); });
}

// This key and those for name and price read through `item`, so the entries they compare must have
// one.
int indexOf(const auto& entry) { return entry.item->sortIndex; }
// Names compare by character codes, so "Zinc" comes before "axe".
std::string nameOf(const auto& entry) { return entry.item->name; }
int priceOf(const auto& entry) { return entry.item->PriceNormal; }
int chanceOf(const auto& entry) { return entry.chance; }

}  // namespace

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

// Returns false without a change unless both items are of class `Item`. `list` selects the member
// to extend, because the classes do not share one name for it.
template <class Item, class List>
bool appendEffects(const engine::Ref<SO_ItemEquip>& item, const engine::Ref<SO_ItemEquip>& other,
                   List Item::*list) {
  auto to = engine::as<Item>(item), from = engine::as<Item>(other);
  if (!to || !from) return false;
  // Inserting a vector's own range into itself is not allowed, as growing would invalidate the
  // iterators. With the copy, an item given twice simply doubles its effects.
  const List added = (*from).*list;  // a copy, in case both items are the same
  ((*to).*list).insert(((*to).*list).end(), added.begin(), added.end());
  return true;
}

void SO_ItemEquipExtensions::CopyEffects(engine::Ref<SO_ItemEquip> item,
                                         engine::Ref<SO_ItemEquip> effectsItem) {
  if (!item || engine::is<SO_ItemAmulet>(item)) return;
  // The chain stops at the first class that fits both items. A weapon and a shield fit none
  // together, so nothing is appended and the warning follows. Matching items with no effects still
  // count as appended.
  const bool appended = appendEffects(item, effectsItem, &SO_ItemWeapon::effects) ||
                        appendEffects(item, effectsItem, &SO_ItemBody::effects) ||
                        appendEffects(item, effectsItem, &SO_ItemShield::effects) ||
                        appendEffects(item, effectsItem, &SO_ItemHead::effects) ||
                        appendEffects(item, effectsItem, &SO_ItemRing::RingResultEffects);
  if (!appended)
    engine::log::warning("On 'Copy Effects': item and effectsItem type is not equals", item.get());
}
