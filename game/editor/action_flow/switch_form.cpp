#include "game/editor/action_flow/switch_form.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/forms/in_use.h"
#include "game/editor/rows/param_row.h"
#include "game/foundation/lists.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/switch_rules.h"

using Box = InEditor_DynamicFormInfoBoxType;
using Check = QD_SwitchCaseFormValidation;
using Ids = InEditor_FlowSwitchForm::Ids;
using Rows = QD_ActionFlowTreeUi;
using SwitchForm = InEditor_FlowSwitchForm;
using Types = QD_ScenarioVariable::ValueTypes;
using Variable = SwitchForm::Variable;

namespace {

const Ids scopes = {"Global", "Local"};

std::string typeName(const Variable& variable) {
  return variable ? engine::enumName(variable->valueType) : "—";
}

Check::ValidationResult validated(const std::string& raw, const Variable& variable,
                                  Check::For purpose) {
  return variable ? Check::Validate(raw, variable->valueType, purpose)
                  : Check::ValidateFreeText(raw);
}

std::string GetFlowSwitchCaseValuePlaceholder(const Variable& variable) {
  if (!variable) return "например 0, 1.5, имя";
  if (variable->valueType == Types::Int) return "например 0, -3";
  return variable->valueType == Types::String ? "точное значение строки" : "значение case";
}

}  // namespace

// --- Variables ---

Variable SwitchForm::GetFlowSwitchVariableInfo(const Host& host, const QD_ActionNode& switchNode) {
  return host.GetVariableByScopeAndId(switchNode.switchVariableScope, switchNode.switchVariableId);
}

Ids SwitchForm::GetSwitchVariableIdsByScope(const Host& host, QD_VariableScopes scope) {
  Ids ids = host.GetVariableIdsByScope(scope);
  std::erase_if(ids, [&](const std::string& id) {
    const Variable variable = host.GetVariableByScopeAndId(scope, id);
    return !variable || !Check::IsSupportedSwitchVariableType(variable->valueType);
  });
  return ids;
}

void SwitchForm::TryInitializeEmptySwitchVariable(const Host& host, QD_ActionNode& switchNode) {
  const Ids ids = GetSwitchVariableIdsByScope(host, switchNode.switchVariableScope);
  if (switchNode.switchVariableId.empty() && !ids.empty())
    switchNode.switchVariableId = ids.front();
}

// --- Form ---

void SwitchForm::open(const std::string& switchId) {
  switchId_ = switchId;
  refresh();
}

void SwitchForm::close() {
  switchId_.clear();
  form_->object().setActive(false);
}

// Waits while the author uses the form: the click that ends typing must still reach its button.
void SwitchForm::followChange() {
  form_->stop(renewal_);
  if (!isInUse(form_->object())) return refresh();
  renewal_ = form_->start(onceUnused(&form_->object(), [this] { refresh(); }));
}

void SwitchForm::refresh() {
  const Node node = panel_.findNode(switchId_);
  if (!node || node->kind != QD_ActionNodeKind::Switch) return close();
  RebuildFlowSwitchForm(*node);
  if (!form_->object().isActiveInHierarchy()) form_->Show("Switch — переменная и ветки");
}

void SwitchForm::RebuildFlowSwitchForm(const QD_ActionNode& node) {
  form_->SuppressFormCallbacks(true);
  form_->ClearDynamicRows();
  form_->SuppressFormCallbacks(false);
  const Variable variable = GetFlowSwitchVariableInfo(panel_.window(), node);
  addVariableRows(node);
  form_->AddDynamicPreviewRow("Тип переменной (подсказка)", typeName(variable));
  AppendFlowSwitchFormValidationHints(node, variable);
  form_->AddDynamicSeparatorRow();
  form_->AddDynamicSectionHeaderRow("Ветки case");
  for (int i = 0; i < int(node.switchCases.size()); ++i)
    if (node.switchCases[std::size_t(i)]) addCaseRow(node, i, variable);
  addDefaultRow(node);
  AppendFlowSwitchAddCaseBlock(node, variable);
}

