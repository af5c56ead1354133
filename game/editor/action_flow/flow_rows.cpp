/*
 * Turns a flow of action nodes into the rows of a tree view, and reads the rows back into a flow.
 * slotsOf decides which branches a block has and in which order; building, reading back and the
 * path search all use it, so they agree on the shape of the tree. The tags on the rows share the
 * nodes, so reading back reuses the same objects and writes new child lists into them.
 * RebuildObservableList discards the old rows, so open states have to be captured before it and
 * passed in as a map.
 */
#include "game/editor/action_flow/flow_rows.h"

#include <algorithm>

#include "engine/core/log.h"
#include "game/foundation/players_language.h"
#include "game/scenario/actions/action_catalog.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/texts.h"

using Rows = QD_ActionFlowTreeUi;
using Row = Rows::Row;
using Tag = Rows::Tag;
using Node = Rows::Node;
using Nodes = Rows::Nodes;
using Kind = QD_ActionFlowTreeRowKind;

namespace {

// A branch of a block, with its actions.
struct Slot {
  Tag tag;
  Nodes* nodes;
};

// Returns the branches in the order of their rows. Actions have none.
std::vector<Slot> slotsOf(const Node& node) {
  // A null case gets no slot, and the default branch comes last: cases [A, null, B] give the slots
  // A, B, default. An empty result is how Builder and parse recognise a node that has no rows
  // below it.
  std::vector<Slot> slots;
  const auto add = [&](Kind kind, Nodes& nodes, const Rows::Case& block = {}) {
    slots.push_back(
        {{.rowKind = kind, .flowNode = {}, .slotOwner = node, .switchCaseBlock = block}, &nodes});
  };
  switch (node->kind) {
    case QD_ActionNodeKind::If:
      add(Kind::ThenSlot, node->thenChildren);
      add(Kind::ElseSlot, node->elseChildren);
      break;
    case QD_ActionNodeKind::Switch:
      for (const Rows::Case& block : node->switchCases)
        if (block) add(Kind::SwitchCaseSlot, block->children, block);
      add(Kind::SwitchDefaultSlot, node->switchDefaultChildren);
      break;
    case QD_ActionNodeKind::Loop:
      add(Kind::LoopBodySlot, node->loopBody);
      break;
    default:
      break;
  }
  return slots;
}

std::string switchLabel(const QD_ActionNode& node, const Rows::Context* context) {
  const std::string& id = node.switchVariableId;
  if (!context)
    return "Switch ([" + engine::enumName(node.switchVariableScope) + "] " +
           (id.empty() ? "?" : id) + ")";
  return (context->SwitchHasCaseValidationIssues(node) ? "<color=red>[!]</color> " : "") +
         ("Switch (" + context->FormatScopedVariable(node.switchVariableScope, id)) + ")";
}

// The node is not const because BuildLeafDisplayLabel calls EnsureLeafPayload on it. Building the
// rows can therefore change the flow that they show.
std::string labelOf(QD_ActionNode& node, const Rows::Context* context) {
  switch (node.kind) {
    case QD_ActionNodeKind::If:
      return "If (" + Rows::SummarizeConditionsShort(node.ifConditions, "always", context) + ")";
    case QD_ActionNodeKind::Switch:
      return inPlayersLanguage(switchLabel(node, context));
    case QD_ActionNodeKind::Loop:
      if (node.loopMode == QD_LoopModes::Count)
        return "Loop × " + std::to_string(std::max(0, node.loopCount));
      return "Loop While (" +
             Rows::SummarizeConditionsShort(node.loopWhileConditions, "never", context) + ")";
    default:
      return inPlayersLanguage(Rows::BuildLeafDisplayLabel(node, context));
  }
}

std::string labelOf(const Tag& slot, const Rows::Context* context) {
  const QD_ActionNode& owner = *slot.slotOwner;
  switch (slot.rowKind) {
    case Kind::ThenSlot:
      return "Then";
    case Kind::ElseSlot:
      return "Else";
    case Kind::SwitchCaseSlot:
      return Rows::FormatSwitchCaseSlotLabel(slot.switchCaseBlock->matchConstant, context,
                                             owner.switchVariableScope, owner.switchVariableId);
    case Kind::SwitchDefaultSlot:
      return "default";
    default:
      return "body";
  }
}

// Recurses through two overloads: one walks a list and skips refused nodes, the other adds the
// rows of one node and its branches. RebuildObservableList fills the fields by position, so their
// order matters.
class Builder {
 public:
  Rows::Icon leafIcon, compositeIcon;
  const Rows::Context* context;
  const Rows::ExpansionMap* expansion;
  std::vector<const QD_ActionNode*> path = {};  // the blocks that contain the next node

