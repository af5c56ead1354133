#pragma once

#include <string>

#include "game/scenario/check/validator.h"

// Finds the errors of the validator that belong to a trigger or one of its conditions, including
// warnings about missing things. Triggers are also identified by their index in the scenario.
struct QD_ScenarioEditorValidationUi {
  using Report = QD_ScenarioValidator::ValidationReport;

  static std::string BuildTriggerLabel(int triggerIndex, const QD_TriggerData* trigger) {
    return QD_ScenarioValidator::BuildTriggerLabel(triggerIndex, trigger);
  }
  static bool IssueBelongsToTrigger(const std::string& message, const std::string& triggerPrefix);
  static int CountErrorsForTrigger(const Report& report, int triggerIndex,
                                   const QD_TriggerData* trigger);
  static bool HasValidationErrorForTrigger(const Report& report, int triggerIndex,
                                           const QD_TriggerData* trigger) {
    return CountErrorsForTrigger(report, triggerIndex, trigger) > 0;
  }
  static bool HasErrorForTriggerCondition(const Report& report, int triggerIndex,
                                          const QD_TriggerData* trigger, int conditionIndex);
  // Returns an empty text if there is none.
  static std::string GetFirstErrorForTrigger(const Report& report, int triggerIndex,
                                             const QD_TriggerData* trigger);
};
