/*
 * Checks the tree of actions that a trigger runs: searching it, editing it, copying it and mending
 * it. The trees are built from short JSON texts, and most checks compare the ids met on a walk
 * through the tree, so one string shows both its content and its order. Nodes are shared pointers,
 * so one node can hang in two places or even below itself, and the tests for repairs build just
 * such trees.
 */
#include "game/scenario/actions/flow_copy.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/records.h"
#include "tests/scenario/reading.h"

namespace {

using Nodes = QD_List<QD_ActionNode>;
using Queries = QD_ActionFlowQueries;
using Edits = QD_ActionFlowUtility;
using Snapshots = QD_ActionFlowSerialization;

// The nodes are read as part of a trigger, so they take the same way in as those of a map.
Nodes flow(const std::string& nodes) {
  return readRecord<QD_TriggerData>(R"({"actionFlowRoots": [)" + nodes + "]}").actionFlowRoots;
}

// Ids made by the program have 32 characters and cannot be foretold, so they show as "*". The
// short ids of the test texts stay readable.
std::string idsOf(const Nodes& roots) {
  std::string ids;
  forEachFlowNode(roots, [&](QD_ActionNode& node) { ids += node.id.size() == 32 ? "*" : node.id; });
  return ids;
}

// Contains a null root, a null case and an empty loop. The walk gives "IaSbL": the cases of a
// switch come before its default, though the text has them the other way round. Because of the
// null, the block "I" is roots[1].
const char* const everyKind = R"(null,
  {"id": "I", "kind": 1, "thenChildren": [{"id": "a"}], "elseChildren": [
    {"id": "S", "kind": 2, "switchDefaultChildren": [{"id": "L", "kind": 3}],
     "switchCases": [null, {"children": [{"id": "b", "leafAction": {"id": "act"}}]}]}]})";

}  // namespace

TEST(ActionFlow, emptyBlocksCountTowardTheLimitOfEight) {
  EXPECT_EQ(Queries::GetMaxCompositeAncestorsAlongAnyBranch(flow("{}")), 0);
  EXPECT_EQ(Queries::GetMaxCompositeAncestorsAlongAnyBranch(flow(everyKind)), 3);
  std::string nested = R"({"kind": 2})";
  for (int depth = 1; depth <= 9; ++depth) {
    // In round d there are d blocks inside each other, the empty switch and d - 1 loops around it.
    // Eight are still allowed, and only the ninth round goes over the limit.
    EXPECT_EQ(Queries::FlowExceedsMaxNesting(flow(nested)), depth == 9) << depth;
    nested = R"({"kind": 3, "loopBody": [)" + nested + "]}";
  }
}

TEST(ActionFlow, nodesAreFoundInsertedAndRemovedAtAnyDepth) {
  Nodes roots = flow(everyKind);
  const auto b = Queries::FindFlowNodeById(roots, "b"),
             choice = Queries::FindFlowNodeById(roots, "S");
  EXPECT_EQ(Queries::FindLeafActionById(roots, "act"), b->leafAction);
  // The switch has an action somewhere below it. The node b has one itself, but is a leaf and not
  // a block.
  EXPECT_TRUE(Edits::FlowCompositeContainsOperationalActions(choice));
  EXPECT_FALSE(Edits::FlowCompositeContainsOperationalActions(b));

  const auto added = Edits::CreateLeaf(nullptr);
  EXPECT_TRUE(Edits::TryInsertAfter(roots, b, added));
  EXPECT_EQ(choice->switchCases[1]->children, (Nodes{b, added}));
  // Nodes are removed by identity. A copy of b is another node, so it is not found and the tree
  // stays as it was.
  EXPECT_FALSE(Edits::RemoveNodeFromFlowRoots(roots, Snapshots::CloneSubtree(b)));
  EXPECT_FALSE(Edits::RemoveNodeFromFlowRoots(roots, nullptr));
  EXPECT_EQ(idsOf(roots), "IaSb*L");

  EXPECT_TRUE(Edits::RemoveNodeFromFlowRoots(roots, b));
  EXPECT_TRUE(Edits::RemoveNodeFromFlowRoots(roots, added));
  EXPECT_EQ(idsOf(roots), "IaSL");
  // Only the empty loop is left in the switch, and a block without actions does not count as one.
  EXPECT_FALSE(Edits::FlowCompositeContainsOperationalActions(choice));
}

