#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/unbuilt.h"
#include "game/editor/forms/form_window.h"
#include "game/scenario/model/zone_variables.h"

// The window in which an author sets up one condition: of a trigger, of an If or a While loop, or
// of a menu's button. It writes into the condition at once; undoing is the opener's business.
class InEditor_UI_ScenarioConditionWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  using Condition = std::shared_ptr<QD_ConditionData>;
  using VariablesByScope = QD_ScenarioCustomZoneVariableUtility::VariablesByScope;
  using VariableByScopeAndId = QD_ScenarioCustomZoneVariableUtility::VariableByScopeAndId;

  // Any function may be none. onChanged is called after every change, onDelete once the author has
  // confirmed that the condition shall go. The preferred creature is the one that the trigger's
  // event provides.
  void ShowEditor(const Condition& data, const VariablesByScope& getVariablesByScope,
                  const VariableByScopeAndId& getVariableByScopeAndId, const Action& onChanged,
                  const Action& onDelete,
                  const std::function<std::string()>& getPreferredCreatureContextVariableId) {
    UNBUILT();
  }
  void Btn_TryDeleteCondition() { UNBUILT(); }
};
