#pragma once

#include <memory>
#include <string>

#include "engine/core/unbuilt.h"
#include "game/editor/forms/editor_window.h"

struct QD_TriggerData;
class InEditor_UI_ScenarioActionWindow;
class QuarrydeepMap;

// The window in which an author writes the scenario of his map.
class InEditor_UI_ScenarioWindow : public InEditor_UI_Window {
 public:
  engine::Ref<engine::Label> txt_status;
  engine::Ref<InEditor_UI_ScenarioActionWindow> window_actionEditor;

  static engine::Ref<InEditor_UI_ScenarioWindow> TryGetInstance();  // none, with a warning

  void Scenario_SetStatus(const std::string& text);
  std::shared_ptr<QD_TriggerData> GetTriggerForLocalVariableQueries() { return UNBUILT(); }
  void ShowScenario(const std::shared_ptr<QuarrydeepMap>& map);
  void RefreshScenarioVariableDependentUi() { UNBUILT(); }
};
