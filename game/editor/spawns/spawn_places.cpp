// InEditor_UI_ScenarioActionWindow: pool, position and direction of spawned things.
#include <cmath>

#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/queries.h"
#include "game/scenario/model/zone_variables.h"

using Editor = InEditor_UI_ScenarioActionWindow;
using Ids = Editor::Ids;
using Pools = QD_ScenarioCreatureSpawnPoolQueries;
using Rotations = QD_SpawnCreatureRotationModes;
using Sources = QD_CompareValueSources;
using Zones = QD_ScenarioCustomZoneVariableUtility;

static constexpr const char* noPools = "(no pools)";

// --- Pools ---

static const QD_ScenarioData& scenario() {
  static const QD_ScenarioData none;
  const auto editor = InEditor_Manager::Instance;
  return editor && editor->CurrentMap ? editor->CurrentMap->scenarioData : none;
}

static Ids poolIds(std::string_view current) {
  Ids ids = Pools::BuildSortedPoolIdList(scenario(), current);
  if (ids.empty()) ids.emplace_back(noPools);
  return ids;
}

std::string Editor::GetCreaturePoolIdFromPickerList(const Ids& poolIds, int index) {
  if (index < 0 || index >= int(poolIds.size())) return {};
  const std::string& id = poolIds[std::size_t(index)];
  return id == noPools ? "" : id;
}

void Editor::EnsureDefaultCreaturePoolIdAssigned() {
  if (engine::texts::isBlank(_data->spawnCreaturePoolId))
    _data->spawnCreaturePoolId = GetCreaturePoolIdFromPickerList(poolIds({}), 0);
}

void Editor::BuildSpawnCreaturePoolPickerRows() {
  if (choosesFirst_) EnsureDefaultCreaturePoolIdAssigned();
  const std::string current(engine::texts::trimmed(_data->spawnCreaturePoolId));
  Ids ids = poolIds(current);
  if (current.empty() && ids[0] != noPools) ids.insert(ids.begin(), "");
  const auto selected = std::ranges::find(ids, current);
  AddComboboxParamRow("Creature Pool:", InEditor_Choices::names(ids, noPools),
                      selected == ids.end() ? 0 : int(selected - ids.begin()),
                      [this, data = _data, ids](int index) {
                        if (index < 0 || index >= int(ids.size())) return;
                        data->spawnCreaturePoolId = GetCreaturePoolIdFromPickerList(ids, index);
                        refreshAndNotify();
                      });
  AddPreviewRow("Pool preview:", current.empty()
                                     ? "No pool selected. They are made in the properties of the "
                                       "map, under \"Editors\"."
                                     : Pools::BuildActionPoolPreviewSummary(scenario(), current));
}

// --- Zones ---

// The fields for a zone in which to spawn, or at which spawned creatures look.
struct Editor::ZoneTarget {
  Sources QD_ActionData::*source;
  std::string QD_ActionData::*zoneId;
  QD_VariableScopes QD_ActionData::*scope;
  std::string QD_ActionData::*variableId;
  std::string labelled;
};

const Editor::ZoneTarget& Editor::spawnZone() {
  static const ZoneTarget target{
      &QD_ActionData::spawnCustomZoneSource, &QD_ActionData::spawnCustomZoneId,
      &QD_ActionData::spawnCustomZoneVariableScope, &QD_ActionData::spawnCustomZoneVariableId, ""};
  return target;
}

const Editor::ZoneTarget& Editor::lookAtZone() {
  static const ZoneTarget target{&QD_ActionData::spawnRotationLookAtCustomZoneSource,
                                 &QD_ActionData::spawnRotationLookAtCustomZoneId,
                                 &QD_ActionData::spawnRotationLookAtCustomZoneVariableScope,
                                 &QD_ActionData::spawnRotationLookAtCustomZoneVariableId,
                                 "Look At "};
  return target;
}

Ids Editor::zoneVariables(QD_VariableScopes scope, const std::string& selected) const {
  return Zones::BuildCustomZoneVariableDropdownOptions(
      opener_.getVariablesByScope,
      [this](QD_VariableScopes at, const std::string& id) {
        return ResolveVariable(at, id).get();  // the map keeps it alive
      },
      scope, selected);
}

