#include "game/editor/events/events_tree.h"

#include <algorithm>
#include <set>

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/canvas.h"
#include "engine/ui/double_press.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/colour_dialog.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/events/event_details.h"
#include "game/editor/events/event_row.h"
#include "game/editor/events/marks.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/model/texts.h"

COMPONENT(InEditor_ScenarioEventsTree, tv_eventsGlobalList, if_eventsSearch, icon_eventNode,
          icon_folderNode, Btn_CreateEvent, Btn_CreateFolder, Btn_DeleteSelectedEvent,
          Btn_PickScenarioTreeListColor)

using engine::Colour;
using engine::TreeNode;
using Kind = QD_EventTreeNodeKind;
using Marks = QD_ScenarioEditorValidationUi;
using Tag = QD_EventTreeNodeTag;
using Tree = InEditor_ScenarioEventsTree;
using Trigger = std::shared_ptr<QD_TriggerData>;

// --- Nodes in the map's data ---

namespace {

// The position of a node in the tree, from where it can be removed or replaced.
struct Place {
  Tree::Nodes* list = nullptr;  // null if not found
  std::size_t index = 0;

  Tree::Node node() const { return list ? (*list)[index] : nullptr; }
  void replace(const Tree::Nodes& nodes) const {
    const auto at = list->erase(list->begin() + std::ptrdiff_t(index));
    list->insert(at, nodes.begin(), nodes.end());
  }
};

Place find(Tree::Nodes& nodes, const std::function<bool(const QD_ScenarioTreeNode&)>& fits) {
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    if (!nodes[i]) continue;
    if (fits(*nodes[i])) return {&nodes, i};
    if (const Place below = find(nodes[i]->children, fits); below.list) return below;
  }
  return {};
}

Place FindScenarioTreeNodeById(Tree::Nodes& nodes, const std::string& nodeId) {
  if (nodeId.empty()) return {};
  return find(nodes, [&](const auto& node) { return node.id == nodeId; });
}

Place FindScenarioEventNodeByTriggerId(Tree::Nodes& nodes, const std::string& triggerId) {
  if (triggerId.empty()) return {};
  return find(nodes,
              [&](const auto& node) { return !node.isFolder && node.triggerId == triggerId; });
}

void CollectTreeTriggerIds(const Tree::Nodes& nodes, std::set<std::string>& output) {
  for (const Tree::Node& node : nodes) {
    if (!node) continue;
    if (node->isFolder)
      CollectTreeTriggerIds(node->children, output);
    else
      output.insert(node->triggerId);
  }
}

Tree::Node CreateEventTreeDataNode(const QD_TriggerData& trigger) {
  auto node = std::make_shared<QD_ScenarioTreeNode>();
  node->title = trigger.title.empty() ? "Событие" : trigger.title;
  node->triggerId = trigger.id;
  return node;
}

// Prepares a title for questions about an event or folder.
std::string SanitizeScenarioDialogSnippet(const std::string& raw,
                                          const std::string& fallbackWhenEmpty) {
  constexpr std::size_t most = 96;
  const std::string plain = QD_ScenarioLogicFormatting::withoutTags(raw);
  const std::u32string letters = engine::texts::characters(plain);
  if (letters.empty()) return inPlayersLanguage(fallbackWhenEmpty);
  return letters.size() <= most ? Tree::shownTitle(plain)
                                : engine::texts::fromCharacters(letters.substr(0, most)) + "…";
}

}  // namespace

std::string Tree::NormalizeFolderTitle(const std::string& rawTitle) {
  constexpr std::string_view sign = "📁";
  std::string title = QD_ScenarioLogicFormatting::withoutTags(rawTitle);
  for (std::size_t at = 0; (at = title.find(sign)) != title.npos;) title.erase(at, sign.size());
  title = engine::texts::trimmed(title);
  return shownTitle(title.empty() ? "Папка" : title);
}

// Only titles given by the editor, such as "Событие 3", are translated.
std::string Tree::shownTitle(const std::string& title) {
  for (const std::string_view word : {"Событие", "Папка"})
    if (title.starts_with(word) &&
        title.find_first_not_of(" 0123456789", word.size()) == title.npos)
      return inPlayersLanguage(title);
  return title;
}

