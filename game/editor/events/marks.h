#pragma once

#include <string>

#include "game/scenario/check/validator.h"

// Which trigger, and which of its conditions, an error of the validator is about. Of warnings, only
// those of missing names leave a mark. A trigger is told by its place in the scenario's list, too.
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
  // Empty: it has none.
  static std::string GetFirstErrorForTrigger(const Report& report, int triggerIndex,
                                             const QD_TriggerData* trigger);
};
