#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/ui/widgets/tree_node.h"
#include "game/scenario/actions/flow_texts.h"

// Rows of nodes, and below those of blocks the rows of their branches.
ENUM(QD_ActionFlowTreeRowKind, FlowActionNode = 0, ThenSlot = 1, ElseSlot = 2, SwitchCaseSlot = 3,
     SwitchDefaultSlot = 4, LoopBodySlot = 5)

// On every row: what it stands for in the flow.
struct QD_ActionFlowTreeTag {
  using Node = std::shared_ptr<QD_ActionNode>;
  using Case = std::shared_ptr<QD_SwitchCaseBlock>;

  QD_ActionFlowTreeRowKind rowKind = QD_ActionFlowTreeRowKind::FlowActionNode;
  Node flowNode;         // of a node's row
  Node slotOwner;        // of a branch's row
  Case switchCaseBlock;  // of a case's row
};

// A trigger's flow as the rows of a tree view, and back:
//
//   Rows::RebuildObservableList(trigger->actionFlowRoots, tree->root(), leaf, block, &context,
//   &map); tree->refresh();
struct QD_ActionFlowTreeUi : QD_ActionFlowTexts {
  using Row = engine::TreeNode;
  using Icon = engine::Ref<engine::Picture>;
  using Context = QD_ScenarioLogicFormatContext;
  using Tag = QD_ActionFlowTreeTag;
  using Node = Tag::Node;
  using Case = Tag::Case;
  using Nodes = QD_List<QD_ActionNode>;
  // Which rows are open. The keys outlive the rows.
  using ExpansionMap = std::map<std::string, bool>;

  static constexpr int MaxUiBuildDepth = 1024;

  // A step on the way from the roots to a node.
  struct FlowPathEntry {
    QD_ActionFlowTreeUi::Node Node;
    QD_ActionFlowTreeUi::Node Parent;                            // none: a root
    std::optional<QD_ActionFlowTreeRowKind> EnteredViaSlotKind;  // of the parent
    Case EnteredViaCaseBlock;
  };

  // Building. Context and map may be none.
  static void RebuildObservableList(const Nodes& roots, Row& target, const Icon& leafIcon,
                                    const Icon& compositeIcon, const Context* formatContext,
                                    const ExpansionMap* expansionByKey);
  static std::string BuildLeafDisplayLabel(QD_ActionNode& node, const Context* formatContext);
  static std::string FormatSwitchCaseSlotLabel(const std::string& matchConstant,
                                               const Context* formatContext,
                                               QD_VariableScopes switchScope,
                                               const std::string& switchVariableId);
  static std::string FormatSwitchBranchActionCountLabel(const Nodes& branch);

  // Expansion. An empty key: the row has none.
  static void CaptureExpansionState(const Row& rows, ExpansionMap& sink);
  static bool ResolveExpanded(const Tag& tag, const ExpansionMap* expansionByKey,
                              bool defaultExpanded);
  static std::string BuildExpansionKey(const Tag& tag);
  static std::string BuildSwitchCaseSlotExpansionKey(const Node& switchNode, const Case& block);
  static std::string BuildSwitchCaseSlotExpansionKeyByIndex(const Node& switchNode, int caseIndex);
  static void ApplyExpansionKeysForOpenSwitchBranch(ExpansionMap& expansionByKey,
                                                    const Nodes& roots, const Node& switchNode,
                                                    int caseIndex, bool defaultBranch);

  // The flow as rows that were dragged tell it. False: a flow cannot look like that, and some of
  // its branches may have changed already. Whoever needs the old one takes a copy before.
  static bool TryParseRootsFromTree(const Row& rows, Nodes& roots);

  // Searches, by identity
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
