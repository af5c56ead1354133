// InEditor_ActionFlowPanel: adding, moving, copying and deleting nodes.
#include "engine/core/random.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/action_flow/flow_clipboard.h"
#include "game/editor/action_flow/flow_forms.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/action_flow/scenario_commands.h"
#include "game/editor/action_flow/switch_form.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/forms/form_window.h"
#include "game/maps/lists/dropdowns.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/actions/action_catalog.h"
#include "game/scenario/actions/flow_copy.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/context.h"
#include "game/scenario/model/texts.h"

using Flow = QD_ActionFlowSerialization;
using Host = InEditor_UI_ScenarioWindow;
using Panel = InEditor_ActionFlowPanel;
using Queries = QD_ActionFlowQueries;
using Rows = QD_ActionFlowTreeUi;
using Subtree = InEditor_ScenarioFlowClipboard;
using Utility = QD_ActionFlowUtility;

namespace {

// Ends without a full stop because the callers append their own sentence about the change not
// being applied.
std::string tooDeepMessage() {
  return "Слишком глубокая вложенность If/Switch/Loop (максимум " +
         std::to_string(QD_ActionFlowLimits::MaxCompositeAncestorDepth) + " уровней)";
}

// Called after an edit: copies get their own ids, and missing ids are added.
void EnsureFlowIdsRecursive(Panel::Nodes& roots) {
  QD_ActionFlowRepair::RepairRootsInPlace(roots);
  // A leaf's action carries an id separate from its node's. Only an empty one is filled, since an
  // id already in use must keep leading to the same record.
  forEachFlowNode(roots, [](QD_ActionNode& node) {
    if (node.leafAction && node.leafAction->id.empty()) node.leafAction->id = engine::newGuid();
    // Pointers to the two lists avoid copying them. Both are visited whatever the node's kind, and
    // null entries are skipped.
    for (const auto* conditions : {&node.ifConditions, &node.loopWhileConditions})
      for (const auto& condition : *conditions)
        if (condition) CmdEnsureConditionId(*condition);
  });
}

// Meant for blocks, not leaves: whatever is neither If nor Switch is described as a loop, and a
// loop in any mode but Count as While.
std::string DescribeFlowNodeBrief(const QD_ActionNode& node) {
  if (node.kind == QD_ActionNodeKind::If) return "If";
  if (node.kind == QD_ActionNodeKind::Switch) return "Switch";
  // A negative count is shown as zero, so -2 gives "Loop ×0".
  if (node.loopMode == QD_LoopModes::Count)
    return "Loop ×" + std::to_string(std::max(0, node.loopCount));
  return "Loop While (" +
         Rows::SummarizeConditionsShort(node.loopWhileConditions, "never", nullptr) + ")";
}

// --- Defaults of new actions, based on the map ---

void chooseCreature(QD_ActionData& action, const Host& host) {
  // Prefers the creature variable that belongs to the selected event, but uses it only if a Local
  // variable with that id exists. Otherwise the id is emptied and the source becomes the player
  // character, so the new action does not name a missing variable.
  const std::string own = QD_ScenarioEventContext::GetPreferredCreatureVariableIdForTrigger(
      host.GetSelectedTrigger().get());
  const bool isThere = bool(host.GetVariableByScopeAndId(QD_VariableScopes::Local, own));
  action.editCreatureVariableId = isThere ? own : "";
  if (!isThere) action.editCreatureSource = QD_CreatureSelectionSource::PlayerCharacter;
}

void chooseObject(QD_ActionData& action) {
  // Takes the first object the dropdown would offer. On a map without such objects the action
  // keeps the id it was created with.
  const auto objects =
      QD_ScenarioMapObjectDropdown::Build(QD_MapObjectDropdownMode::AllUniqueOnScene, "").ids;
  if (!objects.empty()) action.editObjectUniqueId = objects.front();
}

void chooseVariable(QD_ActionData& action, const Host& host) {
  using Value = QD_ScenarioVariable::ValueTypes;
  // Picks the first variable in the scope the new action already has. If that scope is empty, both
  // the variable and the value stay as created.
  const auto ids = host.GetVariableIdsByScope(action.variableScope);
  if (ids.empty()) return;
  action.variableId = ids.front();
  // The id comes from the list of this same scope, so the lookup is used without a null check. The
  // scope and the list must not be changed separately.
  const auto type = host.GetVariableByScopeAndId(action.variableScope, ids.front())->valueType;
  const auto zones = host.GetSpawnZoneIds();
  // The value has to suit the variable's type: a Bool starts as "false", a CustomZone as the first
  // spawn zone, or empty without zones. Types not named here keep the value from
  // CreateLeafForActionType.
  if (type == Value::Bool) action.value = "false";
  if (type == Value::String || type == Value::Creature || type == Value::Object)
    action.value.clear();
  if (type == Value::CustomZone) action.value = zones.empty() ? "" : zones.front();
}

}  // namespace

