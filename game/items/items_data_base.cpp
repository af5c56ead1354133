/*
 * Sorts the lists of items for sale, finds the weapons that a hero class can buy, and reports
 * mismatches between the lists and the item assets. Sorting and the search for duplicates go from
 * list to list through forEachList; the recipe check goes the other way, from the assets of a type
 * to the list that should hold them. The checks only log warnings, while SortByPrice reorders the
 * lists in place.
 */
#include "game/items/items_data_base.h"

#include <set>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "game/items/equipment.h"

COMPONENT(ItemsDataBase, usableItems, passiveItems, artifactItems, equipmentHead, equipmentBody,
          equipmentWeapon_WARRIOR, equipmentSecondWeapon_WARRIOR, equipmentWeapon_ARCHER,
          equipmentSecondWeapon_ARCHER, equipmentWeapon_WIZARD, equipmentSecondWeapon_WIZARD,
          equipmentWeapon_HUNTER, equipmentSecondWeapon_HUNTER, equipmentWeapon_BERSERKER,
          equipmentWeapon_NECROMANCER, equipmentSecondWeapon_NECROMANCER, defaultItems)

engine::Ref<ItemsDataBase> ItemsDataBase::Instance;

namespace {

// Calls `toDo` with each list and the name that it has in reports.
template <class Base, class Do>
void forEachList(Base& db, Do toDo) {
  toDo(db.equipmentBody, "ARMOR");
  toDo(db.equipmentHead, "HELMET");
  toDo(db.artifactItems, "ARTIFACT");
  toDo(db.usableItems, "USABLE");
  toDo(db.passiveItems, "PASSIVE");
  toDo(db.equipmentWeapon_WARRIOR, "WEAPON WARRIOR");
  toDo(db.equipmentWeapon_ARCHER, "WEAPON ARCHER");
  toDo(db.equipmentWeapon_WIZARD, "WEAPON WIZARD");
  toDo(db.equipmentWeapon_HUNTER, "WEAPON HUNTER");
  toDo(db.equipmentWeapon_BERSERKER, "WEAPON BERSERKER");
  toDo(db.equipmentWeapon_NECROMANCER, "WEAPON NECROMANCER");
  toDo(db.equipmentSecondWeapon_WARRIOR, "SECOND WEAPON WARRIOR");
  toDo(db.equipmentSecondWeapon_ARCHER, "SECOND WEAPON ARCHER");
  toDo(db.equipmentSecondWeapon_WIZARD, "SECOND WEAPON WIZARD");
  toDo(db.equipmentSecondWeapon_HUNTER, "SECOND WEAPON HUNTER");
  toDo(db.equipmentSecondWeapon_NECROMANCER, "SECOND WEAPON NECROMANCER");
}

// Warns if an item can be a recipe but is not sold, or the other way round.
template <class Item>
void checkSold(const engine::Ref<Item>& item, const std::vector<engine::Ref<Item>>& sold,
               const std::string& kind) {
  const bool isSold = std::find(sold.begin(), sold.end(), item) != sold.end();
  // The two flags should agree: an item that can be a recipe is sold, and one that cannot is not.
  // Items kept out of the table are not reported.
  if (!item->drawInTable || isSold == item->CanBeRecipe) return;
  // The flags differ here, so isSold alone tells which case it is: sold without being a recipe, or
  // a recipe that is not sold.
  engine::log::warning(
      isSold ? "<color=yellow>" + kind + " CANT BE FOUND!</color> --[ " + item->Name +
                   " ]-- cant has recipe!"
             : kind + " not available in Store! --[ " + item->Name + " ]-- not included!",
      item.get());
}

template <class Item>
void checkAllSold(const std::vector<engine::Ref<Item>>& sold, const std::string& kind) {
  for (const auto& item : engine::resources::all<Item>()) checkSold(item, sold, kind);
}

// Makes the numbers in names sort by value: pads all parts to the same width, digits on the left.
std::u32string sortingKey(const std::string& name, std::size_t width) {
  const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
  std::u32string key;
  // Each round takes one run of digits or of other characters. The first character always matches
  // its own kind, so `to` moves on and the loop ends.
  for (std::size_t from = 0, to; from < name.size(); from = to) {
    const bool digits = isDigit(name[from]);
    for (to = from; to < name.size() && isDigit(name[to]) == digits;) ++to;
    // The filler goes before the run. With width 3, the 9 of "a9" becomes two spaces and 9, and
    // the 10 of "a10" one space and 10; a space sorts before "1", so a9 comes first. The width
    // must be at least the length of the longest run, or the unsigned subtraction wraps round.
    key.append(width - (to - from), digits ? U' ' : U'\uFFFF');
    // The cast keeps bytes above 127 from turning negative where char is signed, which would make
    // them huge as char32_t and sort them after the filler.
    for (std::size_t i = from; i < to; ++i) key.push_back(static_cast<unsigned char>(name[i]));
  }
  return key;
}

}  // namespace

