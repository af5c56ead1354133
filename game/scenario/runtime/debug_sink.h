/*
 * Defines the interface that takes trace lines, validation issues and the summary of the last
 * event from a scenario, and lets a reader fetch the issues and the summary again.
 */
#pragma once

#include <string>
#include <vector>

struct QD_ScenarioDebugValidationIssue {
  // An issue is a warning unless this is set.
  bool isError = false;
  std::string message;
};

// Receives information about a running scenario, for the map's author.
class IQD_ScenarioDebugSink {
 public:
  virtual ~IQD_ScenarioDebugSink() = default;
  virtual void Trace(const std::string& line) = 0;
  virtual void ClearTrace() = 0;
  virtual void SetValidationIssues(const std::vector<QD_ScenarioDebugValidationIssue>& issues) = 0;
  virtual void SetLastEmittedEventSummary(const std::string& summary) = 0;
  virtual const std::string& LastEmittedEventSummary() const = 0;
  virtual const std::vector<QD_ScenarioDebugValidationIssue>& ValidationIssues() const = 0;
  virtual int ValidationErrorCount() const = 0;
  virtual int ValidationWarningCount() const = 0;
};
