#pragma once

#include "engine/core/unbuilt.h"
#include "game/editor/forms/form_window.h"

class InEditor_UI_ScenarioWindow;

// The variables of a map: those that all events share, or those of the selected event.
class InEditor_UI_ScenarioVariablesWindow : public InEditor_UI_DynamicEditorFormWindow {
 public:
  NESTED_ENUM(VariableScopes, Global = 0, LocalForSelectedEvent = 1)

  void ShowForScenario(const engine::Ref<InEditor_UI_ScenarioWindow>& host) { UNBUILT(); }
  // The host calls this from RefreshScenarioVariableDependentUi while the window is open.
  void RefreshBrowserUi() { UNBUILT(); }
  VariableScopes GetCurrentScope() const { return UNBUILT(); }
};
