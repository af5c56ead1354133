// InEditor_ActionFlowPanel: editors of single nodes, which change the flow immediately.
#include <limits>

#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/action_flow/scenario_commands.h"
#include "game/editor/action_flow/switch_form.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/actions/preview_session.h"
#include "game/editor/conditions/condition_window.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/form_window.h"
#include "game/scenario/actions/flow_copy.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/context.h"

using Context = QD_ScenarioEventContext;
using Flow = QD_ActionFlowSerialization;
using Panel = InEditor_ActionFlowPanel;
using Queries = QD_ActionFlowQueries;

namespace {

// Such a loop has just a number to edit. Other loops are edited through their conditions, like an
// If.
bool isCountedLoop(const QD_ActionNode& node) {
  return node.kind == QD_ActionNodeKind::Loop && node.loopMode == QD_LoopModes::Count;
}

// Returns the block's own list, so that callers can add to it. Everything except an If is treated
// as a loop, so pass only these two kinds.
QD_List<QD_ConditionData>& conditionsOf(QD_ActionNode& block) {
  return block.kind == QD_ActionNodeKind::If ? block.ifConditions : block.loopWhileConditions;
}

template <class Window>
bool isOpen(const engine::Ref<Window>& editor) {
  // An editor below an inactive parent counts as closed too.
  return editor && editor->object().isActiveInHierarchy();
}

}  // namespace

// Takes a copy of the pointer, because closing other editors can recreate the rows that hold it.
void Panel::OpenFlowTreeNodeForEdit(Node node) {
  // Checked before anything is closed, so a click on a flow that cannot be edited leaves the open
  // editors alone.
  if (!editableTrigger()) return;
  closeOtherEditors(*node);
  switch (node->kind) {
    case QD_ActionNodeKind::If:
      return OpenFlowTreeConditions(node);
    case QD_ActionNodeKind::Switch:
      return OpenFlowTreeSwitchProperties(node);
    case QD_ActionNodeKind::Loop:
      return isCountedLoop(*node) ? openLoopCount(*node) : OpenFlowTreeConditions(node);
    default:
      return OpenFlowTreeLeafEditor(node);
  }
}

// All editors are at the same place. An editor of the same kind stays open for the new node.
void Panel::closeOtherEditors(const QD_ActionNode& node) {
  const bool isLeaf = node.kind == QD_ActionNodeKind::Leaf,
             isSwitch = node.kind == QD_ActionNodeKind::Switch, isCounted = isCountedLoop(node);
  if (const auto editor = window().window_actionEditor; editor && !isLeaf) {
    EndActionEditSession();
    editor->followChange(nullptr);
  }
  if (!isSwitch) DismissActionFlowSwitchFormIfAny();
  if (!isCounted && _loopForm) _loopForm->object().setActive(false);
  // If and uncounted loops share the condition editor, so it stays open between them. The block is
  // set only after OpenFlowTreeConditions has checked that the window exists, so the window is
  // used here without another check.
  if (_activeConditionBlock && (isLeaf || isSwitch || isCounted)) {
    window().EndConditionEditSession();
    window().window_conditionEditor->CloseUnconditionally();
  }
}

// --- Actions ---

void Panel::OpenFlowTreeLeafEditor(const Node& leaf) {
  const Trigger event = editableTrigger();
  auto& host = window();
  if (!event) return;
  if (!host.window_actionEditor) return host.SetStatus("window_actionEditor не назначено");
  // Must come before the ids are set below, because it clears them.
  EndActionEditSession();
  host.OpenSubWindow(host.window_actionEditor);
  _activeActionTriggerId = event->id;
  _activeActionId = leaf->leafAction->id;
  // The whole flow as text, taken before any edit. TrackActionUpdateIfNeeded compares against it
  // and stores it as the state before the step.
  _flowEditBaselineRootsJson = Flow::SerializeRoots(event->actionFlowRoots);
  // The callbacks are used after this method returns. Among its locals, they may capture by
  // reference only host, which refers to the window itself; event and the node's id are captured
  // by value. Another local captured by reference would dangle.
  host.window_actionEditor->ShowEditor(
      leaf->leafAction,
      {.getVariablesByScope =
           [&](QD_VariableScopes scope) { return host.GetVariableIdsByScope(scope); },
       .getVariableByScopeAndId =
           [&](QD_VariableScopes scope, const std::string& id) {
             return host.GetVariableByScopeAndId(scope, id);
           },
       .getSpawnZoneIds = [&] { return host.GetSpawnZoneIds(); },
       .onChanged =
           [this] {
             TrackActionUpdateIfNeeded();
             window().RefreshScenarioVariableDependentUi();  // this may cause or fix mistakes
           },
       .onDelete =
           [this, id = leaf->id] {
             // Ends the session while the action is still in the flow, so that the deletion is not
             // mixed with the step of the edits.
             EndActionEditSession();
             deleteNode(id, "", "Не удалось удалить узел из дерева");
           },
       .getPreferredCreatureContextVariableId =
           [event] { return Context::GetPreferredCreatureVariableIdForTrigger(event.get()); },
       .getCustomEventIds = [&] { return host.GetCustomEventIdsForPicker(); },
       .getCustomMenuCallbackIds = [&] { return host.GetCustomMenuCallbackIdsForPicker(); },
       .getTimerIds = [&] { return host.GetStartTimerIdsForPicker(); },
       .conditionEditor = host.window_conditionEditor});
}

