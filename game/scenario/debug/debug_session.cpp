/*
 * Keeps the trace within its limit and counts the recorded issues.
 */
#include "game/scenario/debug/debug_session.h"

#include <algorithm>

#include "engine/core/types/type.h"
#include "game/scenario/runtime/runtime.h"

using Session = QD_ScenarioDebugSession;

COMPONENT(QD_ScenarioDebugSession, _maxTraceLines)

void Session::destroyed() {
  if (_runtime) _runtime->SetDebugSinkIfCurrent(this);
}

void Session::Trace(const std::string& line) {
  if (line.empty()) return;
  // With a limit of 400, the 401st line pushes out the oldest. The loop also shortens the trace
  // after the limit was lowered.
  _traceLines.push_back(line);
  while (std::ssize(_traceLines) > std::max(16, _maxTraceLines)) _traceLines.pop_front();
}

int Session::ValidationErrorCount() const {
  return int(std::ranges::count_if(_validationIssues, &QD_ScenarioDebugValidationIssue::isError));
}

int Session::ValidationWarningCount() const {
  // Whatever is not an error counts as a warning.
  return int(_validationIssues.size()) - ValidationErrorCount();
}