Ids Editor::GetCustomZoneVariableIdsByScope(QD_VariableScopes scope) const {
  return zoneVariables(scope, _data->spawnCustomZoneVariableId);
}
Ids Editor::GetRotationLookAtCustomZoneVariableIdsByScope(QD_VariableScopes scope) const {
  return zoneVariables(scope, _data->spawnRotationLookAtCustomZoneVariableId);
}

void Editor::syncZone(const ZoneTarget& target) {
  const auto repair = [](std::string& id, const Ids& offered) {
    if (id.empty() || !std::ranges::count(offered, id)) id = offered[0];
  };
  QD_ActionData& data = *_data;
  if (data.*target.source == Sources::Variable) {
    const Ids variables = zoneVariables(data.*target.scope, data.*target.variableId);
    if (variables[0] != Zones::NoCustomZoneVariablesLabel)
      repair(data.*target.variableId, variables);
  } else if (const Ids zones = GetSpawnZoneIds(); !zones.empty()) {
    repair(data.*target.zoneId, zones);
  }
}

void Editor::SyncSpawnCustomZoneTargetSelection() { syncZone(spawnZone()); }
void Editor::SyncSpawnRotationLookAtTargetSelection() { syncZone(lookAtZone()); }

void Editor::addZoneRows(const ZoneTarget& target, bool useCombobox) {
  const Data data = _data;
  const std::string& start = target.labelled;
  const Action sync = [this, &target] { syncZone(target); };
  addEnum(start + "Zone Source:", target.source, sync, "Constant/Variable");
  if ((*data).*target.source == Sources::Variable) {
    addEnum(start + "Zone Variable Scope:", target.scope, sync, "Global/Local");
    if (!useCombobox)
      return addText(start + "Zone Variable:", target.variableId, "custom_zone_var");
    Ids variables = zoneVariables((*data).*target.scope, (*data).*target.variableId);
    std::erase(variables, Zones::NoCustomZoneVariablesLabel);
    return addIds(start + "Zone Variable:", variables, target.variableId,
                  Zones::NoCustomZoneVariablesLabel);
  }
  if (useCombobox)
    return addIds(start + "Custom Zone ID:", GetSpawnZoneIds(), target.zoneId, Zones::noZonesLabel);
  addText(start + "Custom Zone ID:", target.zoneId, "zone_id");
}

void Editor::AppendSpawnCustomZoneTargetRows(bool useCombobox) {
  if (_data->spawnTarget == QD_SpawnCreatureTargetTypes::InCustomZone)
    addZoneRows(spawnZone(), useCombobox);
}

// --- Direction ---

void Editor::AppendSpawnRotationRows(bool useCombobox) {
  const Data data = _data;
  if (data->type != ActionTypes::SpawnCreature) return;
  addEnum("Spawn Rotation:", &QD_ActionData::spawnRotationMode, {},
          "Fixed/Random/ToMapCenter/ToOtherPoint");
  if (data->spawnRotationMode == Rotations::Fixed) {
    const float angle = data->spawnRotationFixedAngle;
    addNumber("Rotation Angle (°):", std::clamp(angle - std::floor(angle / 360) * 360, 0.f, 360.f),
              "0..360", [data](double typed) {
                return data->spawnRotationFixedAngle = float(std::clamp(typed, 0., 360.));
              });
  }
  if (data->spawnRotationMode != Rotations::ToOtherPoint) return;
  addEnum("Look At Target:", &QD_ActionData::spawnRotationLookAtTarget, {},
          "PlayerSpawnPoint/NearestPlayer/RandomPoint/InCustomZone");
  AppendSpawnRotationLookAtZoneRows(useCombobox);
}

void Editor::AppendSpawnRotationLookAtZoneRows(bool useCombobox) {
  if (_data->spawnRotationMode == Rotations::ToOtherPoint &&
      _data->spawnRotationLookAtTarget == QD_SpawnCreatureTargetTypes::InCustomZone)
    addZoneRows(lookAtZone(), useCombobox);
}
