/*
 * Edits one scenario action through a working copy, `_data`, while `edited_` points to the
 * opener's record. Opening the window or following an undo clones the record, fills the dropdowns
 * with callbacks suppressed and builds the rows. A choice in a dropdown changes only the copy at
 * first. The copy is then made compatible and the rows are refreshed, and last the copy is written
 * back to the record and the opener is told. This order means that corrections made while
 * refreshing are stored together with the choice.
 */
#include "game/editor/actions/action_window.h"

#include <algorithm>

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/widgets/combo_box.h"
#include "game/editor/actions/preview_session.h"
#include "game/editor/events/list_rows.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/spawns/spawn_panel.h"
#include "game/editor/spawns/spawn_previews.h"
#include "game/foundation/lists.h"
#include "game/scenario/actions/action_catalog.h"
#include "game/scenario/actions/flow_copy.h"
#include "game/scenario/model/records.h"
#include "game/scenario/model/texts.h"

COMPONENT(InEditor_UI_ScenarioActionWindow, cb_type, cb_scope, cb_variable, row_variable,
          btn_delete, _iconCreatureGroupKeyManualRow, _iconCreatureGroupKeyApply,
          _spawnBehaviorsPanel, _spawnBehaviorWindowPrefab, _spawnBehaviorWindowParent,
          _spawnCreaturesPanel, _spawnCreaturePickerPrefab, _spawnCreaturePickerParent,
          _spawnObjectPickerPrefab, _spawnObjectPickerParent, _customMenuButtonsPanel,
          _dynamicFormWindowPrefab, _dynamicFormWindowParent, _customMenuConditionRowPrefab)

using engine::Ref;
using Window = InEditor_UI_ScenarioActionWindow;
using Types = QD_ActionData::ActionTypes;
using Catalog = QD_ScenarioActionCatalog;

// --- Opening ---

static std::shared_ptr<QD_ActionNode> leafOf(const Window::Data& action) {
  // Wraps the action in a node because the flow's clone and serialize functions work on nodes. The
  // action itself is shared, not copied. The id is cleared so that a node's id cannot make two
  // equal actions differ when refreshAndNotify compares their texts.
  const auto leaf = std::make_shared<QD_ActionNode>();
  leaf->id.clear();
  leaf->leafAction = action;
  return leaf;
}

static Window::Data copyOf(const Window::Data& action) {
  return QD_ActionFlowSerialization::CloneSubtree(leafOf(action))->leafAction;
}

// Lets open previews continue with their rows. Not possible after rows were added or removed,
// because previews could then change the wrong row.
template <class Entry>
static void keepRows(const QD_List<Entry>& known, QD_List<Entry>& now) {
  // With different sizes the new list keeps its new entries, and hasLostPreviewedRow then finds
  // that a bound entry is gone.
  if (known.size() != now.size()) return;
  // Rows are matched by index and prefab path. The new values go into the old entry, which then
  // takes the new one's place, so pointers to it stay valid. For example, with paths A, B before
  // and A, C now, the first row keeps its old entry and the second gets the new one.
  for (std::size_t i = 0; i < known.size(); ++i)
    if (known[i] && now[i] && known[i]->prefabPath == now[i]->prefabPath) {
      *known[i] = *now[i];
      now[i] = known[i];
    }
}

// After an undo, the same action has another record.
void Window::copyForEditing(const Data& data) {
  // An empty id never counts as the same action, as two different actions could both have none.
  const bool isSame = data && edited_ && !data->id.empty() && data->id == edited_->id;
  const Data copy = data ? copyOf(data) : nullptr;
  if (isSame) {  // open previews and editors continue with it
    // Must happen before `*_data` is overwritten, since the old entries are taken from its lists.
    keepRows(_data->spawnCreatureEntries, copy->spawnCreatureEntries);
    keepRows(_data->spawnObjectEntries, copy->spawnObjectEntries);
    *_data = *copy;
  } else {
    // Another action gets a new object, so a row callback that captured the old pointer cannot
    // change this action.
    _data = copy;
  }
  edited_ = data;
}

void Window::ShowEditor(const Data& data, const Opener& opener) {
  previews::closeAll();  // they belong to the previous action
  closeInnerWindows();
  copyForEditing(data);
  opener_ = opener;
  _showCreatureGroupKeyManualRow = _showTimerIdManualRow = false;
  if (const auto list = contentRoot->getInParents<engine::ScrollView>()) list->value({1, 1});
  ClearDynamicRows();  // also finds the templates of rows
  EnsureDropdowns();
  BindListeners();
  ApplyDataToUi();
  Show();
}

