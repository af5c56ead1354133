/*
 * Keeps the tree widget in step with the selected event's flow and turns clicks, drags, buttons
 * and menus into calls of the editing methods. The rows are rebuilt from the flow on each refresh,
 * and their tags lead back to the nodes, or to the owner for rows that only stand for a branch.
 * Expansion and selection are carried over a rebuild by text keys, because the rows themselves do
 * not last. After a drag the direction is reversed: the moved rows are read back into the flow.
 */
#include "game/editor/action_flow/flow_panel.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/action_flow/drag_rules.h"
#include "game/editor/action_flow/flow_clipboard.h"
#include "game/editor/action_flow/switch_form.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/form_window.h"
#include "game/editor/forms/scenario_menu.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/texts.h"

COMPONENT(InEditor_ActionFlowPanel, actionFlowPanelRoot, tv_actionFlowTree, icon_flowLeaf,
          icon_flowComposite, _actionFlowAddNodeFormPrefab, _actionFlowSwitchFormPrefab,
          Btn_ActionFlowAddLeaf, Btn_ActionFlowShowAddNodeForm, Btn_ActionFlowDeleteSelected,
          Btn_ActionFlowOpenLeafEditor, Btn_ActionFlowEditIfCondition)
COMPONENT(InEditor_ActionFlowTreeBackgroundContextMenuTrigger)

using Panel = InEditor_ActionFlowPanel;
using BackgroundTrigger = InEditor_ActionFlowTreeBackgroundContextMenuTrigger;
using Branches = InEditor_ScenarioFlowSwitchCaseClipboard;
using Item = InEditor_WidgetsContextMenuItems;
using Kind = QD_ActionFlowTreeRowKind;
using Rows = QD_ActionFlowTreeUi;
using Rules = QD_ActionFlowDragRules;
using Subtree = InEditor_ScenarioFlowClipboard;
using engine::TreeNode;

namespace {

// Null for a row without a tag, so callers have to test it.
const QD_ActionFlowTreeTag* tagOf(const TreeNode& row) { return row.tagAs<QD_ActionFlowTreeTag>(); }

// Builds a text that identifies a row across rebuilds. Rows without a tag all get the empty text,
// which therefore must not be used for matching.
std::string keyOf(const TreeNode& row) {
  const auto* tag = tagOf(row);
  return tag ? Rows::BuildExpansionKey(*tag) : "";
}

}  // namespace

// Defined here because _switchForm is a unique_ptr to a class that the header only declares;
// destroying it needs the full type from switch_form.h.
Panel::InEditor_ActionFlowPanel() = default;
Panel::~InEditor_ActionFlowPanel() = default;

void Panel::created() {
  auto& tree = *tv_actionFlowTree;
  tree.onClicked.add(this, &Panel::OnActionFlowTreePointerClick);
  // Selecting a row opens its editor. Rows for a branch, such as Then or case, have no flowNode
  // and open nothing.
  tree.onSelected.add(this, [this](const Row& row) {
    if (const Tag* tag = tagOf(row); tag && tag->flowNode) OpenFlowTreeNodeForEdit(tag->flowNode);
  });
  // The widget has already moved the row when this arrives, so the details of the drop are not
  // needed: the whole tree is read back.
  tree.onDropped.add(this, [this](const engine::TreeView::Drop&) {
    CommitFlowTreeFromUi("Порядок действий (дерево) обновлён");
  });
  tree.get<BackgroundTrigger>()->Configure(
      [this](const engine::PointerEvent& event) { OnActionFlowTreeBackgroundPointerClick(event); });
}

InEditor_UI_ScenarioWindow& Panel::window() const { return *get<InEditor_UI_ScenarioWindow>(); }

Panel::Trigger Panel::editableTrigger() const {
  // Combines two conditions, so editing methods can use a null result as their only guard.
  return window().CanEditScenario() ? window().GetSelectedTrigger() : nullptr;
}

Panel::Node Panel::findNode(const std::string& id) const {
  // Works with the selected event even if it cannot be edited. Use it to get a node again after an
  // undo instead of keeping the old pointer.
  const Trigger event = window().GetSelectedTrigger();
  return event ? QD_ActionFlowQueries::FindFlowNodeById(event->actionFlowRoots, id) : nullptr;
}

// --- Rows ---

void Panel::RefreshActionFlowPanelVisibility() {
  const Trigger event = window().GetSelectedTrigger();
  actionFlowPanelRoot->setActive(bool(event));
  // An add form opened for another event is dismissed before the rows change. After an edit of the
  // same event the ids match and the form stays.
  if (!event || _actionFlowAddNodeFormContextTriggerId != event->id)
    DismissActionFlowAddNodeFormIfAny();
  // The order matters: rebuilding also repairs the flow, so the open editors look for their nodes
  // in the repaired one. They are called without an event too, so that they can close.
  if (event) RebuildActionFlowTreeUi();
  followEditors();
}