Colour Tree::NormalizeTreeLabelColorStored(Colour colour) {
  if (colour.a <= 0.001f) return {};
  const auto limited = [](float channel) { return std::clamp(channel, 0.f, 1.f); };
  return {limited(colour.r), limited(colour.g), limited(colour.b), 1};
}

// --- Rows ---

InEditor_UI_ScenarioWindow& Tree::window() const { return *get<InEditor_UI_ScenarioWindow>(); }

QD_ScenarioData& Tree::scenario() const { return window().Scenario_GetMap()->scenarioData; }

void Tree::created() {
  tv_eventsGlobalList->onSelected.add(this, &Tree::OnEventsTreeNodeSelected);
  tv_eventsGlobalList->onDropped.add(
      this, [this](const engine::TreeView::Drop& drop) { OnEventsTreeNodeDropped(*drop.node); });
  tv_eventsGlobalList->onToggled.add(this, [](const Row& row) {
    if (const auto* tag = row.tagAs<Tag>()) tag->node->isExpanded = row.isExpanded;
  });
  if_eventsSearch->onEdited.add(this, [this](const std::string&) { ApplyEventsSearchFilter(); });
}

void Tree::RefreshEventsList() {
  window().RefreshScenarioValidationState();
  Row& rows = tv_eventsGlobalList->root();
  rows.clear();
  if (window().Scenario_GetMap()) {
    EnsureScenarioEventTreeData();
    BuildRuntimeTreeNodesFromData(scenario().eventTree, rows);
  }
  ApplyEventsSearchFilter();
  TrySelectTreeNodeAfterRefresh();
}

// Makes sure that all events have unique ids and are in the tree.
void Tree::EnsureScenarioEventTreeData() {
  Nodes& tree = scenario().eventTree;
  QD_ScenarioData::RepairEventTreeFolderSemantics(tree);
  std::set<std::string> inTree, ids = {""};
  CollectTreeTriggerIds(tree, inTree);
  for (const Trigger& trigger : scenario().triggers) {
    if (!trigger) continue;
    if (!ids.insert(trigger->id).second) trigger->id = engine::newGuid();
    if (!inTree.contains(trigger->id)) tree.push_back(CreateEventTreeDataNode(*trigger));
  }
}

void Tree::BuildRuntimeTreeNodesFromData(const Nodes& source, Row& target) const {
  const std::string allOff = scenario().enabled ? "" : inPlayersLanguage("[СЦЕНАРИЙ OFF]") + " ";
  for (const Node& node : source) {
    if (!node) continue;
    if (node->isFolder) {
      Row& row = target.add(NormalizeFolderTitle(node->title), icon_folderNode);
      row.tag = Tag{Kind::Folder, node, NormalizeTreeLabelColorStored(node->treeLabelColor)};
      row.isExpanded = node->isExpanded;
      BuildRuntimeTreeNodesFromData(node->children, row);
      continue;
    }
    const int index = window().GetTriggerIndexById(node->triggerId);
    if (index < 0) continue;
    const QD_TriggerData& trigger = *scenario().triggers[std::size_t(index)];
    const std::string title =
        trigger.title.empty() ? "Событие " + std::to_string(index + 1) : trigger.title;
    const char* const off =
        trigger.enabled ? "" : InEditor_UI_ScenarioTreeViewComponent::disabledPrefix;
    Row& row = target.add(allOff + off + shownTitle(title), icon_eventNode);
    row.tag = Tag{
        Kind::Event, node, NormalizeTreeLabelColorStored(trigger.treeLabelColor),
        Marks::HasValidationErrorForTrigger(window().scenarioValidationReport(), index, &trigger)};
  }
}

void Tree::TrySelectTreeNodeAfterRefresh() {
  const Trigger trigger = window().GetSelectedTrigger();
  const auto isShown = [this](const TreeNode& row) {
    return tv_eventsGlobalList->indexOf(row) >= 0;
  };
  const auto isSelected = [&](const TreeNode& row) {
    const auto& node = row.tagAs<Tag>()->node;
    return trigger ? node->triggerId == trigger->id : node->id == _selectedFolderId;
  };
  Row* const selected = tv_eventsGlobalList->root().find(isSelected);
  selected&& isShown(*selected) ? tv_eventsGlobalList->select(*selected)
                                : tv_eventsGlobalList->deselect();
}

