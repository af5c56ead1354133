#pragma once

#include <functional>
#include <string_view>

#include "engine/core/types/enums.h"
#include "game/scenario/model/forward.h"

// The lists that a node of its kind runs: Then, Else; the cases, Default; the body.
std::vector<QD_List<QD_ActionNode>*> branchesOf(QD_ActionNode& node);
// Depth first, each node before its branches.
void forEachFlowNode(const QD_List<QD_ActionNode>& roots,
                     const std::function<void(QD_ActionNode&)>& visit);

struct QD_ActionFlowLimits {
  static constexpr int MaxCompositeAncestorDepth = 8;
};

ENUM(QD_ActionFlowControl, None = 0, StopTrigger = 1, BreakBlock = 2, ContinueLoop = 3)

// The signal that one run of a flow carries upward, until a block consumes it.
struct QD_ActionFlowExecutionState {
  QD_ActionFlowControl Control = QD_ActionFlowControl::None;

  void Reset() { Control = QD_ActionFlowControl::None; }
};

// Where a node stands: Break needs a block around it, Continue a loop.
struct QD_ActionFlowAncestorContext {
  bool InsideCompositeBlock = false;
  bool InsideLoop = false;

  static QD_ActionFlowAncestorContext Root() { return {}; }
  QD_ActionFlowAncestorContext EnterComposite() const {
    return {.InsideCompositeBlock = true, .InsideLoop = InsideLoop};
  }
  QD_ActionFlowAncestorContext EnterLoop() const {
    return {.InsideCompositeBlock = true, .InsideLoop = true};
  }
};

struct QD_ActionFlowQueries {
  // A block counts even when it is empty.
  static int GetMaxCompositeAncestorsAlongAnyBranch(const QD_List<QD_ActionNode>& roots);
  static bool FlowExceedsMaxNesting(const QD_List<QD_ActionNode>& roots);
  // The first with this id, or none. An empty id finds nothing.
  static std::shared_ptr<QD_ActionNode> FindFlowNodeById(const QD_List<QD_ActionNode>& roots,
                                                         std::string_view nodeId);
  static std::shared_ptr<QD_ActionData> FindLeafActionById(const QD_List<QD_ActionNode>& roots,
                                                           std::string_view actionId);
};

struct QD_ActionFlowRepair {
  // Afterwards no node stands twice in the flow and no id does. The first keeps its own.
  static void RepairRootsInPlace(QD_List<QD_ActionNode>& roots);
  static int CountOperationalNodes(const QD_List<QD_ActionNode>& roots);  // blocks included
};

// Edits. Nodes are found by identity, not by id.
struct QD_ActionFlowUtility {
  using Node = std::shared_ptr<QD_ActionNode>;

  static Node CreateLeaf(std::shared_ptr<QD_ActionData> action);
  static bool RemoveNodeFromFlowRoots(QD_List<QD_ActionNode>& roots, const Node& target);
  static bool TryInsertAfter(QD_List<QD_ActionNode>& roots, const Node& original, Node inserted);
  // Not found: no list, and -1.
  static bool TryGetOwningChildListAndIndex(QD_List<QD_ActionNode>& roots, const Node& target,
                                            QD_List<QD_ActionNode>*& ownerList, int& ownerIndex);

  // Whether there is a leaf: the node itself or below it; only below it.
  static bool FlowSubtreeContainsAnyOperationalAction(const Node& node);
  static bool FlowCompositeContainsOperationalActions(const Node& node);
};
