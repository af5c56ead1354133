#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/scenario/model/records.h"
#include "game/scenario/model/value.h"

class QD_ScenarioLogicFormatContext;

// Zones given directly or by a variable, and the editor's lists of them.
struct QD_ScenarioCustomZoneVariableUtility {
  using Ids = std::vector<std::string>;
  using VariablesByScope = std::function<Ids(QD_VariableScopes scope)>;
  // Returns null if there is no such variable.
  using VariableByScopeAndId =
      std::function<const QD_ScenarioVariable*(QD_VariableScopes scope, const std::string& id)>;
  using VariableValue = std::function<QD_ScenarioValue(
      const QD_TriggerData* trigger, QD_VariableScopes scope, const std::string& id)>;

  static constexpr const char* NoCustomZoneVariablesLabel = "No Custom Zone variables";
  static constexpr const char* noZonesLabel = "No zones";

  // Lists. Empty ones show their label.
  static bool IsCustomZoneVariable(const QD_ScenarioVariable* variable);
  static Ids FilterCustomZoneVariableIds(const VariablesByScope& getVariablesByScope,
                                         const VariableByScopeAndId& getVariableByScopeAndId,
                                         QD_VariableScopes scope);
  // Includes the selected id even if it no longer exists.
  static Ids BuildCustomZoneVariableDropdownOptions(
      const VariablesByScope& getVariablesByScope,
      const VariableByScopeAndId& getVariableByScopeAndId, QD_VariableScopes scope,
      const std::string& preserveSelectedId);
  static Ids NormalizeSpawnZonePickerIds(const Ids& zoneIds);
  static bool HasRealSpawnZones(const Ids& zoneIds);

  // For the game. The returned zone may not exist on the map.
  static std::string ResolveSpawnCustomZoneId(const QD_TriggerData* trigger,
                                              const QD_ActionData& action,
                                              const VariableValue& getVariableValue);
  static std::string ResolveCustomZoneId(const QD_TriggerData* trigger,
                                         QD_CompareValueSources zoneSource,
                                         const std::string& constantZoneId,
                                         QD_VariableScopes zoneVariableScope,
                                         const std::string& zoneVariableId,
                                         const VariableValue& getVariableValue);

  // Parts of an action's summary. Empty if the action has no zone.
  static std::string FormatSpawnCustomZoneSummary(const QD_ActionData& action,
                                                  const QD_ScenarioLogicFormatContext* context);
  static std::string FormatSpawnRotationLookAtZoneSummary(
      const QD_ActionData& action, const QD_ScenarioLogicFormatContext* context);
};
