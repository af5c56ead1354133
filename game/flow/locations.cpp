#include "game/flow/world_map.h"

#include "engine/core/unbuilt.h"

std::vector<Locations> WorldManager::AllAvailableLocations() { return UNBUILT(); }

std::vector<std::string> WorldManager::AllAvailableBosses() { return UNBUILT(); }

Locations WorldManager::GetNextLocation() { return UNBUILT(); }

bool WorldManager::AllLocationsToSaveContains(const std::string& sceneID) { return UNBUILT(); }

std::string WorldManager::GetSceneID() { return UNBUILT(); }

bool WorldManager::ThisLocationCanBeSaved() { return UNBUILT(); }

Locations WorldManager::ConvertToLocation(c::MapTypes mapType) { return UNBUILT(); }

c::MapTypes WorldManager::ConvertFromLocation(Locations location) { return UNBUILT(); }
