#pragma once

#include "game/camp/preparation/items_shop_manager.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/prefs.h"
#include "game/items/equipment.h"
#include "game/items/items_data_base.h"

// Where each type of equipment is sold, and where the hero wears it.
namespace shelves {

using Shop = ItemsShopManager;
using DB = ItemsDataBase;
using Types = Shop::equipmentTypes;

template <class Kind>
struct Shelf {
  using List = std::vector<engine::Ref<Kind>>;
  List DB::*sold;
  List DB::*found;
  engine::Ref<Kind> Shop::*worn;
};

inline constexpr Shelf<SO_ItemHead> heads{&DB::equipmentHead, &DB::itemsHead, &Shop::Head};
inline constexpr Shelf<SO_ItemBody> bodies{&DB::equipmentBody, &DB::itemsBody, &Shop::Body};
inline constexpr Shelf<SO_ItemWeapon> weapons[] = {
    {&DB::equipmentWeapon_WARRIOR, &DB::itemsWeapon_WARRIOR, &Shop::Weapon_WARRIOR},
    {&DB::equipmentWeapon_ARCHER, &DB::itemsWeapon_ARCHER, &Shop::Weapon_ARCHER},
    {&DB::equipmentWeapon_WIZARD, &DB::itemsWeapon_WIZARD, &Shop::Weapon_WIZARD},
    {&DB::equipmentWeapon_HUNTER, &DB::itemsWeapon_HUNTER, &Shop::Weapon_HUNTER},
    {&DB::equipmentWeapon_BERSERKER, &DB::itemsWeapon_BERSERKER, &Shop::Weapon_BERSERKER},
    {&DB::equipmentWeapon_NECROMANCER, &DB::itemsWeapon_NECROMANCER, &Shop::Weapon_NECROMANCER}};
inline constexpr Shelf<SO_ItemShield> secondHands[] = {
    {&DB::equipmentSecondWeapon_WARRIOR, &DB::itemsSecondWeapon_WARRIOR,
     &Shop::SecondWeapon_WARRIOR},
    {&DB::equipmentSecondWeapon_ARCHER, &DB::itemsSecondWeapon_ARCHER, &Shop::SecondWeapon_ARCHER},
    {&DB::equipmentSecondWeapon_WIZARD, &DB::itemsSecondWeapon_WIZARD, &Shop::SecondWeapon_WIZARD},
    {&DB::equipmentSecondWeapon_HUNTER, &DB::itemsSecondWeapon_HUNTER, &Shop::SecondWeapon_HUNTER},
    {},  // berserkers only get a second weapon in runs
    {&DB::equipmentSecondWeapon_NECROMANCER, &DB::itemsSecondWeapon_NECROMANCER,
     &Shop::SecondWeapon_NECROMANCER}};

// Calls the function for the shelf of this type, if there is one.
template <class Do>
void visitShelf(Types type, int hero, Do toDo) {
  const auto own = std::size_t(hero);
  if (type == Types::Body) return toDo(bodies);
  if (type == Types::Weapon) return toDo(weapons[own]);
  if (type != Types::SecondWeapon) return toDo(heads);
  if (secondHands[own].sold) toDo(secondHands[own]);
}

template <class Do>
void visitAllShelves(Do toDo) {
  toDo(heads);
  toDo(bodies);
  for (const auto& shelf : weapons) toDo(shelf);
  for (const auto& shelf : secondHands)
    if (shelf.sold) toDo(shelf);
}

// --- What is stored of an item ---

inline constexpr int worn = 100;  // higher values include the number of runs left

inline int record(const SO_Item& item) { return FileBasedPrefs::GetInt(item.Name); }
inline void record(const SO_Item& item, int value) { FileBasedPrefs::SetInt(item.Name, value); }

inline int smithLevel() { return FileBasedPrefs::GetInt(keys::bld_blacksmith); }
// Returns the number of runs that a new item lasts.
inline int durability(const SO_ItemEquip& item) { return item.maxDurability + smithLevel() - 1; }

}  // namespace shelves
