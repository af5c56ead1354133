#pragma once

#include <string>

#include "engine/core/component.h"

class QD_ScenarioRuntime;

// A thing whose destruction a scenario waits for.
class QD_ScenarioObjectiveObject : public engine::Component {
 public:
  std::string objectiveId = "main_objective";

  void destroyed() override;
  void SetRuntime(const engine::Ref<QD_ScenarioRuntime>& runtime) { _runtime = runtime; }

 private:
  engine::Ref<QD_ScenarioRuntime> _runtime;
};
