// InEditor_ActionFlowPanel: branches of a Switch, edited with the menus of their rows.
#include "game/editor/action_flow/flow_clipboard.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/action_flow/switch_form.h"
#include "game/editor/events/scenario_window.h"
#include "game/scenario/actions/flow_copy.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/switch_rules.h"

using Branches = InEditor_ScenarioFlowSwitchCaseClipboard;
using Check = QD_SwitchCaseFormValidation;
using Panel = InEditor_ActionFlowPanel;
using SwitchForm = InEditor_FlowSwitchForm;

namespace {

bool hasCase(const QD_ActionNode& node, int index) {
  return index >= 0 && index < int(node.switchCases.size()) && node.switchCases[std::size_t(index)];
}

std::string status(const std::string& done, bool valueWasCleared) {
  return done + (valueWasCleared ? ": значение сброшено в <empty> — несовместимо с типом" : "");
}

}  // namespace

void Panel::MutateFlowSwitchCase(const std::string& switchId, const SwitchMutator& mutator,
                                 const Status& successStatusMessage,
                                 const std::string& failureStatusMessage) {
  const auto change = [&](Nodes& roots) {
    const Node node = QD_ActionFlowQueries::FindFlowNodeById(roots, switchId);
    return node && node->kind == QD_ActionNodeKind::Switch && mutator(*node);
  };
  MutateActionFlowRoots(change, successStatusMessage, failureStatusMessage);
}

void Panel::DuplicateFlowSwitchCase(const std::string& switchId, int caseIndex) {
  bool wasCleared = false;
  const auto duplicate = [&](QD_ActionNode& node) {
    if (!hasCase(node, caseIndex)) return false;
    auto& cases = node.switchCases;
    const auto& original = cases[std::size_t(caseIndex)];
    const auto copy = QD_ActionFlowSerialization::CloneSwitchCaseBlock(original);
    if (!copy) return false;
    copy->matchConstant = Check::SuggestDuplicateMatchConstant(
        original->matchConstant, SwitchForm::GetFlowSwitchVariableInfo(window(), node).get(),
        cases);
    wasCleared = copy->matchConstant.empty() && !original->matchConstant.empty();
    cases.insert(cases.begin() + caseIndex + 1, copy);
    return true;
  };
  MutateFlowSwitchCase(
      switchId, duplicate, [&] { return status("Дублирование case Switch", wasCleared); },
      "Не удалось дублировать case — Switch не найден в дереве.");
}

void Panel::PasteFlowSwitchCaseAfterCaseSlot(const std::string& switchId, int afterCaseIndex) {
  if (Branches::IsDefaultBranchCopy())
    return window().SetStatus("Буфер содержит ветку default — вставьте через ПКМ по default.");
  bool wasCleared = false;
  const auto paste = [&](QD_ActionNode& node) {
    return hasCase(node, afterCaseIndex) && pasteCase(node, afterCaseIndex + 1, wasCleared);
  };
  MutateFlowSwitchCase(
      switchId, paste, [&] { return status("Вставка case Switch", wasCleared); },
      "Не удалось вставить case — Switch не найден в дереве.");
}

void Panel::PasteFlowSwitchBranchAfterDefaultSlot(const std::string& switchId) {
  const char* failure = "Не удалось вставить — Switch не найден в дереве.";
  bool wasCleared = false;
  if (!Branches::IsDefaultBranchCopy())
    return MutateFlowSwitchCase(
        switchId,
        [&](QD_ActionNode& node) {
          return pasteCase(node, int(node.switchCases.size()), wasCleared);
        },
        [&] { return status("Добавлен case в конец Switch", wasCleared); }, failure);
  const auto paste = [](QD_ActionNode& node) {
    const auto copies = Branches::PasteFreshDefaultChildren();
    if (copies)
      node.switchDefaultChildren.insert(node.switchDefaultChildren.end(), copies->begin(),
                                        copies->end());
    return bool(copies);
  };
  MutateFlowSwitchCase(
      switchId, paste, [] { return "Вставка в ветку default"; }, failure);
}

bool Panel::pasteCase(QD_ActionNode& node, int index, bool& wasCleared) const {
  const auto copy = Branches::PasteFreshCaseBlock();
  if (!copy) return false;
  copy->matchConstant = Check::SuggestPasteMatchConstant(
      copy->matchConstant, SwitchForm::GetFlowSwitchVariableInfo(window(), node).get(),
      node.switchCases, wasCleared);
  node.switchCases.insert(node.switchCases.begin() + index, copy);
  return true;
}

void Panel::RequestDeleteFlowSwitchCase(const std::string& switchId, int caseIndex,
                                        const std::string& successStatusMessage,
                                        const std::string& failureStatusMessage) {
  const Node node = findNode(switchId);
  if (!node || !hasCase(*node, caseIndex)) return;
  const auto remove = [=, this] {
    MutateFlowSwitchCase(
        switchId,
        [&](QD_ActionNode& found) {
          if (!hasCase(found, caseIndex)) return false;
          found.switchCases.erase(found.switchCases.begin() + caseIndex);
          return true;
        },
        [&] { return successStatusMessage; }, failureStatusMessage);
  };
  const std::size_t actions = node->switchCases[std::size_t(caseIndex)]->children.size();
  if (actions == 0) return remove();
  ask("Удалить ветку case " + std::to_string(caseIndex + 1) +
          "?\nВнутри будет удалено действий: " + std::to_string(actions) + ".",
      "Удалить",
      "Нужно окно подтверждения (confirmPopup) для удаления ветки case со вложенными действиями.",
      remove);
}

void Panel::RequestClearFlowSwitchDefaultBranch(const std::string& switchId) {
  const Node node = findNode(switchId);
  if (!node || node->switchDefaultChildren.empty()) return;
  const auto clear = [=, this] {
    MutateFlowSwitchCase(
        switchId,
        [](QD_ActionNode& found) {
          const bool hadActions = !found.switchDefaultChildren.empty();
          found.switchDefaultChildren.clear();
          return hadActions;
        },
        [] { return "Switch: очистить default"; },
        "Не удалось очистить default — Switch не найден в дереве.");
  };
  ask("Очистить ветку default?\nБудет удалено действий: " +
          std::to_string(node->switchDefaultChildren.size()) + ".",
      "Очистить", "Нужно окно подтверждения (confirmPopup) для очистки ветки default.", clear);
}
