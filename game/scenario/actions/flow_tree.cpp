#include "game/scenario/actions/flow_tree.h"

#include <algorithm>
#include <unordered_set>

#include "game/scenario/actions/flow_copy.h"
#include "game/scenario/model/records.h"

namespace {

using Kind = QD_ActionNodeKind;
using Node = std::shared_ptr<QD_ActionNode>;
using Nodes = QD_List<QD_ActionNode>;

Node findFirst(const Nodes& list, const std::function<bool(QD_ActionNode&)>& matches) {
  for (const Node& node : list) {
    if (!node) continue;
    if (matches(*node)) return node;
    for (const Nodes* branch : branchesOf(*node))
      if (Node found = findFirst(*branch, matches)) return found;
  }
  return nullptr;
}

bool isAction(const QD_ActionNode& node) { return node.kind == Kind::Leaf && node.leafAction; }

void SplitDuplicatedSubtreeReferences(Nodes& list, std::unordered_set<Node>& seen) {
  for (Node& node : list) {
    if (seen.contains(node)) node = QD_ActionFlowSerialization::CloneSubtree(node);
    if (!node) continue;
    seen.insert(node);
    for (Nodes* branch : branchesOf(*node)) SplitDuplicatedSubtreeReferences(*branch, seen);
  }
}

void makeUnique(std::string& id, std::unordered_set<std::string>& taken) {
  if (id.empty() || !taken.insert(id).second) id = engine::newGuid();
}

void EnsureUniqueNodeAndLeafIds(const Nodes& roots) {
  std::unordered_set<std::string> nodeIds, actionIds;
  forEachFlowNode(roots, [&](QD_ActionNode& node) {
    makeUnique(node.id, nodeIds);
    if (isAction(node)) makeUnique(node.leafAction->id, actionIds);
  });
}

// Searches the list before the nodes below it, and both branches of an If before going deeper.
Nodes* listHolding(Nodes& list, const Node& target) {
  const auto holds = [&](const Nodes& nodes) { return std::ranges::count(nodes, target) > 0; };
  if (holds(list)) return &list;
  for (const Node& node : list) {
    if (!node) continue;
    if (node->kind == Kind::If && !holds(node->thenChildren) && holds(node->elseChildren))
      return &node->elseChildren;
    for (Nodes* branch : branchesOf(*node))
      if (Nodes* found = listHolding(*branch, target)) return found;
  }
  return nullptr;
}

}  // namespace

std::vector<Nodes*> branchesOf(QD_ActionNode& node) {
  if (node.kind == Kind::If) return {&node.thenChildren, &node.elseChildren};
  if (node.kind == Kind::Loop) return {&node.loopBody};
  if (node.kind != Kind::Switch) return {};
  std::vector<Nodes*> branches;
  for (const auto& block : node.switchCases)
    if (block) branches.push_back(&block->children);
  branches.push_back(&node.switchDefaultChildren);
  return branches;
}

void forEachFlowNode(const Nodes& roots, const std::function<void(QD_ActionNode&)>& visit) {
  findFirst(roots, [&](QD_ActionNode& node) {
    visit(node);
    return false;
  });
}

// --- Queries ---

int QD_ActionFlowQueries::GetMaxCompositeAncestorsAlongAnyBranch(const Nodes& roots) {
  int depth = 0;
  for (const Node& node : roots) {
    if (!node) continue;
    for (const Nodes* branch : branchesOf(*node))
      depth = std::max(depth, 1 + GetMaxCompositeAncestorsAlongAnyBranch(*branch));
  }
  return depth;
}

bool QD_ActionFlowQueries::FlowExceedsMaxNesting(const Nodes& roots) {
  return GetMaxCompositeAncestorsAlongAnyBranch(roots) >
         QD_ActionFlowLimits::MaxCompositeAncestorDepth;
}

Node QD_ActionFlowQueries::FindFlowNodeById(const Nodes& roots, std::string_view nodeId) {
  if (nodeId.empty()) return nullptr;
  return findFirst(roots, [&](QD_ActionNode& node) { return node.id == nodeId; });
}

std::shared_ptr<QD_ActionData> QD_ActionFlowQueries::FindLeafActionById(const Nodes& roots,
                                                                        std::string_view actionId) {
  if (actionId.empty()) return nullptr;
  const Node leaf = findFirst(roots, [&](QD_ActionNode& node) {
    return isAction(node) && node.leafAction->id == actionId;
  });
  return leaf ? leaf->leafAction : nullptr;
}

// --- Repair ---

void QD_ActionFlowRepair::RepairRootsInPlace(Nodes& roots) {
  std::unordered_set<Node> seen;
  SplitDuplicatedSubtreeReferences(roots, seen);
  EnsureUniqueNodeAndLeafIds(roots);
}

int QD_ActionFlowRepair::CountOperationalNodes(const Nodes& roots) {
  int count = 0;
  forEachFlowNode(roots, [&](QD_ActionNode&) { ++count; });
  return count;
}

// --- Edits ---

Node QD_ActionFlowUtility::CreateLeaf(std::shared_ptr<QD_ActionData> action) {
  Node leaf = std::make_shared<QD_ActionNode>();
  leaf->leafAction = std::move(action);
  return leaf;
}

bool QD_ActionFlowUtility::RemoveNodeFromFlowRoots(Nodes& roots, const Node& target) {
  Nodes* list;
  int index;
  if (!TryGetOwningChildListAndIndex(roots, target, list, index)) return false;
  list->erase(list->begin() + index);
  return true;
}

bool QD_ActionFlowUtility::TryInsertAfter(Nodes& roots, const Node& original, Node inserted) {
  Nodes* list;
  int index;
  if (!inserted || !TryGetOwningChildListAndIndex(roots, original, list, index)) return false;
  list->insert(list->begin() + index + 1, std::move(inserted));
  return true;
}

bool QD_ActionFlowUtility::TryGetOwningChildListAndIndex(Nodes& roots, const Node& target,
                                                         Nodes*& ownerList, int& ownerIndex) {
  ownerList = target ? listHolding(roots, target) : nullptr;
  ownerIndex = ownerList ? int(std::ranges::find(*ownerList, target) - ownerList->begin()) : -1;
  return ownerList != nullptr;
}

bool QD_ActionFlowUtility::FlowSubtreeContainsAnyOperationalAction(const Node& node) {
  return findFirst({node}, [](QD_ActionNode& one) { return one.kind == Kind::Leaf; }) != nullptr;
}

bool QD_ActionFlowUtility::FlowCompositeContainsOperationalActions(const Node& node) {
  return node && node->kind != Kind::Leaf && FlowSubtreeContainsAnyOperationalAction(node);
}
