#include "game/editor/core/zone_ids.h"

#include "engine/scene/scene.h"
#include "game/foundation/lists.h"
#include "game/scenario/runtime/zone.h"

namespace {

constexpr const char* placeholder = "No zones";

}  // namespace

QD_MapEditorZoneIds::Ids QD_MapEditorZoneIds::CollectSpawnZoneIds() {
  Ids ids;
  for (const auto& zone : engine::findAll<QD_ScenarioZone>(engine::SceneObject::Inactive::Include))
    if (const std::string id = zone->GetZoneId(); !id.empty() && !contains(ids, id))
      ids.push_back(id);
  return ids.empty() ? Ids{placeholder} : ids;
}

bool QD_MapEditorZoneIds::HasRealZones(const Ids& zoneIds) {
  return !zoneIds.empty() && zoneIds != Ids{placeholder};
}

bool QD_MapEditorZoneIds::ContainsZoneId(const Ids& zoneIds, const std::string& zoneId) {
  return !zoneId.empty() && contains(zoneIds, zoneId);
}
