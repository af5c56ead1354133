// QuarrydeepMap: from saved content to the scene.
#include "engine/core/unbuilt.h"
#include "game/maps/map_model.h"
#include "game/maps/object_id.h"

// Works out at which of a map's spawn positions a player may appear.
// CollectValidPlayerSpawnIndices goes through SpawnPosition in order, asks IsPlayerSpawnPoint
// about each index and then checks the place against the map's size. Both only read the map and
// accept a null one.
engine::Ref<engine::SceneObject> QuarrydeepMap::InstantiateObject(const DungObject&) {
  return UNBUILT();
}

void QuarrydeepMap::LoadObjects(bool) { UNBUILT(); }

void QuarrydeepMap::LoadCreatures(bool) { UNBUILT(); }

void QuarrydeepMap::ApplyCreatureGuaranteedLootSaveData(const engine::Ref<engine::SceneObject>&,
                                                        const DungMob&, bool) {
  UNBUILT();
}

void QuarrydeepMap::LoadPrefabs(bool) { UNBUILT(); }

void QuarrydeepMap::LoadSpawnPositions() { UNBUILT(); }

bool QuarrydeepMap::IsPlayerSpawnPoint(const QuarrydeepMap* map, int index) {
  if (!map || index < 0 || index >= std::ssize(map->SpawnPosition)) return false;
  // SpawnRandom may be shorter than SpawnPosition, and a point without a flag counts as a
  // player's: with three positions and the flags {true}, index 0 is refused while 1 and 2 pass.
  return index >= std::ssize(map->SpawnRandom) || !map->SpawnRandom[std::size_t(index)];
}

void QuarrydeepMap::CollectValidPlayerSpawnIndices(const QuarrydeepMap* map,
                                                   std::vector<int>& indices) {
  indices.clear();
  if (!map) return;
  const auto lies = [](float place, int size) { return place >= 0 && place <= float(size); };
  for (int i = 0; i < std::ssize(map->SpawnPosition); ++i) {
    const engine::Vec2 at = map->SpawnPosition[std::size_t(i)];
    // Until the map is initialised its size is not consulted, so player points pass wherever they
    // lie.
    if (IsPlayerSpawnPoint(map, i) &&
        (!map->isInitialized() || (lies(at.x, map->SizeX()) && lies(at.y, map->SizeY()))))
      indices.push_back(i);
  }
}

void QuarrydeepMap::ConnectionsData::LoadConnections() { UNBUILT(); }

engine::Ref<UniqueObjOnScene> QuarrydeepMap::ConnectionsData::GetObject(
    const std::vector<engine::Ref<UniqueObjOnScene>>&, const std::string&) {
  return UNBUILT();
}