// The copy is replaced before the previews are checked, because the check looks for their entries
// in the new lists. For null data the `||` skips the check, which would dereference the now empty
// `_data`.
void Window::followChange(const Data& data) {
  closeInnerWindows();
  copyForEditing(data);
  if (!data || hasLostPreviewedRow()) previews::dropAll();
  if (!data) return object().setActive(false);
  ApplyDataToUi();
}

// A session without a bound entry has lost nothing. Needs a non-null `_data`.
bool Window::hasLostPreviewedRow() const {
  const auto isLost = [](const auto& row, const auto& rows) { return row && !contains(rows, row); };
  return isLost(QD_ScenarioSpawnCreatureEntryPreviewSession::BoundEntry(),
                _data->spawnCreatureEntries) ||
         isLost(QD_ScenarioSpawnObjectEntryPreviewSession::BoundEntry(), _data->spawnObjectEntries);
}

void Window::EnsureDropdowns() {
  // Kept in the order of the labels below, because a chosen index is looked up directly in this
  // list.
  _visibleActionTypes = Catalog::BuildPaletteActionTypeOrder();
  PopulateStringSelector(cb_type, Catalog::BuildPaletteDropdownLabels(), "Нет типов действий");
  PopulateStringSelector(cb_scope, GetEnumNames<QD_VariableScopes>(), "Нет значений");
}

void Window::BindListeners() {
  const auto bind = [this](const Ref<engine::ComboBox>& selector, const auto& handler) {
    if (!selector) return;
    // Runs at every opening, so the old listener is removed first. Otherwise one choice would be
    // handled several times.
    selector->onChosen.removeAll(this);
    selector->onChosen.add(this, [this, handler](int index, const std::string& label) {
      if (!SuppressFormCallbacks() && _data) handler(index, label);
    });
  };
  bind(cb_type, [this](int index, const std::string& label) { OnTypeChanged(index, label); });
  bind(cb_scope, [this](int index, const std::string&) { OnScopeChanged(index); });
  bind(cb_variable, [this](int index, const std::string&) { OnVariableChanged(index); });
  if (!btn_delete) return;
  btn_delete->onClick.removeAll(this);
  btn_delete->onClick.add(this, &InEditor_UI_ScenarioActionWindow::askToDelete);
}

void Window::ApplyDataToUi() {
  if (!_data) return;
  SuppressFormCallbacks(true);
  SetSelectorValueSilently(cb_type, GetVisibleTypeIndex());
  SetSelectorValueSilently(cb_scope, int(_data->variableScope));
  RefreshVariableDropdown();
  RefreshRows();
  SuppressFormCallbacks(false);
}

// --- Refreshing ---

void Window::RefreshRows() {
  const bool isVariable = _data && _data->type == Types::VariableOperation;
  // If there are dropdown rows, the variable is chosen there and the selectors above stay hidden.
  const bool choosesAbove = isVariable && !usesComboboxes();
  if (row_variable) {
    row_variable->setActive(choosesAbove);
  } else {
    for (const auto& selector : {cb_scope, cb_variable})
      if (selector) selector->object().setActive(choosesAbove);
  }
  RebuildParamRows(isVariable);
  RefreshSpawnBehaviorsSection();
  RefreshSpawnCreaturesSection();
  RefreshCustomMenuButtonsSection();
}

void Window::notify() const {
  // Assigns into the existing record, so the opener's pointer to it stays valid. A fresh clone is
  // stored so that the record shares no spawn entries with `_data`, whose later automatic changes
  // must not reach it.
  if (edited_) *edited_ = *copyOf(_data);
  const Action tell = opener_.onChanged;  // copied, as it may open the window for another action
  if (tell) tell();
}

void Window::refreshAndNotify() {
  const auto textOf = [](const Data& action) {
    return QD_ActionFlowSerialization::SerializeRoots({leafOf(action)});
  };
  // Compared before notify() runs, while `edited_` still holds the state before the change.
  // Choosing the same value again gives equal texts, so empty ids are not filled in.
  choosesFirst_ = _data && edited_ && textOf(_data) != textOf(edited_);
  RefreshRows();
  choosesFirst_ = false;
  notify();
}

// --- The type ---

int Window::GetVisibleTypeIndex() const {
  // A type missing from the palette is shown as VariableOperation, or as the first item if that is
  // missing too. Only the display is affected: `_data->type` stays as it is.
  for (const Types type : {_data->type, Types::VariableOperation}) {
    const auto found = std::ranges::find(_visibleActionTypes, type);
    if (found != _visibleActionTypes.end()) return int(found - _visibleActionTypes.begin());
  }
  return 0;
}