  void add(const Nodes& nodes, Row& parent) {
    for (const Node& node : nodes)
      if (node && mayDescend(*node)) add(node, parent);
  }

 private:
  bool mayDescend(const QD_ActionNode& node) const {
    // The path is empty for roots, so nodes with up to 1024 blocks above them pass and the next
    // level is cut off. This bounds the recursion.
    if (path.size() > std::size_t(Rows::MaxUiBuildDepth)) {
      engine::log::warning(
          "[QD_ActionFlowTreeUi] Превышена глубина вложенности при построении дерева действий UI — "
          "сохранённые данные возможно повреждены.");
      return false;
    }
    // Compares addresses with the ancestors only. A node that occurs in two separate branches gets
    // a row in both, which is why add takes it off the path afterwards.
    if (std::ranges::count(path, &node)) {
      engine::log::warning(
          "[QD_ActionFlowTreeUi] Обнаружен цикл по ссылкам между узлами дерева действий — ветка "
          "обрезана, проверьте сценарий.");
      return false;
    }
    return true;
  }

  void add(const Node& node, Row& parent) {
    const auto slots = slotsOf(node);
    Row& row = parent.add(labelOf(*node, context), slots.empty() ? leafIcon : compositeIcon);
    mark(row, {.flowNode = node}, !slots.empty());
    path.push_back(node.get());
    for (const auto& [tag, nodes] : slots) {
      Row& branch = row.add(labelOf(tag, context));
      mark(branch, tag, true);
      add(*nodes, branch);
    }
    path.pop_back();
  }

  void mark(Row& row, const Tag& tag, bool canOpen) const {
    // A leaf stays closed whatever the map says, while blocks and branches without a stored state
    // start open, even empty ones.
    row.isExpanded = canOpen && Rows::ResolveExpanded(tag, expansion, true);
    row.tag = tag;
  }
};

}  // namespace

// --- Building ---

void Rows::RebuildObservableList(const Nodes& roots, Row& target, const Icon& leafIcon,
                                 const Icon& compositeIcon, const Context* formatContext,
                                 const ExpansionMap* expansionByKey) {
  target.clear();
  Builder{leafIcon, compositeIcon, formatContext, expansionByKey}.add(roots, target);
}

std::string Rows::BuildLeafDisplayLabel(QD_ActionNode& node, const Context* formatContext) {
  using Types = QD_ActionData::ActionTypes;
  EnsureLeafPayload(node);
  const Types type = node.leafAction->type;
  // For the two types below, the colour ends after the first colon: "Score: +5" gets an orange
  // "Score:" and a plain " +5". Without a colon, find returns npos and npos + 1 is 0, so the
  // closing tag lands in front and the text stays uncoloured.
  std::string summary = QD_ScenarioLogicFormatting::ActionSummary(node.leafAction, formatContext);
  // These summaries already begin with a name.
  if (type == Types::ScenarioObjectiveOperation || type == Types::VariableOperation)
    return "<color=orange>" + summary.insert(summary.find(':') + 1, "</color>");
  return "<color=orange>" + QD_ScenarioActionCatalog::GetDisplayName(type) + ": </color>" + summary;
}

