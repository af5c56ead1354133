#pragma once

#include <string>
#include <vector>

#include "game/scenario/model/queries.h"

// Finds mistakes in a map's scenario. It must cope with any content of a map file.
struct QD_ScenarioValidator {
  // With an error, the scenario cannot be played. With a warning, a part of it may not work.
  struct ValidationIssue {
    bool isError = false;
    std::string message;
    // A warning about something that was not chosen, no longer exists or was renamed.
    bool isLost = false;

    bool isMarked() const { return isError || isLost; }  // in the editor
  };

  struct ValidationReport {
    // Further issues are left out, and together count as one error.
    static constexpr std::size_t mostIssues = 10'000;

    std::vector<ValidationIssue> issues;  // in the order of the checks

    void AddError(std::string message) { add({true, std::move(message)}); }
    void AddWarning(std::string message) { add({false, std::move(message)}); }
    void addLost(std::string message) { add({false, std::move(message), true}); }
    bool isFull() const { return issues.size() > mostIssues; }
    bool HasErrors() const { return ErrorCount() > 0; }
    int ErrorCount() const;
    int WarningCount() const { return int(issues.size()) - ErrorCount(); }

   private:
    void add(ValidationIssue issue);
  };

  // Also repairs the scenario: leaves without an action get one, and price rows without a meaning
  // for this use are removed. `map` may be null.
  static ValidationReport Validate(QuarrydeepMap* map, QD_CustomMenuCostUse use);

  // An issue belongs to a trigger if its message starts with this label, followed by ":" or " |".
  static std::string BuildTriggerLabel(int triggerIndex, const QD_TriggerData* trigger);
};
