#include "game/flow/world_map.h"

#include "engine/core/unbuilt.h"
#include "engine/scene/scene.h"

std::vector<Locations> WorldManager::AllAvailableLocations() {
  return {Locations::catacombs, Locations::crypt, Locations::prison,  Locations::waterDung,
          Locations::tomb,      Locations::ruins, Locations::dirtDung};
}

std::vector<std::string> WorldManager::AllAvailableBosses() { return UNBUILT(); }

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

Locations WorldManager::GetNextLocation() { return UNBUILT(); }

bool WorldManager::AllLocationsToSaveContains(const std::string& sceneID) {
  return std::ranges::count(AllDungeonLocations(), sceneID) ||
         std::ranges::count(AllStaticLocations(), sceneID);
}

std::string WorldManager::GetSceneID() { return engine::scenes::active()->name(); }

bool WorldManager::ThisLocationCanBeSaved() { return AllLocationsToSaveContains(GetSceneID()); }

Locations WorldManager::ConvertToLocation(c::MapTypes mapType) { return UNBUILT(); }

c::MapTypes WorldManager::ConvertFromLocation(Locations location) { return UNBUILT(); }