void SwitchForm::addVariableRows(const QD_ActionNode& node) {
  const auto& host = panel_.window();
  const auto scope = node.switchVariableScope;
  form_->AddDynamicComboboxRow("Область переменной", scopes, int(scope),
                               [this](int index) { changeScope(QD_VariableScopes(index)); });
  Ids ids = GetSwitchVariableIdsByScope(host, scope);
  if (ids.empty()) {
    form_->AddDynamicInfoBoxRow(
        "(нет переменных Int/String для Switch — создайте переменную или используйте If для "
        "условий)");
    return;
  }
  const std::string& id = node.switchVariableId;
  const bool isOffered = contains(ids, id);
  if (!isOffered && !id.empty()) {
    const Variable variable = GetFlowSwitchVariableInfo(host, node);
    form_->AddDynamicPreviewRow("Текущая переменная",
                                id + " (" + (variable ? typeName(variable) : "не найдена") + ")");
  }
  if (!isOffered) ids.insert(ids.begin(), id);  // always show the variable that the Switch uses
  form_->AddDynamicComboboxRow("Переменная для switch", InEditor_Choices::names(ids),
                               int(std::ranges::find(ids, id) - ids.begin()),
                               [this, scope, ids](int index) {
                                 RequestFlowSwitchVariableChange(scope, ids[std::size_t(index)]);
                               });
}

void SwitchForm::AppendFlowSwitchFormValidationHints(const QD_ActionNode& node,
                                                     const Variable& variable) {
  if (!variable) {
    if (const std::string& id = node.switchVariableId; !id.empty())
      form_->AddDynamicInfoBoxRow("Переменная [" + engine::enumName(node.switchVariableScope) +
                                      "] «" + id +
                                      "» не найдена. Выберите другую переменную или восстановите "
                                      "удалённую.",
                                  Box::Warning);
    form_->AddDynamicInfoBoxRow("Сравнение с ветками — по значению как в рантайме (Int, строка).");
    return;
  }
  const Types type = variable->valueType;
  if (!Check::IsSupportedSwitchVariableType(type)) {
    form_->AddDynamicInfoBoxRow(Check::FormatUnsupportedSwitchVariableTypeMessage(type),
                                Box::Warning);
    return;
  }
  if (type == Types::String)
    form_->AddDynamicInfoBoxRow("String сравнивается точно: регистр и пробелы важны.");
  if (Check::HasAnyDuplicateCase(node.switchCases, type))
    form_->AddDynamicInfoBoxRow(
        "Есть дубликаты case. При совпадении значения сработает первая подходящая ветка.",
        Box::Warning);
}

// --- Branches ---

void SwitchForm::addCaseRow(const QD_ActionNode& node, int index, const Variable& variable) {
  const QD_SwitchCaseBlock& block = *node.switchCases[std::size_t(index)];
  InEditor_DynamicSwitchBranchCase branch;
  branch.title = "#" + std::to_string(index + 1);
  branch.value = block.matchConstant;
  branch.valuePlaceholder = GetFlowSwitchCaseValuePlaceholder(variable);
  branch.actionCountText = Rows::FormatSwitchBranchActionCountLabel(block.children);
  branch.canMoveUp = index > 0;
  branch.canMoveDown = index + 1 < int(node.switchCases.size());
  branch.canDelete = true;
  branch.onValueCommitted = [=, this](const std::string& text) {
    TryCommitFlowSwitchCaseConstantChange(index, text);
  };
  branch.onOpen = [=, this] { panel_.OpenFlowSwitchBranchInTree(switchId_, index); };
  branch.onMoveUp = [=, this] { SwapFlowSwitchCases(index, index - 1); };
  branch.onMoveDown = [=, this] { SwapFlowSwitchCases(index, index + 1); };
  branch.onDelete = [=, this] { panel_.RequestDeleteFlowSwitchCase(switchId_, index); };
  if (form_->HasSwitchBranchRowPrefab())
    form_->AddDynamicSwitchBranchCaseRow(branch);
  else
    AppendFlowSwitchCaseLegacyLayout(branch);
  AppendFlowSwitchCaseWarnings(node, index, variable);
}

