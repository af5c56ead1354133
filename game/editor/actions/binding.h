#pragma once

#include <string>
#include <vector>

#include "game/scenario/model/records.h"

// What a row of a spawn list makes gets an id, and a variable can take that id: so the scenario
// finds it again. Answers of `TrySaveSpawnEntryToVariable` tell in errorMessage what was wrong.
struct QD_ScenarioCreatureVariableEditorUtility {
  using Entry = QD_SpawnCreatureEntryData;
  using Variable = QD_List<QD_ScenarioVariable>::value_type;

  static std::string EnsureSpawnMapCreatureId(Entry& entry);
  static bool HasVariableBinding(const Entry& entry);
  static void ClearSpawnEntryVariableBinding(Entry& entry) { entry.savedCreatureVariableId = ""; }
  static void CopySpawnIdentityFields(const Entry& source, Entry& target);
  // Those of the trigger, or of the whole scenario.
  static std::vector<std::string> GetCreatureVariableIds(const QD_ScenarioData* scenario,
                                                         const QD_TriggerData* localTrigger,
                                                         QD_VariableScopes scope);
  static Variable FindCreatureVariable(const QD_ScenarioData* scenario,
                                       const QD_TriggerData* localTrigger, QD_VariableScopes scope,
                                       const std::string& variableId);
  static bool TrySaveSpawnEntryToVariable(Entry& entry, QD_ScenarioData* scenario,
                                          QD_TriggerData* localTrigger, QD_VariableScopes scope,
                                          const std::string& variableId, bool createIfMissing,
                                          std::string& errorMessage);
};

// The same for objects.
struct QD_ScenarioObjectVariableEditorUtility {
  using Entry = QD_SpawnObjectEntryData;
  using Variable = QD_List<QD_ScenarioVariable>::value_type;

  static std::string EnsureSpawnObjectUniqueId(Entry& entry);
  static bool HasVariableBinding(const Entry& entry);
  static void ClearSpawnEntryVariableBinding(Entry& entry) { entry.savedObjectVariableId = ""; }
  static void CopySpawnIdentityFields(const Entry& source, Entry& target);
  static std::vector<std::string> GetObjectVariableIds(const QD_ScenarioData* scenario,
                                                       const QD_TriggerData* localTrigger,
                                                       QD_VariableScopes scope);
  static Variable FindObjectVariable(const QD_ScenarioData* scenario,
                                     const QD_TriggerData* localTrigger, QD_VariableScopes scope,
                                     const std::string& variableId);
  static bool TrySaveSpawnEntryToVariable(Entry& entry, QD_ScenarioData* scenario,
                                          QD_TriggerData* localTrigger, QD_VariableScopes scope,
                                          const std::string& variableId, bool createIfMissing,
                                          std::string& errorMessage);
};
