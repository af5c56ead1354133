/*
 * Reads the WorldPlace table to list places, bosses and scene names, picks the next location for
 * the tower, and converts between map types and locations. The save check compares a scene's name
 * with two lists that are built on first use and then kept. GetNextLocation is the one function
 * here that changes stored values: it moves a counter through the queue, so calling it twice can
 * give two different places.
 */
#include "engine/core/random.h"
#include "engine/scene/scene.h"
#include "game/flow/places.h"
#include "game/flow/tower/tower_run.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/prefs.h"

std::vector<Locations> WorldManager::AllAvailableLocations() {
  std::vector<Locations> locations;
  for (const WorldPlace& place : WorldPlace::all()) locations.push_back(place.location);
  return locations;
}

std::vector<std::string> WorldManager::AllAvailableBosses() {
  std::vector<std::string> scenes;
  for (const WorldPlace& place : WorldPlace::all())
    if (place.boss) scenes.push_back(place.boss->scene());
  for (const char* arena : {"_miniBoss_JACK", "_miniBoss_JACK_Hunter", "_miniBoss_DARK_WIZ",
                            "_miniBoss_GIANT_SPIDER", "_miniBoss_BUTCHER"})
    scenes.push_back(arena);
  // The stored count decides here. Without it the default 0 applies and the arena is left out.
  if (FileBasedPrefs::GetInt("besty_count_sunMonkBoss", 0) > 0)
    scenes.push_back("_miniBoss_SUN_MONK");
  return scenes;
}

const std::vector<std::string>& WorldManager::AllDungeonLocations() {
  // Built by the first call and kept until the program ends, so the returned reference stays
  // valid, but later changes to the places would not show up in it.
  static const auto scenes = [] {
    std::vector<std::string> all{"floor_palace"};  // is not on the world map
    for (const WorldPlace& place : WorldPlace::all()) all.push_back(place.scene());
    return all;
  }();
  return scenes;
}

const std::vector<std::string>& WorldManager::AllStaticLocations() {
  static const std::vector<std::string> scenes{"_shop"};
  return scenes;
}

Locations WorldManager::GetNextLocation() {
  std::vector<Locations> queue;
  // Places with a position below 1 are not in the queue.
  for (const auto& [position, place] : TowerMapManagerUI::GetSortedLocations(false))
    if (position >= 1) queue.push_back(place);
  if (queue.empty()) return Locations::catacombs;
  // A random pick leaves the counter alone, so the fixed order later continues where it stopped.
  if (FileBasedPrefs::GetInt(keys::tower_randomQueue, 0) == 1 && queue.size() > 1)
    return engine::random().pick(queue);
  const int last = static_cast<int>(queue.size()) - 1;
  // The stored number may come from a longer queue. With 3 places and a stored 5, last is 2, so
  // the third place is returned and the counter goes back to 0.
  const int number = std::clamp(FileBasedPrefs::GetInt(keys::tower_queueNumber, 0), 0, last);
  FileBasedPrefs::SetInt(keys::tower_queueNumber, number == last ? 0 : number + 1);
  return queue[std::size_t(number)];
}

bool WorldManager::AllLocationsToSaveContains(const std::string& sceneID) {
  return std::ranges::count(AllDungeonLocations(), sceneID) ||
         std::ranges::count(AllStaticLocations(), sceneID);
}

std::string WorldManager::GetSceneID() { return engine::scenes::active()->name(); }

bool WorldManager::ThisLocationCanBeSaved() { return AllLocationsToSaveContains(GetSceneID()); }

Locations WorldManager::ConvertToLocation(c::MapTypes mapType) {
  if (mapType == c::MapTypes::OBSIDIAN_TOWER) return Locations::obsidianTower;
  for (const WorldPlace& place : WorldPlace::all()) {
    if (place.map == mapType) return place.location;
    // A boss hall gets the boss's own location, not that of its place. The way back through
    // ConvertFromLocation therefore doesn't lead to the same map.
    if (place.boss && place.boss->map == mapType) return place.boss->location;
  }
  return Locations::crypt;
}

// Only converts places with floors and the tower. All others, also boss halls, count as catacombs.
c::MapTypes WorldManager::ConvertFromLocation(Locations location) {
  if (location == Locations::obsidianTower) return c::MapTypes::OBSIDIAN_TOWER;
  const WorldPlace* place = WorldPlace::find(location);
  return place ? place->map : c::MapTypes::CATACOMBS;
}
