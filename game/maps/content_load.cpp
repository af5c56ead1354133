// QuarrydeepMap: from saved content to the scene.
#include "engine/core/unbuilt.h"
#include "game/maps/map_model.h"
#include "game/maps/object_id.h"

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

bool QuarrydeepMap::IsPlayerSpawnPoint(const QuarrydeepMap*, int) { return UNBUILT(); }

void QuarrydeepMap::CollectValidPlayerSpawnIndices(const QuarrydeepMap*, std::vector<int>&) {
  UNBUILT();
}

void QuarrydeepMap::ConnectionsData::LoadConnections() { UNBUILT(); }

engine::Ref<UniqueObjOnScene> QuarrydeepMap::ConnectionsData::GetObject(
    const std::vector<engine::Ref<UniqueObjOnScene>>&, const std::string&) {
  return UNBUILT();
}