// For forms without a template for branch rows.
void SwitchForm::AppendFlowSwitchCaseLegacyLayout(const InEditor_DynamicSwitchBranchCase& branch) {
  static bool isLogged = false;
  if (!std::exchange(isLogged, true))
    engine::log::warning("[DynamicForm] Switch branch row prefab не назначен на '" +
                             form_->object().name +
                             "'. Используется старый multi-row layout. Назначь "
                             "_switchBranchRowPrefab (InEditor_UI_DynamicSwitchBranchRow).",
                         &*form_);
  form_->AddDynamicSectionHeaderRow("case " + branch.title);
  form_->AddDynamicInputRow("Значение case", branch.value, branch.valuePlaceholder,
                            branch.onValueCommitted);
  form_->AddDynamicPreviewRow("Действия", branch.actionCountText);
  form_->AddDynamicButtonRow("Открыть", branch.onOpen);
  if (branch.canMoveUp) form_->AddDynamicButtonRow("↑ Вверх", branch.onMoveUp);
  if (branch.canMoveDown) form_->AddDynamicButtonRow("↓ Вниз", branch.onMoveDown);
  form_->AddDynamicButtonRow("Удалить", branch.onDelete);
  form_->AddDynamicSpacerRow(4);
}

void SwitchForm::AppendFlowSwitchCaseWarnings(const QD_ActionNode& node, int index,
                                              const Variable& variable) {
  if (!variable) return;
  const auto warn = [&](const std::string& text) {
    form_->AddDynamicInfoBoxRow("Warning: " + text, Box::Warning);
  };
  const std::string& value = node.switchCases[std::size_t(index)]->matchConstant;
  const Types type = variable->valueType;
  if (value.empty())
    return warn(
        "значение case не задано (<empty>). Введите значение для текущего типа переменной.");
  if (const std::string problem = Check::GetExistingCaseParseWarning(value, type); !problem.empty())
    warn(problem);
  const int earlier = Check::FindFirstDuplicateCaseIndex(node.switchCases, index, type);
  if (earlier >= 0) warn(Check::FormatDuplicateWarning(earlier));
}

void SwitchForm::addDefaultRow(const QD_ActionNode& node) {
  const std::string count = Rows::FormatSwitchBranchActionCountLabel(node.switchDefaultChildren);
  const auto open = [this] { panel_.OpenFlowSwitchBranchInTree(switchId_, -1); };
  if (form_->HasSwitchBranchRowPrefab()) {
    form_->AddDynamicSwitchBranchDefaultRow("default", count, open);
    return;
  }
  form_->AddDynamicSectionHeaderRow("default");
  form_->AddDynamicPreviewRow("Действия", count);
  form_->AddDynamicButtonRow("Открыть", open);
}

void SwitchForm::AppendFlowSwitchAddCaseBlock(const QD_ActionNode& node, const Variable& variable) {
  if (variable && variable->valueType == Types::Int)
    form_->AddDynamicButtonRow("+ следующий Int case", [this] { TryQuickAddFlowSwitchIntCase(); });
  form_->AddDynamicSeparatorRow();
  form_->AddDynamicSectionHeaderRow("Добавить ветку");
  const auto input = form_->AddDynamicInputRow("Значение case", "",
                                               GetFlowSwitchCaseValuePlaceholder(variable), {});
  form_->AddDynamicButtonRow("Добавить ветку",
                             [=, this] { TryAddFlowSwitchCase(input->Input()->text()); });
}

// --- Changing the variable ---

void SwitchForm::changeScope(QD_VariableScopes scope) {
  const Node node = panel_.findNode(switchId_);
  if (!node || scope == node->switchVariableScope) return followChange();
  const Ids ids = GetSwitchVariableIdsByScope(panel_.window(), scope);
  const bool stays = std::ranges::count(ids, node->switchVariableId);
  RequestFlowSwitchVariableChange(scope, stays         ? node->switchVariableId
                                         : ids.empty() ? ""
                                                       : ids.front());
}