// --- Steps of the history ---

void Panel::MutateActionFlowRoots(const Mutator& mutator, const Status& successStatusMessage,
                                  const std::string& failureStatusMessage) {
  // The common path for edits made in code. The mutator changes the live flow in place, so the old
  // state is kept as text, and a false result or too deep nesting brings it back through restore.
  // Only a flow that passes both checks can reach the history.
  const Trigger event = editableTrigger();
  if (!event) return;
  Nodes& roots = event->actionFlowRoots;
  const std::string before = Flow::SerializeRoots(roots);
  if (!mutator(roots)) return restore(*event, before, failureStatusMessage);
  // Runs before the flow is serialized for the history, so new ids belong to the same step as the
  // edit and an undo followed by a redo brings back the same ones.
  EnsureFlowIdsRecursive(roots);
  if (Queries::FlowExceedsMaxNesting(roots))
    return restore(*event, before, tooDeepMessage() + ". Изменение не применено.");
  // An edit that leaves the serialized flow identical adds no step and shows no status. The status
  // is evaluated only here, so it can report what the mutator found out.
  if (Flow::SerializeRoots(roots) != before)
    record(*event, before, successStatusMessage ? successStatusMessage() : "");
}

void Panel::CommitFlowTreeFromUi(const std::string& statusMessage) {
  const Trigger event = editableTrigger();
  if (!event) return;
  // Taken before the rows are parsed, so that restore has the flow as it was before the drag,
  // whatever happens to the nodes afterwards.
  const std::string before = Flow::SerializeRoots(event->actionFlowRoots);
  Nodes roots;
  // Here the rows are the source and the flow follows them, the reverse of
  // RebuildActionFlowTreeUi. A forbidden drop makes parsing fail, and the refresh in restore then
  // rebuilds the rows from the old flow.
  if (!Rows::TryParseRootsFromTree(tv_actionFlowTree->root(), roots))
    return restore(*event, before,
                   "Так перемещать узлы нельзя — действие можно ставить только в корень триггера "
                   "или внутрь Then / Else / body / ветки switch.");
  if (Queries::FlowExceedsMaxNesting(roots))
    return restore(*event, before, tooDeepMessage() + ". Изменение не применено.");
  event->actionFlowRoots = roots;
  record(*event, before, statusMessage);
}

void Panel::restore(QD_TriggerData& trigger, const std::string& json, const std::string& status) {
  // Deserializing replaces the node records, so pointers taken before this call no longer belong
  // to the flow. The refresh must come after it, because the rows are built from the new records.
  Flow::TryDeserializeRoots(json, trigger.actionFlowRoots);
  RefreshActionFlowPanelVisibility();
  if (!status.empty()) window().SetStatus(status);
}

// Adds a step for an edit that was already made.
void Panel::record(const QD_TriggerData& trigger, const std::string& beforeJson,
                   const std::string& status) {
  // The step holds the whole flow before and after as text, not the single change, so undoing it
  // does not depend on what kind of edit it was. The trigger must already contain the new flow
  // when this is called.
  window().ExecuteScenarioCommand(std::make_unique<ScenarioCmd_ApplyActionFlowSnapshot>(
                                      window().Scenario_GetMap(), trigger.id, beforeJson,
                                      Flow::SerializeRoots(trigger.actionFlowRoots), afterStep()),
                                  status, !status.empty());
}

Panel::Action Panel::afterStep() {
  // The history can keep this callback longer than the panel exists, so it holds a reference that
  // is tested first instead of a plain this.
  return [panel = engine::Ref(this)] {
    if (!panel) return;
    // The baseline is renewed before the refresh. Otherwise the open editors would compare with
    // the flow from before this step and could take the difference for a new edit.
    if (const Trigger event = panel->window().GetSelectedTrigger())
      panel->_flowEditBaselineRootsJson = Flow::SerializeRoots(event->actionFlowRoots);
    panel->window().RefreshScenarioUiAfterCommand();
  };
}

