#pragma once

#include <memory>

#include "engine/core/unbuilt.h"
#include "game/editor/forms/editor_window.h"

struct QD_TriggerData;
class QuarrydeepMap;

// The window in which an author writes the scenario of his map.
class InEditor_UI_ScenarioWindow : public InEditor_UI_Window {
 public:
  static engine::Ref<InEditor_UI_ScenarioWindow> TryGetInstance() { return UNBUILT(); }

  std::shared_ptr<QD_TriggerData> GetTriggerForLocalVariableQueries() { return UNBUILT(); }
  void ShowScenario(const std::shared_ptr<QuarrydeepMap>& map) { UNBUILT(); }
  void RefreshScenarioVariableDependentUi() { UNBUILT(); }
};
