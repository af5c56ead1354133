#pragma once

#include <functional>
#include <string_view>

#include "engine/core/types/enums.h"
#include "game/scenario/model/forward.h"

// Returns the lists of a node's kind: Then and Else, the cases and Default, or the loop's body.
std::vector<QD_List<QD_ActionNode>*> branchesOf(QD_ActionNode& node);
// Depth first; nodes are visited before their branches.
void forEachFlowNode(const QD_List<QD_ActionNode>& roots,
                     const std::function<void(QD_ActionNode&)>& visit);

struct QD_ActionFlowLimits {
  static constexpr int MaxCompositeAncestorDepth = 8;
};

ENUM(QD_ActionFlowControl, None = 0, StopTrigger = 1, BreakBlock = 2, ContinueLoop = 3)

// The signal that a running flow passes upwards until a block handles it.
struct QD_ActionFlowExecutionState {
  QD_ActionFlowControl Control = QD_ActionFlowControl::None;

  void Reset() { Control = QD_ActionFlowControl::None; }
};

// Position of a node: Break must be inside a block, Continue inside a loop.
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
  // Empty blocks count too.
  static int GetMaxCompositeAncestorsAlongAnyBranch(const QD_List<QD_ActionNode>& roots);
  static bool FlowExceedsMaxNesting(const QD_List<QD_ActionNode>& roots);
  // Returns the first node with this id, or null. An empty id finds nothing.
  static std::shared_ptr<QD_ActionNode> FindFlowNodeById(const QD_List<QD_ActionNode>& roots,
                                                         std::string_view nodeId);
  static std::shared_ptr<QD_ActionData> FindLeafActionById(const QD_List<QD_ActionNode>& roots,
                                                           std::string_view actionId);
};

struct QD_ActionFlowRepair {
  // Makes sure that nodes and ids are unique in the flow. The first with an id keeps it.
  static void RepairRootsInPlace(QD_List<QD_ActionNode>& roots);
  static int CountOperationalNodes(const QD_List<QD_ActionNode>& roots);  // including blocks
};

// Changes flows. Nodes are compared by pointer, not by id.
struct QD_ActionFlowUtility {
  using Node = std::shared_ptr<QD_ActionNode>;

  static Node CreateLeaf(std::shared_ptr<QD_ActionData> action);
  static bool RemoveNodeFromFlowRoots(QD_List<QD_ActionNode>& roots, const Node& target);
  static bool TryInsertAfter(QD_List<QD_ActionNode>& roots, const Node& original, Node inserted);
  // If the node is not found, the list is null and the index -1.
  static bool TryGetOwningChildListAndIndex(QD_List<QD_ActionNode>& roots, const Node& target,
                                            QD_List<QD_ActionNode>*& ownerList, int& ownerIndex);

  // Whether there is an action: the node itself or below it, or only below it.
  static bool FlowSubtreeContainsAnyOperationalAction(const Node& node);
  static bool FlowCompositeContainsOperationalActions(const Node& node);
};
