#pragma once

#include <string>
#include <vector>

#include "game/editor/action_flow/flow_panel.h"

struct InEditor_DynamicSwitchBranchCase;

// The form for editing a Switch: its variable, and its cases in the order in which they are
// checked. It has no data of its own: each change is an edit of the flow, and then renews the rows.
class InEditor_FlowSwitchForm {
 public:
  using Form = InEditor_ActionFlowPanel::Form;
  using Host = InEditor_UI_ScenarioWindow;
  using Ids = std::vector<std::string>;
  using Node = std::shared_ptr<QD_ActionNode>;
  using Variable = std::shared_ptr<QD_ScenarioVariable>;

  InEditor_FlowSwitchForm(InEditor_ActionFlowPanel& panel, const Form& form)
      : panel_(panel), form_(form) {}

  const Form& form() const { return form_; }
  void open(const std::string& switchId);
  void followChange();  // after a change of the flow; closes the form if the Switch is gone
  void close();

  // Variables that can be used by a Switch
  static Ids GetSwitchVariableIdsByScope(const Host& host, QD_VariableScopes scope);
  static Variable GetFlowSwitchVariableInfo(const Host& host, const QD_ActionNode& switchNode);
  static void TryInitializeEmptySwitchVariable(const Host& host, QD_ActionNode& switchNode);

 private:
  enum class Cases { Keep, Adapt };

  void refresh();
  void RebuildFlowSwitchForm(const QD_ActionNode& node);
  void addVariableRows(const QD_ActionNode& node);
  void AppendFlowSwitchFormValidationHints(const QD_ActionNode& node, const Variable& variable);
  void addCaseRow(const QD_ActionNode& node, int index, const Variable& variable);
  void AppendFlowSwitchCaseLegacyLayout(const InEditor_DynamicSwitchBranchCase& branch);
  void AppendFlowSwitchCaseWarnings(const QD_ActionNode& node, int index, const Variable& variable);
  void addDefaultRow(const QD_ActionNode& node);
  void AppendFlowSwitchAddCaseBlock(const QD_ActionNode& node, const Variable& variable);

  void changeScope(QD_VariableScopes scope);
  void RequestFlowSwitchVariableChange(QD_VariableScopes newScope,
                                       const std::string& newVariableId);
  void ApplyFlowSwitchVariableChange(QD_VariableScopes newScope, const std::string& newVariableId,
                                     Cases cases);
  void TryCommitFlowSwitchCaseConstantChange(int index, const std::string& rawValue);
  void TryAddFlowSwitchCase(const std::string& rawValue);
  void TryQuickAddFlowSwitchIntCase();
  void SwapFlowSwitchCases(int indexA, int indexB);

  InEditor_ActionFlowPanel& panel_;
  const Form form_;
  std::string switchId_;  // empty if the form is closed
  engine::RoutineHandle renewal_;
};
