/*
 * Lists the conditions of the selected trigger and connects them with the condition editor and the
 * history. Adding, deleting and editing go through scenario commands, while reordering writes to
 * the trigger directly. The editor changes the condition object in place, and a snapshot of its
 * last known content reveals what is new. Commands refresh the list through their callbacks, and
 * the refresh ends by bringing an open editor in line with the trigger.
 */
#include "game/editor/events/conditions_list.h"

#include <algorithm>
#include <utility>

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/action_flow/scenario_commands.h"
#include "game/editor/conditions/condition_window.h"
#include "game/editor/events/marks.h"
#include "game/editor/events/scenario_window.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/context.h"
#include "game/scenario/model/texts.h"

COMPONENT(InEditor_ScenarioConditionsList, conditionsRoot, lv_conditionsList, Btn_AddCondition)

using List = InEditor_ScenarioConditionsList;

InEditor_UI_ScenarioWindow& List::window() const { return *get<InEditor_UI_ScenarioWindow>(); }

void List::created() {
  lv_conditionsList->onSelected.add(
      this, [this](const engine::TreeNode& row) { OpenConditionEditor(row.value); });
  lv_conditionsList->onDropped.add(
      this, [this](const engine::TreeView::Drop&) { ReorderConditionsByWidgetDataSource(); });
}

// --- Rows ---

void List::RefreshLogicListUi() {
  const auto trigger = window().GetSelectedTrigger();
  conditionsRoot->setActive(bool(trigger));
  engine::TreeNode& rows = lv_conditionsList->root();
  // Without a trigger the list stays empty and hidden. Otherwise a row stores the position of its
  // condition counted from 0, while its text counts from 1.
  rows.clear();
  if (trigger)
    for (int i = 0; i < std::ssize(trigger->conditions); ++i)
      rows.add(std::to_string(i + 1) + ". " +
               inPlayersLanguage(BuildConditionSummaryWithValidationMarker(
                   trigger->conditions[std::size_t(i)], i)))
          .value = i;
  lv_conditionsList->refresh();
  lv_conditionsList->deselect();
  // Comes last in the refresh, because undo and redo arrive here too and may have changed what the
  // editor shows.
  followEditor();
}

std::string List::BuildConditionSummaryWithValidationMarker(const Condition& data,
                                                            int conditionIndex) const {
  const auto trigger = window().GetSelectedTrigger();
  const auto context = window().CreateLogicFormatContextForSelectedTrigger();
  // Errors are looked up by position, so conditionIndex must be the place of data in the selected
  // trigger.
  const bool isWrong = QD_ScenarioEditorValidationUi::HasErrorForTriggerCondition(
      window().scenarioValidationReport(), window().selectedTriggerIndex(), trigger.get(),
      conditionIndex);
  return QD_ScenarioLogicFormatting::ConditionSummaryRich(data, context.get(), isWrong);
}

// The tree view has already moved the rows, but their values still hold the former positions. If C
// is dragged to the top of A, B, C, the values read 2, 0, 1 and the result is C, A, B. The
// conditions must still be direct children of the root, one row each.
void List::ReorderConditionsByWidgetDataSource() {
  auto& conditions = window().GetSelectedTrigger()->conditions;
  // A copy, because the loop would otherwise read entries that it has already overwritten.
  const auto former = conditions;
  for (std::size_t i = 0; i < former.size(); ++i)
    conditions[i] = former[std::size_t(lv_conditionsList->root().children()[i]->value)];
  // Rebuilds the rows, so that their values match the new order before the next drop or click.
  window().RefreshScenarioUiAfterCommand();
  window().setStatusUnlessWrong("Порядок условий обновлен");
}

// --- Adding and deleting ---

void List::Btn_AddCondition() {
  const auto trigger = window().GetSelectedTrigger();
  if (!trigger) return window().SetStatus("Сначала выбери событие");
  const QD_ConditionData condition = InEditor_UI_ScenarioConditionWindow::firstComparison(
      [this](QD_VariableScopes scope) { return window().GetVariableIdsByScope(scope); },
      [this](QD_VariableScopes scope, const std::string& id) {
        return window().GetVariableByScopeAndId(scope, id).get();  // the map keeps it alive
      });
  window().ExecuteScenarioCommand(
      std::make_unique<ScenarioCmd_AddCondition>(
          window().Scenario_GetMap(), trigger->id, int(trigger->conditions.size()), condition,
          [this] { window().RefreshScenarioUiAfterCommand(); }),
      "Условие добавлено");
  // Relies on the command having run already: with two conditions before, the new one goes to
  // position 2, the size becomes 3, and position 2 is opened.
  OpenConditionEditor(int(trigger->conditions.size()) - 1);
}

// Works with ids instead of positions, because the order may have changed since the editor was
// opened. If the trigger or condition no longer exists, only the edit session ends.
void List::deleteCondition(const std::string& triggerId, const std::string& conditionId) {
  EndConditionEditSession();
  const auto trigger = window().GetTriggerById(triggerId);
  const int index = trigger ? FindConditionIndex(trigger->conditions, conditionId, -1) : -1;
  if (index < 0) return;
  window().ExecuteScenarioCommand(std::make_unique<ScenarioCmd_DeleteCondition>(
                                      window().Scenario_GetMap(), triggerId, index,
                                      [this] { window().RefreshScenarioUiAfterCommand(); }),
                                  "Условие удалено");
}