void Tree::showSelectedRow() {
  for (const auto& row : tv_eventsGlobalList->selected()) tv_eventsGlobalList->show(*row);
}

// --- Search ---

namespace {

// Returns whether any row is still visible.
bool FilterTreeNodesRecursive(const TreeNode& parent, const std::string& query) {
  bool any = false;
  for (const auto& row : parent.children()) {
    const bool matchesBelow = FilterTreeNodesRecursive(*row, query);
    row->isVisible = matchesBelow || engine::texts::lower(row->name).find(query) != query.npos;
    any |= row->isVisible;
  }
  return any;
}

}  // namespace

void Tree::ApplyEventsSearchFilter() {
  const std::string query(engine::texts::trimmed(if_eventsSearch->text()));
  FilterTreeNodesRecursive(tv_eventsGlobalList->root(), engine::texts::lower(query));
  tv_eventsGlobalList->refresh();
}

// --- Selection ---

Tree::Node Tree::GetSelectedFolderDataNode() const {
  if (!window().Scenario_GetMap() || window().GetSelectedTrigger()) return {};
  const Node node = FindScenarioTreeNodeById(scenario().eventTree, _selectedFolderId).node();
  return node && node->isFolder ? node : nullptr;
}

void Tree::OnEventsTreeNodeSelected(Row& row) {
  const Node node = row.tagAs<Tag>()->node;
  if (!node->isFolder)
    return window().SelectTriggerByIndex(window().GetTriggerIndexById(node->triggerId));
  selectFolder(*node);
  refresh("Выбрана папка");
}

void Tree::selectFolder(const QD_ScenarioTreeNode& folder) {
  _selectedFolderId = folder.id;
  window().deselectTrigger();
}

void Tree::refresh(const std::string& status) {
  window().RefreshScenarioUiAfterCommand();
  window().SetStatus(status);
}

// --- New events and folders ---

void Tree::Btn_CreateEvent() {
  constexpr double rest = engine::DoublePress::slowestInList;  // so a double click creates only one
  if (engine::time::unscaledNow() < _nextCreateEventAllowedAtUnscaledTime) return;
  if (!window().CanEditScenario()) return;
  _nextCreateEventAllowedAtUnscaledTime = engine::time::unscaledNow() + rest;
  auto& triggers = scenario().triggers;
  const auto trigger = std::make_shared<QD_TriggerData>();
  trigger->title = inPlayersLanguage("Событие " + std::to_string(triggers.size() + 1));
  triggers.push_back(trigger);
  if_eventsSearch->setSilent("");  // otherwise, the search could hide it
  window().SelectTriggerByIndex(int(triggers.size()) - 1);
  showSelectedRow();
  window().SetStatus("Событие создано");
}

void Tree::Btn_CreateFolder() {
  if (!window().CanEditScenario()) return;
  Nodes& tree = scenario().eventTree;
  const auto folder = std::make_shared<QD_ScenarioTreeNode>();
  folder->title = inPlayersLanguage("Папка " + std::to_string(tree.size() + 1));
  folder->isFolder = true;
  tree.push_back(folder);
  if_eventsSearch->setSilent("");
  selectFolder(*folder);
  refresh("Папка создана");
  showSelectedRow();
}

// --- Deleting ---

void Tree::Btn_DeleteSelectedEvent() {
  if (!window().CanEditScenario()) return;
  const auto ask = [this](const std::string& question, const std::function<void()>& onConfirm) {
    window().confirmPopup->Show(question, "Удалить", "Отмена", onConfirm, {},
                                InEditor_ConfirmPopupStyle::DestructiveConfirm);
  };
  if (const Node folder = GetSelectedFolderDataNode())
    return ask("Удалить папку «" + SanitizeScenarioDialogSnippet(folder->title, "Папка") +
                   "»?\nВложенные элементы останутся в дереве и поднимутся на уровень выше.",
               [this, id = folder->id] { ExecuteDeleteFolderById(id); });
  if (const Trigger trigger = window().GetSelectedTrigger())
    return ask(
        "Удалить Событие «" + SanitizeScenarioDialogSnippet(trigger->title, "Событие") + "»?",
        [this, id = trigger->id, index = window().selectedTriggerIndex()] {
          ExecuteDeleteTriggerAtSnapshot(id, index);
        });
  window().SetStatus("Событие не выбрано");
}

