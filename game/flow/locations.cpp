#include "engine/core/random.h"
#include "engine/scene/scene.h"
#include "game/flow/tower/tower_run.h"
#include "game/flow/world_map.h"
#include "game/foundation/keys/tower.h"
#include "game/foundation/prefs.h"

std::vector<Locations> WorldManager::AllAvailableLocations() {
  return {Locations::catacombs, Locations::crypt, Locations::prison,  Locations::waterDung,
          Locations::tomb,      Locations::ruins, Locations::dirtDung};
}

std::vector<std::string> WorldManager::AllAvailableBosses() {
  std::vector<std::string> scenes{
      "floor_catacombsBoss",   "floor_prisonBoss",   "floor_waterDungBoss",    "_miniBoss_JACK",
      "_miniBoss_JACK_Hunter", "_miniBoss_DARK_WIZ", "_miniBoss_GIANT_SPIDER", "_miniBoss_BUTCHER"};
  if (FileBasedPrefs::GetInt("besty_count_sunMonkBoss", 0) > 0)
    scenes.push_back("_miniBoss_SUN_MONK");
  return scenes;
}

const std::vector<std::string>& WorldManager::AllDungeonLocations() {
  static const std::vector<std::string> scenes{
      "floor_catacombs", "floor_crypt", "floor_dirtDung", "floor_palace",
      "floor_prison",    "floor_ruins", "floor_tomb",     "floor_waterDung"};
  return scenes;
}

const std::vector<std::string>& WorldManager::AllStaticLocations() {
  static const std::vector<std::string> scenes{"_shop"};
  return scenes;
}

Locations WorldManager::GetNextLocation() {
  std::vector<Locations> queue;
  for (const auto& [position, place] : TowerMapManagerUI::GetSortedLocations(false))
    if (position >= 1) queue.push_back(place);
  if (queue.empty()) return Locations::catacombs;
  if (FileBasedPrefs::GetInt(keys::tower_randomQueue, 0) == 1 && queue.size() > 1)
    return engine::random().pick(queue);
  const int last = static_cast<int>(queue.size()) - 1;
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

namespace {

struct PlaceKind {
  c::MapTypes map;
  Locations place;
  bool back = true;  // the place leads to the map kind, too
};
constexpr PlaceKind kinds[] = {
    {c::MapTypes::CATACOMBS, Locations::catacombs},
    {c::MapTypes::PRISON, Locations::prison},
    {c::MapTypes::CRYPT, Locations::crypt},
    {c::MapTypes::TOMB, Locations::tomb},
    {c::MapTypes::WATERDUNG, Locations::waterDung},
    {c::MapTypes::RUINs, Locations::ruins},
    {c::MapTypes::DIRT_DUNG, Locations::dirtDung},
    {c::MapTypes::OBSIDIAN_TOWER, Locations::obsidianTower},
    {c::MapTypes::CATACOMBS_BOSS, Locations::catacombsBoss, false},
    {c::MapTypes::PRISON_BOSS, Locations::prisonBoss, false},
    {c::MapTypes::WATERDUNG_BOSS, Locations::waterDungBoss, false},
};

}  // namespace

Locations WorldManager::ConvertToLocation(c::MapTypes mapType) {
  for (const PlaceKind& kind : kinds)
    if (kind.map == mapType) return kind.place;
  return Locations::crypt;
}

c::MapTypes WorldManager::ConvertFromLocation(Locations location) {
  for (const PlaceKind& kind : kinds)
    if (kind.back && kind.place == location) return kind.map;
  return c::MapTypes::CATACOMBS;
}
