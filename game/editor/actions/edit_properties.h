#pragma once

#include <functional>
#include <memory>
#include <string>

#include "game/scenario/model/records.h"

// Actions that edit the properties of a creature. The preview shows the placed one that an action
// means, or what another action spawns. A variable is asked for by its scope and id.
struct QD_ScenarioEditCreaturePropertiesUtility {
  using Action = std::shared_ptr<QD_ActionData>;  // or none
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
