/*
 * Keeps the items that are set in the scene in one list per kind and, for weapons, per hero class,
 * next to a matching set of lists for the copies that the shop fills in. Other code reaches both
 * through the static Instance. The methods work on the scene's lists and leave the copies alone.
 * The helpers in SO_ItemExtensions need no database and work on the list they are given.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"
#include "engine/core/random.h"
#include "game/foundation/forward.h"
#include "game/items/forward.h"

// All items that heroes can have from the start, or buy.
class ItemsDataBase : public engine::Component {
 public:
  // Set by created(), so code that runs before that must not use it.
  static engine::Ref<ItemsDataBase> Instance;

  // Set in the scene
  std::vector<engine::Ref<SO_ItemUsable>> usableItems;
  // CheckRecipes looks for duplicates here, but does not compare this list with the assets.
  std::vector<engine::Ref<SO_ItemUsable>> passiveItems;
  std::vector<engine::Ref<SO_ItemTrash>> artifactItems;
  std::vector<engine::Ref<SO_ItemHead>> equipmentHead;
  std::vector<engine::Ref<SO_ItemBody>> equipmentBody;
  std::vector<engine::Ref<SO_ItemWeapon>> equipmentWeapon_WARRIOR;
  std::vector<engine::Ref<SO_ItemShield>> equipmentSecondWeapon_WARRIOR;
  std::vector<engine::Ref<SO_ItemWeapon>> equipmentWeapon_ARCHER;
  std::vector<engine::Ref<SO_ItemShield>> equipmentSecondWeapon_ARCHER;
  std::vector<engine::Ref<SO_ItemWeapon>> equipmentWeapon_WIZARD;
  std::vector<engine::Ref<SO_ItemShield>> equipmentSecondWeapon_WIZARD;
  std::vector<engine::Ref<SO_ItemWeapon>> equipmentWeapon_HUNTER;
  std::vector<engine::Ref<SO_ItemShield>> equipmentSecondWeapon_HUNTER;
  // This class has no list for second weapons, here or among the copies, so code that handles the
  // classes in pairs needs a case for it.
  std::vector<engine::Ref<SO_ItemWeapon>> equipmentWeapon_BERSERKER;
  std::vector<engine::Ref<SO_ItemWeapon>> equipmentWeapon_NECROMANCER;
  std::vector<engine::Ref<SO_ItemShield>> equipmentSecondWeapon_NECROMANCER;

  // Copies, filled by the shop
  std::vector<engine::Ref<SO_Item>> items;
  std::vector<engine::Ref<SO_ItemHead>> itemsHead;
  std::vector<engine::Ref<SO_ItemBody>> itemsBody;
  std::vector<engine::Ref<SO_ItemWeapon>> itemsWeapon_WARRIOR;
  std::vector<engine::Ref<SO_ItemShield>> itemsSecondWeapon_WARRIOR;
  std::vector<engine::Ref<SO_ItemWeapon>> itemsWeapon_ARCHER;
  std::vector<engine::Ref<SO_ItemShield>> itemsSecondWeapon_ARCHER;
  std::vector<engine::Ref<SO_ItemWeapon>> itemsWeapon_WIZARD;
  std::vector<engine::Ref<SO_ItemShield>> itemsSecondWeapon_WIZARD;
  std::vector<engine::Ref<SO_ItemWeapon>> itemsWeapon_HUNTER;
  std::vector<engine::Ref<SO_ItemShield>> itemsSecondWeapon_HUNTER;
  std::vector<engine::Ref<SO_ItemWeapon>> itemsWeapon_BERSERKER;
  std::vector<engine::Ref<SO_ItemWeapon>> itemsWeapon_NECROMANCER;
  std::vector<engine::Ref<SO_ItemShield>> itemsSecondWeapon_NECROMANCER;

  // Holds base references, so kinds can be mixed, unlike in the typed lists above.
  std::vector<engine::Ref<SO_Item>> defaultItems;  // known from the start

  void created() override;
  // Returns a new vector: adding to it or sorting it does not change the database, though its
  // entries refer to the same items.
  std::vector<engine::Ref<SO_ItemWeapon>> GetStoreWeaponsForClass(
      CharacterClasses characterClass) const;

  // For developers
  void SortByPrice();
  void CheckRecipes() const;
  // Static, because it needs only the list it gets; the name is used just for the warning.
  static void CheckDuplicates(const std::vector<engine::Ref<SO_Item>>& items,
                              const std::string& listName);
};

struct SO_ItemExtensions {
  // Sorts by the names of the assets. Numbers in them are compared by value.
  static std::vector<engine::Ref<SO_Item>> CustomSort(std::vector<engine::Ref<SO_Item>> list);
  template <class T>
  static void Shuffle(std::vector<T>& list) {
    // Changes the caller's list in place, while CustomSort takes its list by value and returns the
    // sorted one.
    engine::shuffleRandom().shuffle(list);
  }
};