void SwitchForm::RequestFlowSwitchVariableChange(QD_VariableScopes newScope,
                                                 const std::string& newVariableId) {
  auto& host = panel_.window();
  const Node node = panel_.findNode(switchId_);
  if (!node || (newScope == node->switchVariableScope && newVariableId == node->switchVariableId))
    return followChange();
  const Variable before = GetFlowSwitchVariableInfo(host, *node);
  const Variable after = host.GetVariableByScopeAndId(newScope, newVariableId);
  if (!after || (before && before->valueType == after->valueType))
    return ApplyFlowSwitchVariableChange(newScope, newVariableId, Cases::Keep);
  const auto adapt = [=, this] {
    ApplyFlowSwitchVariableChange(newScope, newVariableId, Cases::Adapt);
  };
  const int lost = Check::CountIncompatibleSwitchCases(*node, after.get());
  if (lost == 0) return adapt();
  if (!host.EnsureConfirmPopupReady()) {
    host.SetStatus("Нужно окно подтверждения (confirmPopup) для смены типа переменной Switch.");
    return followChange();
  }
  host.confirmPopup->Show("Сменить тип переменной Switch с " + typeName(before) + " на " +
                              typeName(after) + "?\n\n" + std::to_string(lost) +
                              " case не подходят для нового типа и будут сброшены в <empty> "
                              "(вложенные действия сохранятся).",
                          "Сменить", "Отмена", adapt, [this] { followChange(); });
}

void SwitchForm::ApplyFlowSwitchVariableChange(QD_VariableScopes newScope,
                                               const std::string& newVariableId, Cases cases) {
  const Variable variable = panel_.window().GetVariableByScopeAndId(newScope, newVariableId);
  panel_.MutateFlowSwitchCase(switchId_, [&](QD_ActionNode& node) {
    node.switchVariableScope = newScope;
    node.switchVariableId = newVariableId;
    if (cases == Cases::Adapt) {
      Check::NormalizeCompatibleSwitchCaseValues(node, variable.get());
      Check::ClearIncompatibleSwitchCaseValues(node, variable.get());
    }
    return true;
  });
}

// --- Changing cases ---

void SwitchForm::TryCommitFlowSwitchCaseConstantChange(int index, const std::string& rawValue) {
  const Node node = panel_.findNode(switchId_);
  if (!node || index >= int(node->switchCases.size())) return;
  const auto result =
      validated(rawValue, GetFlowSwitchVariableInfo(panel_.window(), *node), Check::For::Editing);
  if (!result.IsValid) {
    panel_.window().SetStatus(result.ErrorMessage);
    return followChange();
  }
  panel_.MutateFlowSwitchCase(switchId_, [&](QD_ActionNode& found) {
    found.switchCases[std::size_t(index)]->matchConstant = result.NormalizedValue;
    return true;
  });
}

void SwitchForm::TryAddFlowSwitchCase(const std::string& rawValue) {
  const Node node = panel_.findNode(switchId_);
  if (!node) return;
  const auto result =
      validated(rawValue, GetFlowSwitchVariableInfo(panel_.window(), *node), Check::For::Adding);
  if (!result.IsValid) return panel_.window().SetStatus(result.ErrorMessage);
  panel_.MutateFlowSwitchCase(switchId_, [&](QD_ActionNode& found) {
    found.switchCases.push_back(
        std::make_shared<QD_SwitchCaseBlock>(QD_SwitchCaseBlock{result.NormalizedValue, {}}));
    return true;
  });
}

void SwitchForm::TryQuickAddFlowSwitchIntCase() {
  std::string value;
  panel_.MutateFlowSwitchCase(
      switchId_,
      [&](QD_ActionNode& node) {
        value = Check::SuggestNextQuickIntCaseValue(node.switchCases);
        node.switchCases.push_back(
            std::make_shared<QD_SwitchCaseBlock>(QD_SwitchCaseBlock{value, {}}));
        return true;
      },
      [&] { return "Добавлен case " + value; });
}

void SwitchForm::SwapFlowSwitchCases(int indexA, int indexB) {
  panel_.MutateFlowSwitchCase(switchId_, [&](QD_ActionNode& node) {
    auto& cases = node.switchCases;
    const int count = int(cases.size());
    if (std::max(indexA, indexB) >= count || std::min(indexA, indexB) < 0) return false;
    std::swap(cases[std::size_t(indexA)], cases[std::size_t(indexB)]);
    return true;
  });
}
