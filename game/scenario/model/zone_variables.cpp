/*
 * Finds the variables that hold a zone, prepares lists of zones for pickers, and works out which
 * zone an action means. The scenario is read through functions that the caller passes in, so
 * nothing is stored here. A zone comes either from a constant id or from a variable, and both the
 * resolving and the summaries follow the same source field. Lists for pickers are never empty: a
 * label takes the place of missing entries and must not be taken for an id.
 */
#include "game/scenario/model/zone_variables.h"

#include "engine/storage/trimmed.h"
#include "engine/ui/text/rich_text.h"
#include "game/foundation/lists.h"
#include "game/scenario/model/texts.h"

using Zones = QD_ScenarioCustomZoneVariableUtility;
using Ids = Zones::Ids;

namespace {

std::string zoneSummary(const char* label, QD_CompareValueSources source, const std::string& zoneId,
                        QD_VariableScopes scope, const std::string& variableId,
                        const QD_ScenarioLogicFormatContext* context) {
  // Any source other than Variable is shown as a constant.
  if (source != QD_CompareValueSources::Variable)
    return label + engine::coloured("yellow", zoneId.empty() ? "<empty>" : zoneId);
  // Only the context can tell whether the variable exists, so without one its scope and id stay
  // uncoloured.
  return label + (context ? context->FormatScopedVariable(scope, variableId)
                          : "[" + engine::enumName(scope) + "] " + variableId);
}

}  // namespace

bool Zones::IsCustomZoneVariable(const QD_ScenarioVariable* variable) {
  return variable && variable->valueType == QD_ScenarioVariable::ValueTypes::CustomZone;
}

Ids Zones::FilterCustomZoneVariableIds(const VariablesByScope& getVariablesByScope,
                                       const VariableByScopeAndId& getVariableByScopeAndId,
                                       QD_VariableScopes scope) {
  Ids zones;
  // The getter returns ids of all types, so each one is looked up again for its type. An id whose
  // variable is not found is dropped, as IsCustomZoneVariable accepts null.
  for (const std::string& id : getVariablesByScope(scope))
    if (!id.empty() && IsCustomZoneVariable(getVariableByScopeAndId(scope, id)))
      zones.push_back(id);
  return zones;
}

Ids Zones::BuildCustomZoneVariableDropdownOptions(
    const VariablesByScope& getVariablesByScope,
    const VariableByScopeAndId& getVariableByScopeAndId, QD_VariableScopes scope,
    const std::string& preserveSelectedId) {
  Ids ids = FilterCustomZoneVariableIds(getVariablesByScope, getVariableByScopeAndId, scope);
  // The selected id may belong to a variable that was deleted or has changed its type. It is put
  // first so that the picker can still show it: "old" with the ids a and b gives old, a, b. An id
  // already in the list is not added twice.
  if (!preserveSelectedId.empty() && !contains(ids, preserveSelectedId))
    ids.insert(ids.begin(), preserveSelectedId);
  return ids.empty() ? Ids{NoCustomZoneVariablesLabel} : ids;
}

Ids Zones::NormalizeSpawnZonePickerIds(const Ids& zoneIds) {
  Ids ids = zoneIds;
  // The label may come back in a list that was normalized before. It is removed together with the
  // empty ids, so it cannot end up beside real zones.
  std::erase_if(ids, [](const std::string& id) { return id.empty() || id == noZonesLabel; });
  return ids.empty() ? Ids{noZonesLabel} : ids;
}

bool Zones::HasRealSpawnZones(const Ids& zoneIds) {
  // The normalized list has at least one entry, so front() is valid even for an empty input. The
  // label is there only if no real id was left.
  return NormalizeSpawnZonePickerIds(zoneIds).front() != noZonesLabel;
}

std::string Zones::ResolveSpawnCustomZoneId(const QD_TriggerData* trigger,
                                            const QD_ActionData& action,
                                            const VariableValue& getVariableValue) {
  return ResolveCustomZoneId(trigger, action.spawnCustomZoneSource, action.spawnCustomZoneId,
                             action.spawnCustomZoneVariableScope, action.spawnCustomZoneVariableId,
                             getVariableValue);
}

std::string Zones::ResolveCustomZoneId(const QD_TriggerData* trigger,
                                       QD_CompareValueSources zoneSource,
                                       const std::string& constantZoneId,
                                       QD_VariableScopes zoneVariableScope,
                                       const std::string& zoneVariableId,
                                       const VariableValue& getVariableValue) {
  std::string id = constantZoneId;
  // With a variable as the source, the constant is ignored even if the variable is not chosen or
  // has no value. The result is then empty, which means no zone.
  if (zoneSource == QD_CompareValueSources::Variable)
    id = zoneVariableId.empty()
             ? ""
             : textOf(getVariableValue(trigger, zoneVariableScope, zoneVariableId));
  // Trimmed for both sources, so " z1 " finds the zone "z1", and an id made of spaces counts as
  // empty.
  return std::string(engine::texts::trimmed(id));
}

std::string Zones::FormatSpawnCustomZoneSummary(const QD_ActionData& action,
                                                const QD_ScenarioLogicFormatContext* context) {
  if (action.spawnTarget != QD_SpawnCreatureTargetTypes::InCustomZone) return {};
  // The label starts with a space because the result is meant to follow other text. If the action
  // has another target, the empty result leaves no gap.
  return zoneSummary(" zone=", action.spawnCustomZoneSource, action.spawnCustomZoneId,
                     action.spawnCustomZoneVariableScope, action.spawnCustomZoneVariableId,
                     context);
}

std::string Zones::FormatSpawnRotationLookAtZoneSummary(
    const QD_ActionData& action, const QD_ScenarioLogicFormatContext* context) {
  // The zone to look at has its own target and source fields, independent of the zone to spawn in,
  // so one summary can be empty while the other is not.
  if (action.spawnRotationLookAtTarget != QD_SpawnCreatureTargetTypes::InCustomZone) return {};
  return zoneSummary(" lookAtZone=", action.spawnRotationLookAtCustomZoneSource,
                     action.spawnRotationLookAtCustomZoneId,
                     action.spawnRotationLookAtCustomZoneVariableScope,
                     action.spawnRotationLookAtCustomZoneVariableId, context);
}
