/*
 * Numbers the available places from 1 upwards, in the order that WorldManager lists them.
 */
#include "game/flow/tower_run.h"

#include "engine/core/unbuilt.h"
#include "game/flow/world_map.h"

std::map<int, Locations> TowerMapManagerUI::GetSortedLocations(bool temp) {
  std::map<int, Locations> all;
  for (Locations place : WorldManager::AllAvailableLocations()) all[int(all.size()) + 1] = place;
  return UNBUILT(all);
}

void TowerMapManagerUI::SelectLocationSize() { UNBUILT(); }
