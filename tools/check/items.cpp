/*
 * Checks the names of items, which share a store with the game's own keys, and whether items can
 * be found at all. The keys are gathered into a set before main starts; checkItems then compares
 * each item with that set, with the names of places, with the items before it and with the loot of
 * monsters and containers. Traders are checked on their own, for wares that would earn the player
 * money.
 */
#include "items.h"

#include <map>
#include <set>
#include <string>

#include "engine/assets/resources.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/trader.h"
#include "game/items/drop.h"
#include "game/items/item.h"
#include "game/monsters/mob.h"

// Must be defined above the headers of keys: their constants insert into it while they are
// initialised, and within a source file that happens in the order of definition.
std::set<std::string> storedKeys;

// Turns a key into its own text and stores it. The constant serves only to run the insertion at
// start-up.
#define STORE_KEY(name) const bool name = storedKeys.insert(#name).second
#include "game/foundation/keys/bestiary.h"
#include "game/foundation/keys/buildings.h"
#include "game/foundation/keys/mine.h"
#include "game/foundation/keys/progress.h"
#include "game/foundation/keys/raid.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/keys/saves.h"
#include "game/foundation/keys/settings.h"

namespace {

// Returns an empty text if the name is fine. The exception for the crypt has to come before the
// comparison with the keys.
std::string problemWith(const std::string& name) {
  if (name.empty()) return "an item needs a name";
  if (name.find_first_of(" ()|:~*^") != name.npos) return "a name that texts would be cut at";
  if (name == "cryptEndless") return "";  // finding it opens the crypt with exactly this key
  if (storedKeys.contains(name) || engine::enumValue<Locations>(name))
    return "\"" + name + "\" is the key of something else";
  return "";
}

// Returns all items that a monster is rich enough to leave, or that a container holds.
std::set<engine::Ref<SO_Item>> allLoot() {
  std::set<engine::Ref<SO_Item>> loot;
  for (const auto& mob : engine::resources::all<Mob>()) {
    // Trash is left whatever it costs. Other items depend on the price: one of 100 needs a monster
    // with a mobPrice of at least 10.
    loot.insert(mob->dropTrash.begin(), mob->dropTrash.end());
    for (const auto& item : mob->dropItems)
      if (item && item->PriceNormal / 10 <= mob->mobPrice) loot.insert(item);
  }
  for (const auto& extra : engine::resources::all<AddParentLoot>())
    loot.insert(extra->items.begin(), extra->items.end());
  for (const auto& container : engine::resources::all<Container>())
    loot.insert(container->itemsList.begin(), container->itemsList.end());
  return loot;
}

// Unique items are bought in the fortress, and keys are placed with their doors.
bool isLoot(const SO_Item& item) { return !item.unique && item.itemClass != ItemsClasses::Key; }

// A trader sells items at twice their price, but buys passive ones at fifteen times theirs.
void checkWares(const UO_Shop& shop, const std::string& file) {
  for (const auto* wares : {&shop._itemsForTrade_all, &shop._itemsForTrade_all_Additional,
                            &shop._itemsForTrade_current})
    for (const auto& item : *wares)
      if (const auto usable = engine::as<SO_ItemUsable>(item); usable && usable->passive)
        engine::resources::report(
            {file, 1, "UO_Shop",
             "\"" + item->Name + "\" is passive: he pays more for it than he asks"});
}

}  // namespace

void checkItems() {
  for (const auto& model : engine::resources::all<engine::SceneObject>())
    for (const auto& shop :
         model->getAllInChildren<UO_Shop>(engine::SceneObject::Inactive::Include))
      checkWares(*shop, "content/" + engine::resources::pathOf(*model) + ".json");
  std::map<std::string, std::string> owners;
  const auto loot = allLoot();
  for (const auto& item : engine::resources::all<SO_Item>()) {
    std::string problem = problemWith(item->Name);
    // The first item with a name becomes its owner and is not reported for that; a later one is,
    // with the path of the first. An item gets one report at most, for the first problem found.
    const auto [owner, isNew] = owners.emplace(item->Name, item->path());
    if (problem.empty() && !isNew) problem = "\"" + owner->second + "\" has the same name";
    if (problem.empty() && isLoot(*item) && !loot.contains(item))
      problem = "no monster and no container leaves it";
    if (!problem.empty())
      engine::resources::report({"content/" + item->path() + ".json", 1, "Name", problem});
  }
}