void Panel::EndActionEditSession() {
  // Has to come first, while the ids and the step that such changes need are still set.
  previews::closeAll();  // their changes belong to this action's step
  _activeActionFlowUpdateCommand.reset();
  _activeActionTriggerId.clear();
  _activeActionId.clear();
}

// The first change adds a step to the history. Later ones extend it, unless there was another step.
void Panel::TrackActionUpdateIfNeeded() {
  // Found by the id stored when the editor was opened, not by the current selection, so a change
  // is recorded for the event that owns the action.
  const Trigger event = window().GetTriggerById(_activeActionTriggerId);
  if (!event) return;
  const std::string after = Flow::SerializeRoots(event->actionFlowRoots);
  // A callback that changed nothing in the flow adds no step.
  if (after == _flowEditBaselineRootsJson) return;
  const auto last = _activeActionFlowUpdateCommand.lock();
  // Typing 1, 12, 123 makes one step, from the text before the 1 to the text with 123. If another
  // command is added after that, typing 1234 starts a second step, from 123 to 1234. A step that
  // no longer exists cannot be locked, which also starts a new one.
  if (last && last->isLastStep()) {
    last->UpdateAfterSnapshot(after);
  } else {
    auto step = std::make_unique<ScenarioCmd_UpdateActionFlowSnapshot>(
        window().Scenario_GetMap(), event->id, _flowEditBaselineRootsJson, after, afterStep());
    // Must be taken before the move below, which leaves step empty.
    _activeActionFlowUpdateCommand = step->handle();
    window().ExecuteScenarioCommand(std::move(step), "Действие (дерево) изменено", false);
  }
  // Moves along with every recorded change, so that a new step starts from the latest state and
  // not from the one when the editor was opened.
  _flowEditBaselineRootsJson = after;
}

// --- Conditions of blocks (only the first, because the tree does not show others) ---

void Panel::OpenFlowTreeConditions(const Node& block) {
  auto& host = window();
  if (!host.CanEditScenario() || !host.window_conditionEditor)
    return host.SetStatus("Выбери событие и назначь окно условий");
  const Trigger event = host.GetSelectedTrigger();
  if (!event) return;
  // A block without conditions only gets one when it is changed, not when it is viewed.
  const auto& conditions = conditionsOf(*block);
  // The new condition is not part of the flow yet; trackConditionUpdate adds it at the first
  // change. An existing one is edited in place.
  const auto condition =
      conditions.empty() ? std::make_shared<QD_ConditionData>() : conditions.front();
  host.EndConditionEditSession();
  host.OpenSubWindow(host.window_conditionEditor);
  _activeConditionBlock = block;
  _flowEditBaselineRootsJson = Flow::SerializeRoots(event->actionFlowRoots);
  // Callbacks keep the block's id rather than the block, because the flow can get new objects with
  // the same ids while the editor is open.
  host.window_conditionEditor->ShowEditor(
      condition,
      {.getVariablesByScope =
           [&](QD_VariableScopes scope) { return host.GetVariableIdsByScope(scope); },
       .getVariableByScopeAndId =
           [&](QD_VariableScopes scope, const std::string& id) {
             return host.GetVariableByScopeAndId(scope, id).get();
           },
       .onChanged = [this, condition, id = block->id] { trackConditionUpdate(id, condition); },
       .getPreferredCreatureContextVariableId =
           [event] { return Context::GetPreferredCreatureVariableIdForTrigger(event.get()); },
       .askToDelete =
           [this, id = block->id] {
             if (const Node found = findNode(id)) askToDelete(*found);
           }});
}