void Panel::RebuildActionFlowTreeUi() {
  // Requires a selected event, which the caller has checked.
  const Trigger event = window().GetSelectedTrigger();
  auto& tree = *tv_actionFlowTree;
  auto& open = _actionFlowTreeExpandedByTriggerId[event->id];
  // Expansion and the key of the selected row are saved first, because the rebuild below replaces
  // the rows they are read from. The map is kept per event id, so each event has its own expanded
  // rows.
  Rows::CaptureExpansionState(tree.root(), open);
  const auto selected = tree.selected();
  const std::string key = selected.empty() ? "" : keyOf(*selected.front());

  // Must come before the rows are built, as their tags refer to the nodes of the flow.
  QD_ActionFlowRepair::RepairRootsInPlace(event->actionFlowRoots);
  const auto context =
      Rows::Context::ForMapAndTrigger(window().Scenario_GetMap().get(), event.get());
  Rows::RebuildObservableList(event->actionFlowRoots, tree.root(), icon_flowLeaf,
                              icon_flowComposite, &context, &open);
  tree.refresh();
  // Finds the row with the same key as before. Without the test for an empty key, having had no
  // selection would match the first row without a tag.
  Row* again = tree.root().find([&](const Row& row) { return !key.empty() && keyOf(row) == key; });
  // If the selected node has been deleted, nothing is selected instead of some neighbour.
  again ? tree.select(*again) : tree.deselect();
}

void Panel::OpenFlowSwitchBranchInTree(const std::string& switchId, int caseIndex) {
  auto& tree = *tv_actionFlowTree;
  // A negative index sets the last argument, which asks for Default: -1 gives true, 0 gives false
  // and means the first case.
  Row* branch =
      Rows::FindSwitchBranchSlotTreeNode(tree.root(), findNode(switchId), caseIndex, caseIndex < 0);
  if (!branch) return;
  branch->isExpanded = true;
  tree.show(*branch);
  tree.select(*branch);
}

const Panel::Tag* Panel::selectedTag() const {
  // Also null if the selected row has no tag. The tag belongs to the row, so it must not be used
  // after a rebuild.
  const auto selected = tv_actionFlowTree->selected();
  return selected.empty() ? nullptr : tagOf(*selected.front());
}

// --- Buttons ---

void Panel::Btn_ActionFlowDeleteSelected() {
  if (!editableTrigger()) return;
  const Tag* tag = selectedTag();
  if (!tag) return window().SetStatus("Выбери узел в дереве действий");
  if (!tag->flowNode)
    return window().SetStatus(
        "Удалять можно только узлы If/Switch/Loop/действие, не строки Then/Else/case.");
  // Passes an empty failure text, so nothing is shown if the node is no longer found.
  deleteNode(tag->flowNode->id, "Узел удалён из дерева", "");
}

void Panel::Btn_ActionFlowOpenLeafEditor() {
  if (!window().CanEditScenario()) return;
  const Tag* tag = selectedTag();
  if (!tag) return window().SetStatus("Выбери лист действия в дереве");
  if (!Rules::IsLeafFlowRow(tag))
    return window().SetStatus("Выбери конечное действие (лист), не If/Switch/Loop.");
  OpenFlowTreeNodeForEdit(tag->flowNode);
}

void Panel::Btn_ActionFlowEditIfCondition() {
  if (!window().CanEditScenario()) return;
  const Tag* tag = selectedTag();
  if (!tag) return window().SetStatus("Выбери узел If в дереве");
  // Rows for a branch have a null flowNode, so this is tested before the kind.
  if (!tag->flowNode || tag->flowNode->kind != QD_ActionNodeKind::If)
    return window().SetStatus("Редактируется условие только у узла If.");
  OpenFlowTreeNodeForEdit(tag->flowNode);
}

// --- Menus ---

bool BackgroundTrigger::pointerClicked(const engine::PointerEvent& eventData) {
  // Button 1 is the right one. Other buttons, and any click before Configure, are returned as not
  // handled.
  if (eventData.button != 1 || !_onRightClick) return false;
  _onRightClick(eventData);
  return true;
}

void Panel::OnActionFlowTreePointerClick(Row& row, const engine::PointerEvent& eventData) {
  const Tag* tag = tagOf(row);
  if (eventData.button != 1 || !tag || !window().CanEditScenario()) return;
  // Selects the clicked row first, so the menu and the highlighted row refer to the same node.
  tv_actionFlowTree->select(row);
  if (tag->flowNode)
    return showMenu(eventData, [this, node = tag->flowNode](Items& items) {
      PopulateActionFlowTreeContextMenu(items, node);
    });
  // A row without a node stands for a branch. Only the slots of a Switch have a menu; for other
  // branch rows, such as Then and Else, nothing opens.
  const Node owner = tag->slotOwner;
  if (tag->rowKind == Kind::SwitchDefaultSlot)
    showMenu(eventData,
             [=, this](Items& items) { PopulateSwitchDefaultSlotContextMenu(items, owner); });
  if (tag->rowKind == Kind::SwitchCaseSlot)
    showMenu(eventData, [=, this, block = tag->switchCaseBlock](Items& items) {
      // The tag names the block, not its position, so the index is worked out from the owner's
      // list. The third block gives 2, which the menu shows as case 3.
      const int index =
          int(std::ranges::find(owner->switchCases, block) - owner->switchCases.begin());
      PopulateSwitchCaseSlotContextMenu(items, owner, index);
    });
}