void ItemsDataBase::created() { Instance = this; }

std::vector<engine::Ref<SO_ItemWeapon>> ItemsDataBase::GetStoreWeaponsForClass(
    CharacterClasses characterClass) const {
  switch (characterClass) {
    case CharacterClasses::WARRIOR:
      return equipmentWeapon_WARRIOR;
    case CharacterClasses::ARCHER:
      return equipmentWeapon_ARCHER;
    case CharacterClasses::WIZARD:
      return equipmentWeapon_WIZARD;
    case CharacterClasses::HUNTER:
      return equipmentWeapon_HUNTER;
    case CharacterClasses::BERSERKER:
      return equipmentWeapon_BERSERKER;
    case CharacterClasses::NECROM:
      return equipmentWeapon_NECROMANCER;
  }
  // A value outside the cases gives an empty list instead of an error.
  return {};
}

void ItemsDataBase::SortByPrice() {
  forEachList(*this, [](auto& list, const char*) {
    // Empty entries count as price 0, and items of equal price keep their order. The key is
    // PriceNormal, not priceCalculated.
    std::ranges::stable_sort(list, {},
                             [](const auto& item) { return item ? item->PriceNormal : 0; });
  });
}

void ItemsDataBase::CheckDuplicates(const std::vector<engine::Ref<SO_Item>>& items,
                                    const std::string& listName) {
  // The first sighting is silent and each further one warns, so an item listed three times gives
  // two warnings.
  std::set<engine::Ref<SO_Item>> seen;
  for (const auto& item : items)
    if (item && !seen.insert(item).second)
      engine::log::warning("<color=red>> DUPLICATE in [" + listName + "]!</color> --[ " +
                               item->Name + " ]-- appears more than once!",
                           item.get());
}

void ItemsDataBase::CheckRecipes() const {
  forEachList(*this, [](const auto& list, const char* name) {
    // The typed list is converted to a temporary list of base references. Each list is checked
    // alone, so an item that is in two different lists is not reported.
    CheckDuplicates({list.begin(), list.end()}, name);
  });
  checkAllSold(equipmentBody, "> ARMOR");
  checkAllSold(equipmentHead, "> HELMET");
  checkAllSold(artifactItems, "> ARTIFACT");
  // Passive and unique items are left out, since they are not expected in usableItems.
  for (const auto& item : engine::resources::all<SO_ItemUsable>())
    if (!item->passive && !item->unique) checkSold(item, usableItems, "> USABLE");
  // Weapons are compared only with the list of their own class; those with a class number outside
  // 0 to 5 are skipped.
  for (const auto& item : engine::resources::all<SO_ItemWeapon>())
    if (int(item->characterClass) >= 0 && int(item->characterClass) <= 5)
      checkSold(item, GetStoreWeaponsForClass(item->characterClass),
                "> WEAPON [" + engine::enumName(item->characterClass) + "]");
}

std::vector<engine::Ref<SO_Item>> SO_ItemExtensions::CustomSort(
    std::vector<engine::Ref<SO_Item>> list) {
  // No run can be longer than the whole name, so the longest name is wide enough for sortingKey.
  std::size_t width = 0;
  for (const auto& item : list) width = std::max(width, item->name.size());
  std::stable_sort(list.begin(), list.end(), [&](const auto& a, const auto& b) {
    // This reads `name`, the name of the asset, and not `Name`, the key in saves. Entries must not
    // be empty. Both keys are built anew for each comparison, which costs time on long lists.
    return sortingKey(a->name, width) < sortingKey(b->name, width);
  });
  return list;
}
