#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/ref.h"
#include "game/scenario/model/records.h"

// Actions that edit the properties of a creature: which one an action means, by which template it
// was made, and the preview that shows it. A variable is asked for by its scope and id.
struct QD_ScenarioEditCreaturePropertiesUtility {
  using Action = std::shared_ptr<QD_ActionData>;  // or none
  using Entry = std::shared_ptr<QD_SpawnCreatureEntryData>;
  using FindVariable =
      std::function<std::shared_ptr<QD_ScenarioVariable>(QD_VariableScopes, const std::string&)>;

  // Trimmed; empty: it is known in play alone.
  static std::string ResolveEditorMapCreatureId(const Action& action,
                                                const FindVariable& getVariableByScopeAndId);
  static bool CanOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& getVariableByScopeAndId);
  static bool TryResolvePreviewPrefabPath(const Action& action, const QD_ScenarioData* scenarioData,
                                          const FindVariable& getVariableByScopeAndId,
                                          std::string& prefabPath);
  static bool TryOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& getVariableByScopeAndId,
                                      const std::function<void()>& onPropertiesChanged);
  // The action then starts from what its creature is now.
  static bool TryCopyTargetIntoSnapshot(const Action& action, const QD_ScenarioData* scenarioData,
                                        const FindVariable& getVariableByScopeAndId);

  // The row of a spawn list that makes the creature.
  static bool TryFindSpawnEntryForAction(const Action& action, const QD_ScenarioData* scenarioData,
                                         const FindVariable& getVariableByScopeAndId, Entry& entry);
  static bool TryFindSpawnEntryByScenarioMapCreatureId(const QD_ScenarioData* scenarioData,
                                                       const std::string& id, Entry& entry);
  static bool TryFindSpawnEntryByVariableBinding(const QD_ScenarioData* scenarioData,
                                                 QD_VariableScopes scope,
                                                 const std::string& variableId, Entry& entry);
};

// The same for objects.
struct QD_ScenarioEditObjectPropertiesUtility {
  using Action = std::shared_ptr<QD_ActionData>;
  using Entry = std::shared_ptr<QD_SpawnObjectEntryData>;
  using FindVariable = QD_ScenarioEditCreaturePropertiesUtility::FindVariable;

  static std::string ResolveEditorObjectUniqueId(const Action& action,
                                                 const FindVariable& getVariableByScopeAndId);
  static bool CanOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& getVariableByScopeAndId);
  static bool TryResolvePreviewPrefabPath(const Action& action, const QD_ScenarioData* scenarioData,
                                          const FindVariable& getVariableByScopeAndId,
                                          std::string& prefabPath);
  static bool TryOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& getVariableByScopeAndId,
                                      const std::function<void()>& onPropertiesChanged);

  static bool TryFindSpawnEntryForAction(const Action& action, const QD_ScenarioData* scenarioData,
                                         const FindVariable& getVariableByScopeAndId, Entry& entry);
  static bool TryFindSpawnEntryByScenarioObjectId(const QD_ScenarioData* scenarioData,
                                                  const std::string& id, Entry& entry);
  static bool TryFindSpawnEntryByVariableBinding(const QD_ScenarioData* scenarioData,
                                                 QD_VariableScopes scope,
                                                 const std::string& variableId, Entry& entry);
};