std::string Rows::FormatSwitchCaseSlotLabel(const std::string& matchConstant,
                                            const Context* formatContext,
                                            QD_VariableScopes switchScope,
                                            const std::string& switchVariableId) {
  if (formatContext)
    return "case " + formatContext->FormatSwitchCaseMatchConstant(matchConstant, switchScope,
                                                                  switchVariableId);
  return "case " + (matchConstant.empty() ? "<empty>" : matchConstant);
}

std::string Rows::FormatSwitchBranchActionCountLabel(const Nodes& branch) {
  return branch.empty() ? "пусто" : "Действий: " + std::to_string(branch.size());
}

// --- Expansion ---

void Rows::CaptureExpansionState(const Row& rows, ExpansionMap& sink) {
  // Entries already in the sink stay unless a row with the same key overwrites them.
  for (const auto& row : rows.children()) {
    const Tag* tag = row->tagAs<Tag>();
    if (const std::string key = tag ? BuildExpansionKey(*tag) : ""; !key.empty())
      sink[key] = row->isExpanded;
    CaptureExpansionState(*row, sink);
  }
}

bool Rows::ResolveExpanded(const Tag& tag, const ExpansionMap* expansionByKey,
                           bool defaultExpanded) {
  if (!expansionByKey) return defaultExpanded;
  const auto found = expansionByKey->find(BuildExpansionKey(tag));
  return found == expansionByKey->end() ? defaultExpanded : found->second;
}

// A block and its branches share one node id, so the prefix keeps their states apart: an If with
// the id "a7" has the keys "n:a7", "then:a7" and "else:a7". Nodes without an id have no key and
// fall back to the default state.
std::string Rows::BuildExpansionKey(const Tag& tag) {
  const Node& node = tag.rowKind == Kind::FlowActionNode ? tag.flowNode : tag.slotOwner;
  if (!node || node->id.empty()) return {};
  switch (tag.rowKind) {
    case Kind::FlowActionNode:
      return "n:" + node->id;
    case Kind::ThenSlot:
      return "then:" + node->id;
    case Kind::ElseSlot:
      return "else:" + node->id;
    case Kind::SwitchCaseSlot:
      return BuildSwitchCaseSlotExpansionKey(node, tag.switchCaseBlock);
    case Kind::SwitchDefaultSlot:
      return "default:" + node->id;
    case Kind::LoopBodySlot:
      return "body:" + node->id;
  }
  return {};
}

// The key uses the position of the case, so two cases with the same constant stay distinct, but
// moving a case changes its key. The third case of switch "s1" has "case:s1:2". A block that is
// not in the list uses its constant instead, as in "case:s1:red".
std::string Rows::BuildSwitchCaseSlotExpansionKey(const Node& switchNode, const Case& block) {
  if (!switchNode || switchNode->id.empty() || !block) return {};
  const auto& cases = switchNode->switchCases;
  const auto found = std::ranges::find(cases, block);
  if (found == cases.end()) return "case:" + switchNode->id + ":" + block->matchConstant;
  return BuildSwitchCaseSlotExpansionKeyByIndex(switchNode, int(found - cases.begin()));
}

std::string Rows::BuildSwitchCaseSlotExpansionKeyByIndex(const Node& switchNode, int caseIndex) {
  if (!switchNode || switchNode->id.empty() || caseIndex < 0) return {};
  return "case:" + switchNode->id + ":" + std::to_string(caseIndex);
}

