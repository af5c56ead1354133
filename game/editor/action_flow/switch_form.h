#pragma once

#include <string>
#include <vector>

#include "game/editor/action_flow/flow_panel.h"

struct InEditor_DynamicSwitchBranchCase;

// The form in which an author sets up a Switch: its variable, and its cases in the order in which
// they are tried. It holds nothing itself: every change is an edit of the flow, after which the
// rows are made anew.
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
  void follow();  // the flow has changed; without its Switch the form closes
  void close();

  // Variables that a Switch can ask for
  static Ids GetSwitchVariableIdsByScope(const Host& host, QD_VariableScopes scope);
  static Variable GetFlowSwitchVariableInfo(const Host& host, const QD_ActionNode& switchNode);
  static void TryInitializeEmptySwitchVariable(const Host& host, QD_ActionNode& switchNode);

 private:
  enum class Cases { Keep, Adapt };

  void renew();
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
  std::string switchId_;  // empty: the form is closed
  engine::RoutineHandle renewal_;
};