void Panel::trackConditionUpdate(const std::string& blockId, const Condition& condition) {
  const Trigger event = window().GetSelectedTrigger();
  const Node block = findNode(blockId);
  if (!block) return;
  // True only at the first change of a block that had no conditions. From then on the edited
  // condition belongs to the flow and is part of its text.
  if (conditionsOf(*block).empty()) conditionsOf(*block).push_back(condition);
  // A copy, so that the old text stays intact even if the baseline is replaced while the step is
  // recorded.
  const std::string before = _flowEditBaselineRootsJson;
  if (Flow::SerializeRoots(event->actionFlowRoots) != before) record(*event, before, "");
}

// --- Switches ---

void Panel::OpenFlowTreeSwitchProperties(const Node& switchNode) {
  // Created at the first use and then kept. Closing it does not destroy it, so later calls just
  // open it for another node.
  if (!_switchForm) {
    if (!_actionFlowSwitchFormPrefab)
      return window().SetStatus(
          "Назначь префаб _actionFlowSwitchFormPrefab (InEditor_UI_DynamicEditorFormWindow).");
    _switchForm =
        std::make_unique<InEditor_FlowSwitchForm>(*this, make(_actionFlowSwitchFormPrefab));
  }
  window().OpenSubWindow(_switchForm->form());
  _switchForm->open(switchNode->id);
}

void Panel::DismissActionFlowSwitchFormIfAny() {
  // There is no form until a Switch is first opened.
  if (_switchForm) _switchForm->close();
}

// --- Counted loops ---

void Panel::openLoopCount(const QD_ActionNode& loop) {
  // One form serves all counted loops; its rows are replaced each time.
  if (!_loopForm) _loopForm = make(_actionFlowAddNodeFormPrefab);
  window().OpenSubWindow(_loopForm);
  _loopId = loop.id;
  const auto setCount = [this, id = loop.id](int count) {
    const auto change = [&](Nodes& roots) {
      // Searches the given roots by id on each change, since the loop may have been replaced or
      // deleted after the form was opened. The result tells whether anything was changed.
      const Node found = Queries::FindFlowNodeById(roots, id);
      if (found) found->loopCount = count;
      return bool(found);
    };
    MutateActionFlowRoots(change, {}, "");
  };
  // Callbacks are off while the old rows are removed, so that this cannot write a count into the
  // loop shown before. They must be on again for the new row.
  _loopForm->SuppressFormCallbacks(true);
  _loopForm->ClearDynamicRows();
  _loopForm->SuppressFormCallbacks(false);
  _loopForm->AddDynamicIntRow(engine::texts::translate("UI/MapEditor/RepeatCount"), loop.loopCount,
                              0, std::numeric_limits<int>::max(), setCount);
  _loopForm->Show("Loop ×N");
}

// --- Changes of the flow while editors are open ---

void Panel::followEditors() {
  // Finds the edited objects again by id, since a change of the flow may have replaced or removed
  // them. Editors that are not open are left alone.
  const Trigger event = window().GetSelectedTrigger();
  if (const auto editor = window().window_actionEditor; isOpen(editor)) {
    // Null if there is no event or the action is gone; the editor is then told to follow nothing.
    const auto action =
        event ? Queries::FindLeafActionById(event->actionFlowRoots, _activeActionId) : nullptr;
    // Compares objects, not contents: while the action is the same object, the editor is not
    // disturbed.
    if (editor->editedAction() != action) editor->followChange(action);
  }
  if (const auto editor = window().window_conditionEditor;
      isOpen(editor) && _activeConditionBlock) {
    const Node block = findNode(_activeConditionBlock->id);
    // A deleted block closes the editor, and a replaced one is opened again under the same id. If
    // the block is the same object, nothing happens.
    if (!block)
      editor->CloseUnconditionally();
    else if (block != _activeConditionBlock)
      OpenFlowTreeConditions(block);
  }
  if (_switchForm && isOpen(_switchForm->form())) _switchForm->followChange();
  if (isOpen(_loopForm)) {
    const Node loop = findNode(_loopId);
    // Filled again even if the loop is the same object, because the row shows a count that was
    // read when it was created.
    loop ? openLoopCount(*loop) : _loopForm->object().setActive(false);
  }
}

// For changes of values inside objects that remain: editors keep their objects but show them anew,
// whereas followEditors looks for replaced objects.
void Panel::renewEditors() {
  const Trigger event = window().GetSelectedTrigger();
  if (!event) return;
  // Together with the new baseline, this makes the next edit a step of its own, which does not
  // include the changes made so far.
  _activeActionFlowUpdateCommand.reset();
  _flowEditBaselineRootsJson = Flow::SerializeRoots(event->actionFlowRoots);
  if (const auto editor = window().window_actionEditor; isOpen(editor))
    editor->followChange(editor->editedAction());
  if (const auto editor = window().window_conditionEditor; isOpen(editor)) editor->RebuildForm();
}