bool Window::TryResolveActionTypeByLabel(const std::string& label, Types& type) const {
  if (Catalog::TryResolveActionTypeFromDropdownLabel(label, type)) return true;
  for (const Types visible : _visibleActionTypes)
    if (QD_ScenarioLogicFormatting::ActionTypeDisplayName(visible) == label) {
      type = visible;
      return true;
    }
  return false;
}

void Window::OnTypeChanged(int index, const std::string& label) {
  const Types before = _data->type;
  // The label is used only if the index is outside the list.
  if (index >= 0 && index < int(_visibleActionTypes.size()))
    _data->type = _visibleActionTypes[std::size_t(index)];
  else
    TryResolveActionTypeByLabel(label, _data->type);
  if (before == Types::SpawnCreature && _data->type != before)
    _showCreatureGroupKeyManualRow = false;
  writeDefaultsOfType();
  ensureCompatibility();
  refreshAndNotify();
}

void Window::writeDefaultsOfType() const {
  QD_ActionData& action = *_data;
  if (action.type == Types::SpawnCreature || action.type == Types::SpawnObject) {
    // Limits the existing values instead of resetting them: 12.5 becomes 10 and -1 becomes 0.
    action.floatParam = std::clamp(action.floatParam, 0.f, 10.f);
    action.spawnDelaySeconds = std::max(action.spawnDelaySeconds, 0.f);
  } else if (action.type == Types::EditCreature) {
    // Unlike the spawn values above, these fields are overwritten, so nothing remains from an
    // earlier use of this type.
    action.editCreatureSource = QD_CreatureSelectionSource::Variable;
    action.editCreatureVariableScope = QD_VariableScopes::Local;
    action.editCreatureOperation = QD_EditCreatureOperations::RestoreHP;
    action.editCreatureValueMode = QD_EditCreatureValueModes::Absolute;
    action.editCreatureValue = 0;
  } else if (action.type == Types::EditObject) {
    action.editObjectOperation = QD_EditObjectOperation::SetActive;
    action.editObjectBoolParam = true;
  } else if (action.type == Types::ScenarioObjectiveOperation) {
    action.scenarioObjectiveOperation = QD_ScenarioObjectiveOperationType::SetObjective;
    action.scenarioObjectiveSlot = 0;
    action.scenarioObjectiveText = "";
    action.scenarioObjectiveCompleted = false;
    action.scenarioObjectiveVisible = true;
  }
}

// --- The variable, if names are typed ---

void Window::RefreshVariableDropdown() {
  if (!cb_variable || _data->type != Types::VariableOperation) return;
  const Ids ids = GetCompatibleVariableIds();
  PopulateStringSelector(cb_variable, InEditor_Choices::names(ids), "Нет подходящих переменных");
  const auto found = std::ranges::find(ids, _data->variableId);
  // If the stored id is not offered, the first item is shown but the id is not changed here.
  SetSelectorValueSilently(cb_variable, found == ids.end() ? 0 : int(found - ids.begin()));
}

void Window::OnScopeChanged(int index) {
  // Keeps the cast within the first two scopes: -1 becomes 0 and 5 becomes 1.
  _data->variableScope = QD_VariableScopes(std::clamp(index, 0, 1));
  ensureCompatibility();
  refreshAndNotify();
}

void Window::OnVariableChanged(int index) {
  // Built again by the same function that filled the dropdown, so that the index means the same
  // variable. An index outside the list leaves the id alone.
  const Ids ids = GetCompatibleVariableIds();
  if (index >= 0 && index < int(ids.size())) _data->variableId = ids[std::size_t(index)];
  ensureCompatibility();
  refreshAndNotify();
}

// --- Deleting ---

void Window::askToDelete() {
  const auto scenario = InEditor_UI_ScenarioWindow::TryGetInstance();
  if (!scenario || !_data) return;
  scenario->EnsureConfirmPopupReady();
  if (!scenario->confirmPopup) return;
  scenario->confirmPopup->Show(
      "Удалить Действие «" + QD_ScenarioLogicFormatting::ActionTypeDisplayName(_data->type) + "»?",
      "Удалить", "Отмена",
      [this] {
        // Copied because the callback may open the window for another action, which replaces
        // `opener_` while the function is still running.
        const Action forget = opener_.onDelete;
        if (forget) forget();
        // Null data closes the inner windows, drops the previews, clears both pointers and hides
        // the window.
        followChange({});
      },
      {}, InEditor_ConfirmPopupStyle::DestructiveConfirm);
}
