#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/widgets/tree_node.h"
#include "game/scenario/actions/flow_texts.h"

// There are rows for nodes and, below blocks, for their branches.
ENUM(QD_ActionFlowTreeRowKind, FlowActionNode = 0, ThenSlot = 1, ElseSlot = 2, SwitchCaseSlot = 3,
     SwitchDefaultSlot = 4, LoopBodySlot = 5)

// Attached to each row: the part of the flow that it shows.
struct QD_ActionFlowTreeTag {
  using Node = std::shared_ptr<QD_ActionNode>;
  using Case = std::shared_ptr<QD_SwitchCaseBlock>;

  QD_ActionFlowTreeRowKind rowKind = QD_ActionFlowTreeRowKind::FlowActionNode;
  Node flowNode;         // for rows of nodes
  Node slotOwner;        // for rows of branches
  Case switchCaseBlock;  // for rows of cases
};

// Converts a trigger's flow to the rows of a tree view, and back.
struct QD_ActionFlowTreeUi : QD_ActionFlowTexts {
  using Row = engine::TreeNode;
  using Icon = engine::Ref<engine::Picture>;
  using Context = QD_ScenarioLogicFormatContext;
  using Tag = QD_ActionFlowTreeTag;
  using Node = Tag::Node;
  using Case = Tag::Case;
  using Nodes = QD_List<QD_ActionNode>;
  // Expanded rows. The keys remain valid when rows are recreated.
  using ExpansionMap = std::map<std::string, bool>;

  static constexpr int MaxUiBuildDepth = 1024;

  // A step on the path from the roots to a node.
  struct FlowPathEntry {
    QD_ActionFlowTreeUi::Node Node;
    QD_ActionFlowTreeUi::Node Parent;                            // null for roots
    std::optional<QD_ActionFlowTreeRowKind> EnteredViaSlotKind;  // branch of the parent
    Case EnteredViaCaseBlock;
  };

  // Building the rows. Context and map may be null.
  static void RebuildObservableList(const Nodes& roots, Row& target, const Icon& leafIcon,
                                    const Icon& compositeIcon, const Context* formatContext,
                                    const ExpansionMap* expansionByKey);
  static std::string BuildLeafDisplayLabel(QD_ActionNode& node, const Context* formatContext);
  static std::string FormatSwitchCaseSlotLabel(const std::string& matchConstant,
                                               const Context* formatContext,
                                               QD_VariableScopes switchScope,
                                               const std::string& switchVariableId);
  static std::string FormatSwitchBranchActionCountLabel(const Nodes& branch);

  // Expanded rows. Keys are empty for rows that cannot be expanded.
  static void CaptureExpansionState(const Row& rows, ExpansionMap& sink);
  static bool ResolveExpanded(const Tag& tag, const ExpansionMap* expansionByKey,
                              bool defaultExpanded);
  static std::string BuildExpansionKey(const Tag& tag);
  static std::string BuildSwitchCaseSlotExpansionKey(const Node& switchNode, const Case& block);
  static std::string BuildSwitchCaseSlotExpansionKeyByIndex(const Node& switchNode, int caseIndex);
  static void ApplyExpansionKeysForOpenSwitchBranch(ExpansionMap& expansionByKey,
                                                    const Nodes& roots, const Node& switchNode,
                                                    int caseIndex, bool defaultBranch);

  // Reads the flow from rows, after dragging. Returns false if the rows are not a valid flow; some
  // branches may have changed then, so the caller should keep a copy.
  static bool TryParseRootsFromTree(const Row& rows, Nodes& roots);

  // Searches for a node by pointer
  static Row* FindFlowActionNodeTreeNode(const Row& rows, const Node& node);
  static Row* FindSwitchBranchSlotTreeNode(const Row& rows, const Node& switchNode, int caseIndex,
                                           bool defaultBranch);
  static bool TryBuildPathToFlowNode(const Nodes& roots, const Node& target,
                                     std::vector<FlowPathEntry>& path);

  // New nodes
  static Node CreateLeafForActionType(QD_ActionData::ActionTypes actionType);
  static Node CreateIfNode();
  static Node CreateSwitchNode();
  static Node CreateLoopCountNode(int count);
  static Node CreateLoopWhileNode();
};