void Tree::ExecuteDeleteFolderById(const std::string& folderId) {
  if (!window().CanEditScenario()) return;
  const Place place = FindScenarioTreeNodeById(scenario().eventTree, folderId);
  if (!place.list) return window().SetStatus("Не удалось удалить папку");
  place.replace(Nodes(place.node()->children));
  _selectedFolderId.clear();
  refresh("Папка удалена");
}

void Tree::ExecuteDeleteTriggerAtSnapshot(const std::string& triggerIdExpected,
                                          int indexWhenConfirmed) {
  if (!window().CanEditScenario()) return;
  auto& triggers = scenario().triggers;
  const auto index = std::size_t(indexWhenConfirmed);
  if (index >= triggers.size()) return window().SetStatus("Не удалось удалить событие");
  if (!triggers[index] || triggers[index]->id != triggerIdExpected)
    return window().SetStatus("Выбор изменился — удаление отменено");
  triggers.erase(triggers.begin() + indexWhenConfirmed);
  const Place place = FindScenarioEventNodeByTriggerId(scenario().eventTree, triggerIdExpected);
  if (place.list) place.replace({});
  window().SelectTriggerByIndex(indexWhenConfirmed);
  window().setStatusUnlessWrong("Событие удалено");
}

// --- Dragging ---

namespace {

Tree::Nodes ConvertRuntimeNodesToData(const TreeNode& parent) {
  Tree::Nodes nodes;
  for (const auto& row : parent.children()) {
    nodes.push_back(row->tagAs<Tag>()->node);
    nodes.back()->children = ConvertRuntimeNodesToData(*row);
    nodes.back()->isExpanded = row->isExpanded;  // dropping something on a folder opens it
  }
  return nodes;
}

void AppendEventTriggerIdsFromNodes(const Tree::Nodes& nodes, std::vector<std::string>& output) {
  for (const Tree::Node& node : nodes) {
    if (!node->isFolder) output.push_back(node->triggerId);
    AppendEventTriggerIdsFromNodes(node->children, output);
  }
}

}  // namespace

void Tree::OnEventsTreeNodeDropped(Row& row) {
  // Events cannot contain others, so a row dropped on an event is moved behind it.
  Row& target = *row.parent();
  if (const auto* tag = target.tagAs<Tag>(); tag && tag->nodeKind == Kind::Event)
    target.parent()->insert(target.index() + 1, row.shared_from_this());
  scenario().eventTree = ConvertRuntimeNodesToData(tv_eventsGlobalList->root());
  SyncTriggerOrderFromTree();
  RefreshEventsList();
}

void Tree::SyncTriggerOrderFromTree() {
  const Trigger selected = window().GetSelectedTrigger();
  std::vector<std::string> order;
  AppendEventTriggerIdsFromNodes(scenario().eventTree, order);
  std::ranges::stable_sort(scenario().triggers, {}, [&](const Trigger& trigger) {
    return trigger ? std::ranges::find(order, trigger->id) : order.end();
  });
  if (selected) window().SelectTrigger(window().GetTriggerIndexById(selected->id));
}

// --- Colours ---

void Tree::Btn_PickScenarioTreeListColor() {
  const Node folder = GetSelectedFolderDataNode();
  const Trigger trigger = window().GetSelectedTrigger();
  if (!folder && !trigger) return;
  const auto canvas = window().object().getInParents<engine::Canvas>();
  engine::ColourDialog::open(
      window().treeColorPickerDialogTemplate, &canvas->object(),
      NormalizeTreeLabelColorStored(folder ? folder->treeLabelColor : trigger->treeLabelColor),
      [this](Colour picked) { ApplyTreeSelectionColor(picked); },
      engine::ColourDialog::Alpha::Opaque);
}

void Tree::ApplyTreeSelectionColor(Colour picked) {
  const Colour colour = NormalizeTreeLabelColorStored(picked.withAlpha(1));
  if (const Node folder = GetSelectedFolderDataNode())
    folder->treeLabelColor = colour;
  else if (const Trigger trigger = window().GetSelectedTrigger())
    trigger->treeLabelColor = colour;
  window().RefreshScenarioUiAfterCommand();
}