void Panel::OnActionFlowTreeBackgroundPointerClick(const engine::PointerEvent& eventData) {
  // The only entry is pasting, so without a copied subtree no menu opens at all.
  if (!editableTrigger() || !Subtree::HasContent()) return;
  tv_actionFlowTree->deselect();
  showMenu(eventData, [this](Items& items) {
    items = {Item::Clickable("Вставить…", [this] { PasteFlowSubtreeAtRootEnd(); })};
  });
}

void Panel::showMenu(const engine::PointerEvent& eventData,
                     const std::function<void(Items&)>& populate) {
  // Without a presenter in the window the click has no effect.
  if (const auto presenter = window()._scenarioContextMenuPresenter)
    presenter->TryShow(eventData, tv_actionFlowTree->object().getInParents<engine::Canvas>(),
                       populate);
}

void Panel::PopulateActionFlowTreeContextMenu(Items& items, const Node& node) {
  // The default capture copies the shared pointer behind the reference, so the entries keep the
  // node alive even if the tree is rebuilt while the menu is open.
  const auto copy = [=, this] {
    Subtree::CopyFrom(node);
    window().SetStatus("Поддерево действий скопировано.");
  };
  items = {
      Item::Clickable("Открыть / Изменить", [=, this] { OpenFlowTreeNodeForEdit(node); }),
      Item::Delimiter(),
      Item::Clickable("Копировать поддерево", copy),
      Item::Clickable(
          "Вставить после этого узла…", [=, this] { PasteFlowSubtreeAfterSibling(node); },
          Subtree::HasContent()),
      Item::Delimiter(),
      Item::Clickable("Дублировать узел со всеми вложениями",
                      [=, this] { DuplicateFlowSubtree(node); }),
      Item::Delimiter(),
      Item::Destructive("Удалить…", [=, this] { RequestDeleteFlowSubtree(node); }),
  };
}

void Panel::PopulateSwitchCaseSlotContextMenu(Items& items, const Node& switchNode, int caseIndex) {
  // Entries that change the flow keep the id and look the Switch up again when chosen. Only
  // copying reads from the node held by the menu.
  const std::string id = switchNode->id;
  const auto copy = [=, this] {
    Branches::CopyCaseBlock(switchNode->switchCases[std::size_t(caseIndex)]);
    window().SetStatus("Ветка case скопирована.");
  };
  const auto remove = [=, this] {
    RequestDeleteFlowSwitchCase(id, caseIndex, "Switch: удалить case",
                                "Не удалось удалить case — Switch не найден в дереве.");
  };
  // Indexes count from 0 and labels from 1. Pasting is disabled if the clipboard holds a Default
  // branch, which has no case value to insert as a case.
  items = {
      Item::Clickable("Раскрыть ветку case " + std::to_string(caseIndex + 1),
                      [=, this] { OpenFlowSwitchBranchInTree(id, caseIndex); }),
      Item::Delimiter(),
      Item::Clickable("Копировать ветку case", copy),
      Item::Clickable(
          "Вставить case после этой ветки…",
          [=, this] { PasteFlowSwitchCaseAfterCaseSlot(id, caseIndex); },
          Branches::HasContent() && !Branches::IsDefaultBranchCopy()),
      Item::Delimiter(),
      Item::Clickable("Дублировать case со всеми действиями",
                      [=, this] { DuplicateFlowSwitchCase(id, caseIndex); }),
      Item::Delimiter(),
      Item::Destructive("Удалить case…", remove),
  };
}

void Panel::PopulateSwitchDefaultSlotContextMenu(Items& items, const Node& switchNode) {
  const std::string id = switchNode->id;
  const auto copy = [=, this] {
    Branches::CopyDefaultBranch(switchNode->switchDefaultChildren);
    window().SetStatus("Ветка default скопирована.");
  };
  // One paste entry serves both kinds of copy, and its label tells which applies: actions from a
  // copied Default, or a copied case added at the end. Index -1 in the first entry means Default.
  items = {
      Item::Clickable("Раскрыть ветку default", [=, this] { OpenFlowSwitchBranchInTree(id, -1); }),
      Item::Delimiter(),
      Item::Clickable("Копировать ветку default", copy),
      Item::Clickable(
          Branches::IsDefaultBranchCopy() ? "Вставить действия default из буфера…"
                                          : "Добавить case в конец из буфера…",
          [=, this] { PasteFlowSwitchBranchAfterDefaultSlot(id); }, Branches::HasContent()),
      Item::Delimiter(),
      Item::Destructive("Очистить default…",
                        [=, this] { RequestClearFlowSwitchDefaultBranch(id); }),
  };
}
