#pragma once

#include <string>
#include <vector>

#include "game/scenario/model/records.h"

// The id of something spawned by a row of a spawn list can be stored in a variable, by which the
// scenario finds it later.
template <class Row>
struct QD_SpawnVariableBinding {
  using Entry = Row;
  using Variable = QD_List<QD_ScenarioVariable>::value_type;

  static bool HasVariableBinding(const Entry& entry);
  static const std::string& linkedId(const Entry& entry);
  static QD_VariableScopes linkedScope(const Entry& entry);
  static void ClearSpawnEntryVariableBinding(Entry& entry);
  static void CopySpawnIdentityFields(const Entry& source, Entry& target);
  // Returns the ids of the local variables of the trigger, or of the global variables.
  static std::vector<std::string> variableIds(const QD_ScenarioData* scenario,
                                              const QD_TriggerData* localTrigger,
                                              QD_VariableScopes scope);
  static Variable findVariable(const QD_ScenarioData* scenario, const QD_TriggerData* localTrigger,
                               QD_VariableScopes scope, const std::string& variableId);
  // Returns why the variable cannot contain the id, or an empty text if it can.
  static std::string mistakeOf(const Variable& variable);
  // If it fails, errorMessage says why.
  static bool TrySaveSpawnEntryToVariable(Entry& entry, QD_ScenarioData* scenario,
                                          QD_TriggerData* localTrigger, QD_VariableScopes scope,
                                          const std::string& variableId, bool createIfMissing,
                                          std::string& errorMessage);
};

struct QD_ScenarioCreatureVariableEditorUtility
    : QD_SpawnVariableBinding<QD_SpawnCreatureEntryData> {
  static constexpr auto GetCreatureVariableIds = variableIds;
  static constexpr auto FindCreatureVariable = findVariable;
};

struct QD_ScenarioObjectVariableEditorUtility : QD_SpawnVariableBinding<QD_SpawnObjectEntryData> {
  static constexpr auto GetObjectVariableIds = variableIds;
  static constexpr auto FindObjectVariable = findVariable;
};