// Changes only the map, so the rows follow at the next rebuild with it. For case 1 of switch "s1"
// in the Else branch of root "a7", it sets "n:a7", "else:a7", "n:s1" and "case:s1:1" to true.
void Rows::ApplyExpansionKeysForOpenSwitchBranch(ExpansionMap& expansionByKey, const Nodes& roots,
                                                 const Node& switchNode, int caseIndex,
                                                 bool defaultBranch) {
  if (!switchNode) return;
  const auto open = [&](const std::string& key) {
    if (!key.empty()) expansionByKey[key] = true;
  };
  std::vector<FlowPathEntry> path;
  // The result can be ignored: if the switch is not in the flow, the path stays empty and just its
  // own keys are set.
  TryBuildPathToFlowNode(roots, switchNode, path);
  for (const auto& [node, parent, slot, block] : path) {
    if (node->kind != QD_ActionNodeKind::Leaf) open(BuildExpansionKey({.flowNode = node}));
    if (slot)
      open(BuildExpansionKey({.rowKind = *slot, .slotOwner = parent, .switchCaseBlock = block}));
  }
  open(BuildExpansionKey({.flowNode = switchNode}));
  if (defaultBranch)
    open(BuildExpansionKey({.rowKind = Kind::SwitchDefaultSlot, .slotOwner = switchNode}));
  else if (caseIndex < int(switchNode->switchCases.size()))
    open(BuildSwitchCaseSlotExpansionKeyByIndex(switchNode, caseIndex));
}

// --- Reading a flow from rows ---

namespace {

Node parse(const Row& row);  // null if the row is not valid in a flow

bool parseBranch(const Row& rows, Nodes& nodes) {
  for (const auto& row : rows.children()) {
    const Node node = parse(*row);
    if (!node) return false;
    nodes.push_back(node);
  }
  return true;
}

// The owner is compared by pointer, so a branch cannot move to another block. For cases, only the
// presence of a block is compared, so they may swap places among themselves, while the default row
// has to stay last.
bool fits(const Tag* found, const Slot& expected) {
  return found && found->rowKind == expected.tag.rowKind &&
         found->slotOwner == expected.tag.slotOwner &&
         bool(found->switchCaseBlock) == bool(expected.tag.switchCaseBlock);
}

Node parse(const Row& row) {
  const Tag* tag = row.tagAs<Tag>();
  if (!tag || tag->rowKind != Kind::FlowActionNode || !tag->flowNode) return {};
  const Node node = tag->flowNode;
  if (node->kind == QD_ActionNodeKind::Leaf) Rows::EnsureLeafPayload(*node);
  // The node's present data says which rows must be below it. A leaf has no slots, so a row moved
  // below an action makes the tree invalid.
  const auto slots = slotsOf(node);
  const auto& rows = row.children();
  if (rows.size() != slots.size()) return {};
  // Collected apart from the node, so that its own lists are not replaced until all its branches
  // have been read.
  std::vector<Nodes> branches(slots.size());
  for (std::size_t i = 0; i < slots.size(); ++i)
    if (!fits(rows[i]->tagAs<Tag>(), slots[i]) || !parseBranch(*rows[i], branches[i])) return {};

  // Cases may have been reordered.
  QD_List<QD_SwitchCaseBlock> cases;
  // Each list goes to the block of the row, not of the slot. If cases A and B were dragged to B,
  // A, row 0 carries B: it is stored first and receives branches[0], while slots[0] still points
  // to the children of A.
  for (std::size_t i = 0; i < slots.size(); ++i) {
    const Rows::Case& block = rows[i]->tagAs<Tag>()->switchCaseBlock;
    if (block) cases.push_back(block);
    (block ? block->children : *slots[i].nodes) = std::move(branches[i]);
  }
  if (node->kind == QD_ActionNodeKind::Switch) node->switchCases = std::move(cases);
  return node;
}

}  // namespace

bool Rows::TryParseRootsFromTree(const Row& rows, Nodes& roots) {
  roots.clear();
  return parseBranch(rows, roots);
}

// --- Searches ---