TEST(ActionFlow, aSharedSubtreeBecomesACopyWithNewIds) {
  Nodes roots = flow(everyKind);
  roots.push_back(Queries::FindFlowNodeById(roots, "S"));
  QD_ActionFlowRepair::RepairRootsInPlace(roots);
  EXPECT_EQ(idsOf(roots), "IaSbL***");
  EXPECT_EQ(Queries::FindFlowNodeById(roots, "b")->leafAction->id, "act");
  EXPECT_EQ(roots.back()->switchCases[1]->children[0]->leafAction->id.size(), 32u);
}

TEST(ActionFlow, aCycleIsNeitherWrittenNorKept) {
  Nodes roots = flow(everyKind);
  // The loop L now contains I, which contains L, so a plain walk would never end.
  Queries::FindFlowNodeById(roots, "L")->loopBody = {roots[1]};
  takeWarnings();
  // Copying leaves out the way back without a warning and does not mend the original. Only the
  // repair in place changes the tree, and it warns once.
  EXPECT_EQ(idsOf(Snapshots::CloneRoots(roots)), "IaSbL");
  EXPECT_EQ(takeWarnings().size(), 0u);
  Snapshots::RemoveReferenceCyclesInPlace(roots);
  EXPECT_EQ(takeWarnings().size(), 1u);
  EXPECT_EQ(idsOf(roots), "IaSbL");
}

TEST(ActionFlow, snapshotsAreRepairedAsTheyAreRead) {
  const std::string nodes =
      R"([{"id": "a", "kind": 1, "ifConditions": [{"variableId": "x"}]}, {"id": "a"}])";
  const auto block = Snapshots::DeserializeSwitchCaseBlockFromClipboard(
      R"({"block": {"matchConstant": "7", "children": )" + nodes + "}}");
  // Both ways of reading must mend alike: the second "a" gets a new id, and the condition without
  // a type becomes a VariableCompare.
  for (const Nodes& read :
       {Snapshots::DeserializeRoots(R"({"roots": )" + nodes + "}"), block->children}) {
    EXPECT_EQ(idsOf(read), "a*");
    EXPECT_EQ(read[0]->ifConditions[0]->type, QD_ConditionData::ConditionTypes::VariableCompare);
  }
  const auto copy = Snapshots::CloneSwitchCaseBlock(block);
  EXPECT_EQ(engine::json::saveMap(*copy), engine::json::saveMap(*block));
  // The text is equal but the conditions are other objects, so editing the copy leaves the
  // original alone.
  EXPECT_NE(copy->children[0]->ifConditions[0], block->children[0]->ifConditions[0]);
}

TEST(ActionFlow, onlyABrokenSnapshotWarns) {
  takeWarnings();
  EXPECT_EQ(Snapshots::SerializeRoots({}), R"({"roots":[]})");
  EXPECT_EQ(Snapshots::SerializeSwitchCaseBlockForClipboard(nullptr), "{}");
  EXPECT_FALSE(Snapshots::CloneSwitchCaseBlock(nullptr));
  // Empty input is a normal case, and gives an empty result without a warning.
  EXPECT_TRUE(Snapshots::DeserializeRoots("").empty());
  EXPECT_EQ(takeWarnings().size(), 0u);
  // A text that is cut off and a number in place of a list are errors. Each gives one warning and
  // an empty result.
  EXPECT_TRUE(Snapshots::DeserializeRoots(R"({"roots": [{}, )").empty());
  EXPECT_FALSE(Snapshots::DeserializeSwitchCaseBlockFromClipboard(R"({"block": {"children": 1}})"));
  EXPECT_EQ(takeWarnings().size(), 2u);
}
