/*
 * Stores the trace, the validation issues and a summary of the last event. They are written
 * through the sink interface and read by the console. The getters return references to the stored
 * data, so later writes show through them.
 */
#pragma once

#include <deque>

#include "engine/core/component.h"
#include "game/scenario/runtime/debug_sink.h"

class QD_ScenarioRuntime;

// Records what a scenario does, for the console.
class QD_ScenarioDebugSession : public engine::Component, public IQD_ScenarioDebugSink {
 public:
  using Issues = std::vector<QD_ScenarioDebugValidationIssue>;

  int _maxTraceLines = 400;  // at least 16

  void destroyed() override;

  // The runtime is only used in destroyed, which passes this session to it.
  void BindRuntime(const engine::Ref<QD_ScenarioRuntime>& runtime) { _runtime = runtime; }
  const std::deque<std::string>& TraceLines() const { return _traceLines; }

  void Trace(const std::string& line) override;
  // The issues and the last event stay.
  void ClearTrace() override { _traceLines.clear(); }
  // Replaces the earlier issues, so both counts refer to the latest list.
  void SetValidationIssues(const Issues& issues) override { _validationIssues = issues; }
  void SetLastEmittedEventSummary(const std::string& summary) override {
    _lastEmittedEventSummary = summary;
  }
  const std::string& LastEmittedEventSummary() const override { return _lastEmittedEventSummary; }
  const Issues& ValidationIssues() const override { return _validationIssues; }
  int ValidationErrorCount() const override;
  int ValidationWarningCount() const override;

 private:
  std::deque<std::string> _traceLines;  // oldest first
  Issues _validationIssues;
  std::string _lastEmittedEventSummary;
  engine::Ref<QD_ScenarioRuntime> _runtime;
};
