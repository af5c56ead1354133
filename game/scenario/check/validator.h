#pragma once

#include <string>
#include <vector>

#include "game/scenario/model/queries.h"

// Finds what is wrong with the scenario of a map. Nothing that a map file says can stop it.
struct QD_ScenarioValidator {
  // An error keeps the scenario from being played. With a warning, a part of it does less than its
  // author means.
  struct ValidationIssue {
    bool isError = false;
    std::string message;
    // A warning: what a part of it needs was not chosen, is gone, or has another name now.
    bool isLost = false;

    bool isMarked() const { return isError || isLost; }  // in the editor
  };

  struct ValidationReport {
    // What is found later is left out, and counts as one error.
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

  // Also mends the scenario: leaves without an action receive one, and prices lose the rows that
  // mean nothing for this use. The map may be none.
  static ValidationReport Validate(QuarrydeepMap* map, QD_CustomMenuCostUse use);

  // An issue belongs to a trigger when its message begins with this label and then ":" or " |".
  static std::string BuildTriggerLabel(int triggerIndex, const QD_TriggerData* trigger);
};