// --- New nodes, added at the end of the flow ---

Panel::Form Panel::addForm() {
  // Without a selected event nothing can be added. The hint to select one appears only if the
  // scenario can be edited at all, as selecting would not help otherwise.
  const Trigger event = editableTrigger();
  if (!event) {
    if (window().CanEditScenario()) window().SetStatus("Сначала выбери событие");
    return {};
  }
  Form& form = _actionFlowAddNodeFormInstance;
  // The form is created from its prefab on first use and then reused by both add buttons, which
  // fill it with their own rows.
  if (!form && _actionFlowAddNodeFormPrefab) form = make(_actionFlowAddNodeFormPrefab);
  if (!form)
    window().SetStatus(
        "Назначь префаб _actionFlowAddNodeFormPrefab (InEditor_UI_DynamicEditorFormWindow, как у "
        "переменных сценария).");
  else
    window().OpenSubWindow(form);
  // Remembers the event the form was opened for. RefreshActionFlowPanelVisibility dismisses the
  // form once another event is selected, so a choice cannot end up in the wrong flow.
  _actionFlowAddNodeFormContextTriggerId = event->id;
  return form;
}

Panel::Form Panel::make(const Form& prefab) {
  // The new object becomes a child of the panel's object and is switched off at once. Whoever
  // needs the form has to open it.
  const auto root = engine::spawn(engine::Ref(&prefab->object()), engine::Ref(&object()));
  root->setActive(false);
  return root->get<InEditor_UI_DynamicEditorFormWindow>();
}

void Panel::DismissActionFlowAddNodeFormIfAny() {
  // Hides the form but keeps the instance for the next addForm. Emptying the id marks that it
  // belongs to no event.
  _actionFlowAddNodeFormContextTriggerId.clear();
  if (_actionFlowAddNodeFormInstance) _actionFlowAddNodeFormInstance->object().setActive(false);
}

void Panel::Btn_ActionFlowAddLeaf() {
  const Form form = addForm();
  if (!form) return;
  QD_ActionFlowAddLeafFormUi::Show(*form, [this](QD_ActionData::ActionTypes type) {
    using enum QD_ActionData::ActionTypes;
    // The defaults are filled in while the leaf is still outside the flow, so adding the action
    // and choosing its target make one step of the history.
    const Node leaf = Rows::CreateLeafForActionType(type);
    if (type == EditCreature) chooseCreature(*leaf->leafAction, window());
    if (type == EditObject) chooseObject(*leaf->leafAction);
    if (type == VariableOperation) chooseVariable(*leaf->leafAction, window());
    append(leaf, "Добавлено действие: " + QD_ScenarioActionCatalog::GetDisplayName(type));
  });
}

void Panel::Btn_ActionFlowShowAddNodeForm() {
  const Form form = addForm();
  if (!form) return;
  QD_ActionFlowAddNodeFormUi::Show(*form, [this](QD_ActionFlowAddNodeChoice choice) {
    switch (choice) {
      case QD_ActionFlowAddNodeChoice::If:
        return append(Rows::CreateIfNode(), "Добавлен If");
      case QD_ActionFlowAddNodeChoice::Switch: {
        const Node node = Rows::CreateSwitchNode();
        // Done before append for the same reason: the chosen variable is part of the step that
        // adds the Switch.
        InEditor_FlowSwitchForm::TryInitializeEmptySwitchVariable(window(), *node);
        return append(node, "Добавлен Switch");
      }
      case QD_ActionFlowAddNodeChoice::LoopCount:
        // A new counted loop runs its body once until the count is edited.
        return append(Rows::CreateLoopCountNode(1), "Добавлен Loop (×N)");
      case QD_ActionFlowAddNodeChoice::LoopWhile:
        return append(Rows::CreateLoopWhileNode(), "Добавлен Loop While");
    }
  });
}

