/*
 * Collects the ids of scenario zones and keeps references to them valid when a zone is renamed.
 * Ids come from two sources: the zones in the scene, and the places in the open map that mention a
 * zone. The second source is walked by ZoneUses, which hands each mention to a callback that
 * either rewrites it or just notes it.
 */
#include "game/editor/core/zone_ids.h"

#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/trimmed.h"
#include "game/editor/action_flow/scenario_commands.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/properties/map_window.h"
#include "game/foundation/lists.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/rename.h"
#include "game/scenario/runtime/zone.h"

namespace {

// Stands in for an empty list. HasRealZones recognises it by comparing the whole list, so both
// must use this constant.
constexpr const char* placeholder = "No zones";

}  // namespace

QD_MapEditorZoneIds::Ids QD_MapEditorZoneIds::CollectSpawnZoneIds() {
  Ids ids;
  // Keeps the order in which zones are found. Empty ids are skipped, and an id shared by several
  // zones is listed once.
  for (const auto& zone : engine::findAll<QD_ScenarioZone>())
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

// The zone must already carry its new id, since that is what gets written. Nothing happens if the
// id is unchanged, the zone is isolated or no map is open.
void QD_MapEditorZoneIds::follow(const QD_ScenarioZone& zone, const std::string& formerId) {
  const auto editor = InEditor_Manager::Instance;
  if (zone._zoneId == formerId || zone.object().isIsolated() || !editor || !editor->CurrentMap)
    return;
  const ZoneUses uses(*editor->CurrentMap, [&](std::string& id) {
    // Without the first check, a zone that had no id would claim every empty reference. Spaces
    // around a reference are ignored: " A " matches the former id "A" and is replaced as a whole.
    if (!formerId.empty() && engine::texts::trimmed(id) == formerId) id = zone._zoneId;
  });
  uses.visit(*editor->CurrentMap);
  // Events kept in the history are changed too, so that undoing a step does not bring back the old
  // id.
  ScenarioCommand::changeHistory("", [&](QD_TriggerData& event) { uses.visit(event); });
  if (const auto system = InEditor_System::Instance; system && system->_windowMapProperties)
    system->_windowMapProperties->followZone(formerId, zone._zoneId);
}

// Ids are trimmed before they are inserted, so "A" and "A " count as one. Returns an empty set
// without an open map.
std::set<std::string> QD_MapEditorZoneIds::named() {
  std::set<std::string> ids;
  const auto editor = InEditor_Manager::Instance;
  if (!editor || !editor->CurrentMap) return ids;
  QuarrydeepMap& map = *editor->CurrentMap;
  ZoneUses(map, [&](std::string& id) { ids.emplace(engine::texts::trimmed(id)); }).visit(map);
  return ids;
}
