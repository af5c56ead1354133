#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/scenario/model/records.h"

// Edits the properties that an action changes in a creature. The preview shows the creature on the
// map that the action selects, or one spawned by another action.
struct QD_ScenarioEditCreaturePropertiesUtility {
  using Action = std::shared_ptr<QD_ActionData>;  // may be null
  using FindVariable =
      std::function<std::shared_ptr<QD_ScenarioVariable>(QD_VariableScopes, const std::string&)>;

  static bool CanOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& getVariableByScopeAndId);
  static bool TryOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& getVariableByScopeAndId,
                                      const std::function<void()>& onPropertiesChanged);
};

// The same for objects.
struct QD_ScenarioEditObjectPropertiesUtility {
  using Action = QD_ScenarioEditCreaturePropertiesUtility::Action;
  using FindVariable = QD_ScenarioEditCreaturePropertiesUtility::FindVariable;

  static bool CanOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& getVariableByScopeAndId);
  static bool TryOpenEditorProperties(const Action& action, const QD_ScenarioData* scenarioData,
                                      const FindVariable& getVariableByScopeAndId,
                                      const std::function<void()>& onPropertiesChanged);
};