void Panel::append(const Node& node, const std::string& status) {
  // Capturing by reference is enough, as MutateActionFlowRoots calls the mutator and the status
  // function before it returns.
  const auto add = [&](Nodes& roots) {
    roots.push_back(node);
    return true;
  };
  MutateActionFlowRoots(
      add, [&] { return status; }, "");
  // Read only after the edit, when the rows have been rebuilt. The new node was added at the end
  // of the roots, so its row is the last one at the top level.
  const auto& rows = tv_actionFlowTree->root().children();
  if (!rows.empty()) tv_actionFlowTree->show(*rows.back());
}

// --- Copying ---

void Panel::PasteFlowSubtreeAfterSibling(const Node& afterThis) {
  const auto paste = [&](Nodes& roots) {
    // The copy is made inside the mutator, so an unusable clipboard counts as a failed edit: a
    // null copy gives false, and the flow is restored with the failure text.
    const Node copy = Subtree::PasteFreshSubtree();
    return copy && Utility::TryInsertAfter(roots, afterThis, copy);
  };
  MutateActionFlowRoots(
      paste, [] { return "Вставка узла дерева действий"; },
      "Не удалось вставить: узел‑якорь не найден в дереве или буфер повреждён.");
}

void Panel::PasteFlowSubtreeAtRootEnd() {
  const auto paste = [&](Nodes& roots) {
    // Needs no anchor node, so only a null copy can make this fail.
    const Node copy = Subtree::PasteFreshSubtree();
    if (copy) roots.push_back(copy);
    return bool(copy);
  };
  MutateActionFlowRoots(
      paste, [] { return "Вставка узла дерева действий"; },
      "Не удалось вставить: узел‑якорь не найден в дереве или буфер повреждён.");
}

void Panel::DuplicateFlowSubtree(const Node& node) {
  const auto duplicate = [&](Nodes& roots) {
    // The clone is inserted right behind its original. Its ids are not handled here, because
    // EnsureFlowIdsRecursive gives copies their own before the step is recorded.
    const Node copy = Flow::CloneSubtree(node);
    return copy && Utility::TryInsertAfter(roots, node, copy);
  };
  MutateActionFlowRoots(
      duplicate, [] { return "Дублирование узла дерева действий"; },
      "Не удалось вставить копию: узел‑якорь не найден в дереве.");
}

// --- Deleting ---

static constexpr char subtreeDeleted[] = "Узел удалён из дерева действий",
                      subtreeNotFound[] = "Не удалось удалить узел — он не найден в дереве.";

void Panel::RequestDeleteFlowSubtree(const Node& target) {
  // A block without actions inside loses little and is deleted at once, for example an If with
  // empty branches.
  if (Utility::FlowCompositeContainsOperationalActions(target)) return askToDelete(*target);
  deleteNode(target->id, subtreeDeleted, subtreeNotFound);
}

void Panel::askToDelete(const QD_ActionNode& block) {
  // The popup stays open while the flow may change, so the callback keeps a copy of the id and not
  // the node. After an undo the same block is a different record, and deleteNode finds it by that
  // id.
  ask("Удалить «" + QD_ScenarioLogicFormatting::withoutTags(DescribeFlowNodeBrief(block)) +
          "»?\nУдалится весь поддеревь (ветки If/Switch/Loop со всем содержимым).",
      "Удалить",
      "Нужно окно подтверждения (confirmPopup) для удаления ветки со вложенными действиями.",
      [this, id = block.id] { deleteNode(id, subtreeDeleted, subtreeNotFound); });
}

void Panel::deleteNode(const std::string& id, const std::string& successStatusMessage,
                       const std::string& failureStatusMessage) {
  // Looks the node up in the current roots at the moment of deletion. The id can be a reference
  // into the node being removed, so it must not be read after the mutator has run.
  const auto remove = [&](Nodes& roots) {
    return Utility::RemoveNodeFromFlowRoots(roots, Queries::FindFlowNodeById(roots, id));
  };
  MutateActionFlowRoots(
      remove, [&] { return successStatusMessage; }, failureStatusMessage);
}

void Panel::ask(const std::string& question, const std::string& confirmText,
                const std::string& statusWithoutPopup, const Action& onConfirm) {
  // Without a popup nothing is deleted: the status explains why, and onConfirm is not called.
  // Cancelling has no callback either, so the flow stays as it is.
  if (!window().EnsureConfirmPopupReady()) return window().SetStatus(statusWithoutPopup);
  window().confirmPopup->Show(question, confirmText, "Отмена", onConfirm, {},
                              InEditor_ConfirmPopupStyle::DestructiveConfirm);
}
