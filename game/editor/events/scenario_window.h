#pragma once

#include <memory>

#include "engine/core/component.h"
#include "engine/core/unbuilt.h"

struct QD_TriggerData;

// The window in which an author writes the scenario of his map.
class InEditor_UI_ScenarioWindow : public engine::Component {
 public:
  static engine::Ref<InEditor_UI_ScenarioWindow> TryGetInstance() { return UNBUILT(); }

  std::shared_ptr<QD_TriggerData> GetTriggerForLocalVariableQueries() { return UNBUILT(); }
  void RefreshScenarioVariableDependentUi() { UNBUILT(); }
};