// --- Editor ---

void List::OpenConditionEditor(int conditionIndex) {
  // Needs a selected trigger and a valid position, as neither is checked here.
  const auto trigger = window().GetSelectedTrigger();
  const Condition condition = trigger->conditions[std::size_t(conditionIndex)];
  const auto editor = window().window_conditionEditor;
  // The former session must end before the fields below are set, since ending it clears them.
  window().EndConditionEditSession();
  // The id has to exist before the snapshot is taken and before onDelete copies it. followEditor
  // also finds the condition by it.
  CmdEnsureConditionId(*condition);
  _activeConditionTriggerId = trigger->id;
  _activeCondition = condition;
  // A copy of the content, whereas _activeCondition refers to the object that the editor changes.
  _activeConditionBeforeSnapshot = *condition;
  window().OpenSubWindow(editor);
  editor->ShowEditor(
      condition,
      {.getVariablesByScope =
           [this](QD_VariableScopes scope) { return window().GetVariableIdsByScope(scope); },
       .getVariableByScopeAndId =
           [this](QD_VariableScopes scope, const std::string& id) {
             return window().GetVariableByScopeAndId(scope, id).get();
           },
       .onChanged =
           [this] {
             // Must run before the refresh. It updates the snapshot, without which followEditor
             // would take the author's own change for an undo and rebuild the form.
             TrackConditionUpdateIfNeeded();
             window().RefreshScenarioUiAfterCommand();
           },
       .onDelete = [this, event = trigger->id, id = condition->id] { deleteCondition(event, id); },
       .getPreferredCreatureContextVariableId =
           [trigger] {
             return QD_ScenarioEventContext::GetPreferredCreatureVariableIdForTrigger(
                 trigger.get());
           }});
  lv_conditionsList->deselect();
}

// Can be called without an open session; the editor is closed only if there is one. Dropping the
// command handle makes the next session begin a step of its own.
void List::EndConditionEditSession() {
  if (_activeCondition) window().window_conditionEditor->CloseUnconditionally();
  _activeCondition = {};
  _activeConditionTriggerId.clear();
  _activeConditionUpdateCommand.reset();
}

// The first change adds a step to the history. Later ones extend it, unless there was another step.
void List::TrackConditionUpdateIfNeeded() {
  if (!_activeCondition || *_activeCondition == _activeConditionBeforeSnapshot) return;
  // The handle does not keep the step alive, so it may be empty once the history has dropped the
  // step.
  const auto last = _activeConditionUpdateCommand.lock();
  if (last && last->isLastStep()) {
    // Only the final state is replaced. Changing a value from 1 to 2 and then to 3 leaves one step
    // from 1 to 3, and a single undo returns to 1.
    last->UpdateAfterSnapshot(*_activeCondition);
  } else {
    const auto trigger = window().GetTriggerById(_activeConditionTriggerId);
    auto step = std::make_unique<ScenarioCmd_UpdateCondition>(
        window().Scenario_GetMap(), trigger->id,
        FindConditionIndex(trigger->conditions, _activeCondition->id, 0),
        _activeConditionBeforeSnapshot, *_activeCondition,
        [this] { window().RefreshScenarioUiAfterCommand(); });
    // Taken before the step is handed over, because step is null after the move.
    _activeConditionUpdateCommand = step->handle();
    window().ExecuteScenarioCommand(std::move(step), "Условие изменено", false);
  }
  // The next call compares with this state, so a change is not recorded twice.
  _activeConditionBeforeSnapshot = *_activeCondition;
}

// Undo and redo can change, replace or remove the condition.
void List::followEditor() {
  if (!_activeCondition) return;
  const auto trigger = window().GetSelectedTrigger();
  // Selecting another trigger or closing the window ends the session.
  if (!trigger || trigger->id != _activeConditionTriggerId ||
      !window().window_conditionEditor->object().isActive())
    return EndConditionEditSession();
  // Compared by id, because a command may have put another object with the same id in its place.
  const auto isIt = [&](const Condition& one) { return one && one->id == _activeCondition->id; };
  const auto found = std::ranges::find_if(trigger->conditions, isIt);
  if (found == trigger->conditions.end()) return EndConditionEditSession();
  // The editor still holds the old object, which is no longer in the trigger, so it is opened
  // again on the new one.
  if (*found != _activeCondition)
    return OpenConditionEditor(int(found - trigger->conditions.begin()));
  // After an ordinary change the snapshot is already up to date, so the form is left alone.
  if (**found == _activeConditionBeforeSnapshot) return;
  // The editor keeps its place, because the author may be using a window in front of it.
  _activeConditionUpdateCommand.reset();
  window().window_conditionEditor->RebuildForm();
  // Without this, the next edit would be recorded as starting from the state before the undo or
  // redo.
  _activeConditionBeforeSnapshot = **found;
}