Row* Rows::FindFlowActionNodeTreeNode(const Row& rows, const Node& node) {
  // Tags of branches have a null flowNode, so a search for null could return one of them.
  if (!node) return nullptr;
  return rows.find([&](const Row& row) {
    const Tag* tag = row.tagAs<Tag>();
    return tag && tag->flowNode == node;
  });
}

Row* Rows::FindSwitchBranchSlotTreeNode(const Row& rows, const Node& switchNode, int caseIndex,
                                        bool defaultBranch) {
  const Row* owner = FindFlowActionNodeTreeNode(rows, switchNode);
  if (!owner || (!defaultBranch && caseIndex < 0)) return nullptr;
  const Kind kind = defaultBranch ? Kind::SwitchDefaultSlot : Kind::SwitchCaseSlot;
  // Counts down over rows of the wanted kind: for case 2 it goes 2, 1, 0 and the third case row
  // matches. The decrement comes last in the condition, so other rows do not count.
  int before = defaultBranch ? 0 : caseIndex;
  for (const auto& row : owner->children()) {
    const Tag* tag = row->tagAs<Tag>();
    if (tag && tag->slotOwner == switchNode && tag->rowKind == kind && before-- == 0)
      return row.get();
  }
  return nullptr;
}

static bool findPath(const Nodes& nodes, const Tag& enteredBy, const Node& target,
                     std::vector<Rows::FlowPathEntry>& path) {
  // Depth-first search. The path holds the ancestors of the current node; it is complete once the
  // target is found, and a failed branch removes its entries again.
  for (const Node& node : nodes) {
    const auto isNode = [&](const auto& entry) { return entry.Node == node; };
    if (!node || std::ranges::any_of(path, isNode)) continue;  // a damaged flow can contain itself
    path.push_back({node, enteredBy.slotOwner, {}, enteredBy.switchCaseBlock});
    // Roots are entered with an empty tag, whose rowKind is FlowActionNode. Their kind stays
    // unset, because no branch leads to them.
    if (enteredBy.slotOwner) path.back().EnteredViaSlotKind = enteredBy.rowKind;
    if (node == target) return true;
    for (const auto& [tag, below] : slotsOf(node))
      if (findPath(*below, tag, target, path)) return true;
    path.pop_back();
  }
  return false;
}

bool Rows::TryBuildPathToFlowNode(const Nodes& roots, const Node& target,
                                  std::vector<FlowPathEntry>& path) {
  // Entries already in the path count as ancestors, so it should be empty at the start.
  return target && findPath(roots, {}, target, path);
}

// --- New nodes ---

static Node makeNode(QD_ActionNodeKind kind) {
  const auto node = std::make_shared<QD_ActionNode>();
  node->kind = kind;
  return node;
}

Node Rows::CreateLeafForActionType(QD_ActionData::ActionTypes actionType) {
  return QD_ActionFlowUtility::CreateLeaf(
      QD_ScenarioActionCatalog::CreateDefaultAction(actionType));
}

Node Rows::CreateIfNode() {
  const Node node = makeNode(QD_ActionNodeKind::If);
  node->ifConditions = {std::make_shared<QD_ConditionData>()};
  return node;
}

Node Rows::CreateSwitchNode() {
  const Node node = makeNode(QD_ActionNodeKind::Switch);
  node->switchCases = {std::make_shared<QD_SwitchCaseBlock>()};
  node->switchCases[0]->matchConstant = "0";
  return node;
}

Node Rows::CreateLoopCountNode(int count) {
  const Node node = makeNode(QD_ActionNodeKind::Loop);
  // Negative counts become 0. loopMode keeps the default of the record here, while
  // CreateLoopWhileNode sets it.
  node->loopCount = std::max(0, count);
  return node;
}

Node Rows::CreateLoopWhileNode() {
  const Node node = makeNode(QD_ActionNodeKind::Loop);
  node->loopMode = QD_LoopModes::While;
  node->loopCount = 0;
  node->loopWhileConditions = {std::make_shared<QD_ConditionData>()};
  return node;
}
