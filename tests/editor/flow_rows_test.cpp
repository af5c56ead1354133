// The rows that show a trigger's actions, their error marks, and the list of a menu's buttons.
#include "game/editor/action_flow/flow_rows.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "game/editor/actions/menu_visuals.h"
#include "game/editor/events/marks.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/texts.h"
#include "tests/scenario/reading.h"

using Rows = QD_ActionFlowTreeUi;
using Marks = QD_ScenarioEditorValidationUi;
using Menus = QD_ScenarioCustomMenuEditorVisuals;
using engine::TreeNode;

namespace {

// build() turns the flow in roots into rows, and parse() turns the rows back into parsed. Both
// work with the same nodes, so a test can look at the nodes themselves after a drag.
class FlowRows : public testing::Test {
 protected:
  // The fields below are initialised before this body runs, so build() finds the flow and the root
  // row ready.
  FlowRows() { build(); }

  void build(const Rows::ExpansionMap* map = nullptr) {
    Rows::RebuildObservableList(roots, *rows, {}, {}, nullptr, map);
  }
  Rows::Node node(const char* id) const {
    return QD_ActionFlowQueries::FindFlowNodeById(roots, id);
  }
  // Dereferences what it finds, so it is only for ids that have a row. Look rows up again after
  // build(), which makes them anew.
  TreeNode& row(const char* id) const { return *Rows::FindFlowActionNodeTreeNode(*rows, node(id)); }
  bool parse() { return Rows::TryParseRootsFromTree(*rows, parsed); }

  // Writes the name of each row with its children in braces, so one text shows both nesting and
  // order. The row passed in is not named itself.
  static std::string outline(const TreeNode& row) {
    std::string text;
    for (const auto& child : row.children())
      text += QD_ScenarioLogicFormatting::withoutTags(child->name) + "{" + outline(*child) + "}";
    return text;
  }

  // One block of each kind, shown as If, Switch and Loop. The second case has no constant, and the
  // loop count of -3 has to appear as 0.
  Rows::Nodes roots = readRecord<QD_TriggerData>(R"({"actionFlowRoots": [
    {"id": "I", "kind": 1, "thenChildren": [{"id": "a"}]},
    {"id": "S", "kind": 2, "switchCases": [{"matchConstant": "1", "children": [{"id": "b"}]}, {}]},
    {"id": "L", "kind": 3, "loopCount": -3}]})")
                          .actionFlowRoots;
  Rows::Nodes parsed;
  TreeNode::Pointer rows = TreeNode::make("");
};

}  // namespace

TEST_F(FlowRows, showBlocksWithTheirBranches) {
  EXPECT_EQ(outline(*rows),
            "If (always){Then{Wait: 1s{}}Else{}}"
            "Switch ([Global] ?){case 1{Wait: 1s{}}case{}default{}}"
            "Loop × 0{body{}}");
  node("I")->elseChildren = {roots[0]};  // a block that contains itself
  build();
  // The block gets no row inside itself, or building would never end. The search below must also
  // stop in this circle, although its node is nowhere in the flow.
  EXPECT_EQ(row("I").children()[1]->children().size(), 0u);
  std::vector<Rows::FlowPathEntry> path;
  EXPECT_FALSE(Rows::TryBuildPathToFlowNode(roots, Rows::CreateIfNode(), path));
  node("I")->elseChildren.clear();
}

TEST_F(FlowRows, nameAnActionOnce) {
  using Types = QD_ActionData::ActionTypes;
  const struct {
    Types type;
    const char* label;
  } cases[] = {{Types::ScenarioObjectiveOperation, "Scenario Objective: Set Slot 1"},
               {Types::VariableOperation, "Variable: "},
               {Types::ShowNotification, "Show Notification: "}};
  for (const auto& [type, label] : cases) {
    const auto leaf = Rows::CreateLeafForActionType(type);
    EXPECT_TRUE(QD_ScenarioLogicFormatting::withoutTags(Rows::BuildLeafDisplayLabel(*leaf, nullptr))
                    .starts_with(label))
        << label;
  }
}

TEST_F(FlowRows, stayOpenOrClosedWhenTheyAreMadeAnew) {
  Rows::ExpansionMap open;
  row("S").isExpanded = row("S").children()[1]->isExpanded = row("I").isExpanded = false;
  Rows::CaptureExpansionState(*rows, open);
  Rows::ApplyExpansionKeysForOpenSwitchBranch(open, roots, node("S"), 1, false);
  build(&open);
  EXPECT_FALSE(row("I").isExpanded);
  EXPECT_TRUE(row("S").isExpanded);
  EXPECT_TRUE(Rows::FindSwitchBranchSlotTreeNode(*rows, node("S"), 1, false)->isExpanded);
  // The cases have the indices 0 and 1. The default branch is the third row, but must not be taken
  // for a case 2.
  EXPECT_EQ(Rows::FindSwitchBranchSlotTreeNode(*rows, node("S"), 2, false), nullptr);
}

TEST_F(FlowRows, becomeTheFlowAgainAfterADrag) {
  const auto a = node("a"), b = node("b");
  const auto first = node("S")->switchCases[0];
  // Inserting a row takes it away from its former parent, so Then ends up empty.
  row("L").children()[0]->insert(0, row("a").shared_from_this());
  row("S").insert(1, row("S").children()[0]);  // swaps the cases
  ASSERT_TRUE(parse());
  // The blocks at the top are the same nodes in the same order. What the drag changed is inside
  // them, where parse() has written the new children.
  EXPECT_EQ(parsed, roots);
  EXPECT_EQ(node("L")->loopBody, Rows::Nodes{a});
  EXPECT_TRUE(node("I")->thenChildren.empty());
  EXPECT_EQ(node("S")->switchCases[1], first);
  EXPECT_EQ(first->children, Rows::Nodes{b});

  // Drops that would make an invalid flow.
  const std::function<void()> drops[] = {[&] { row("I").insert(2, row("b").shared_from_this()); },
                                         [&] { row("a").insert(0, row("b").shared_from_this()); },
                                         [&] { row("I").insert(1, row("I").children()[0]); },
                                         [&] { row("S").insert(0, row("S").children()[2]); },
                                         [&] { rows->insert(0, row("L").children()[0]); }};
  // In turn: an action beside Then and Else, an action inside another, Then and Else swapped, the
  // default before the cases, and a loop's body at the top.
  for (const auto& drop : drops) {
    build();
    drop();
    EXPECT_FALSE(parse()) << outline(*rows);
    roots = Rows::Nodes{node("I"), node("S"), node("L")};
  }
}

TEST(ScenarioMarks, findTheirTriggerAndCondition) {
  QD_TriggerData trigger;
  trigger.id = "t";
  trigger.title = "Boss";
  const std::string label = Marks::BuildTriggerLabel(1, &trigger);
  Marks::Report report;
  report.AddWarning(label + ": slow");
  // The label of number 10 starts like that of number 1, so comparing only the beginning would
  // count this error for the wrong trigger.
  report.AddError(Marks::BuildTriggerLabel(10, &trigger) + ": far");
  EXPECT_FALSE(Marks::HasValidationErrorForTrigger(report, 1, &trigger));
  // The text numbers conditions from one, so #12 is the condition with index 11.
  report.AddError(label + " | условие срабатывания события #12: none");
  report.AddError(label + ": empty");
  EXPECT_EQ(Marks::CountErrorsForTrigger(report, 1, &trigger), 2);
  EXPECT_NE(Marks::GetFirstErrorForTrigger(report, 1, &trigger).find("#12"), std::string::npos);
  EXPECT_TRUE(Marks::HasErrorForTriggerCondition(report, 1, &trigger, 11));
  EXPECT_FALSE(Marks::HasErrorForTriggerCondition(report, 1, &trigger, 0));  // "#1" is not "#12"
  // Here the label stands at the end of the message and not at its start, and still has to be
  // found.
  report.AddError("Duplicate callback id 'x': Trigger #0 [Shop] (id: s) and " + label + ".");
  EXPECT_EQ(Marks::CountErrorsForTrigger(report, 1, &trigger), 3);  // counted for both events
  EXPECT_FALSE(Marks::HasValidationErrorForTrigger(report, 2, &trigger));
}

TEST(MenuButtons, showTheirPriceAndText) {
  const auto button = std::make_shared<QD_CustomMenuButtonData>();
  button->buttonId = "a<b";
  button->colorPreset = Menus::Preset::Warning;
  // The < of the id is escaped, so that it isn't read as the start of a tag.
  EXPECT_EQ(Menus::BuildListPreviewRichText(button), "[a\\<b] - <color=#FFE68C><empty></color>");
  Menus::SetPrimaryCostAmount(button, 20000);
  button->costs[0]->resourceVariableId = "gold";
  // Halves go to the even neighbour, so 2.5 gives 2 and 3.5 gives 4. The result is kept between 0
  // and 9999.
  for (const auto& [amount, shown] : {std::pair{2.5f, 2}, {3.5f, 4}, {12000.f, 9999}, {-2.f, 0}}) {
    button->costs[0]->amount = amount;
    EXPECT_EQ(Menus::GetCostAmountForRow(button), shown) << amount;
  }
  // A price of zero removes the cost instead of keeping an empty one.
  Menus::SetPrimaryCostAmount(button, 0);
  EXPECT_TRUE(button->costs.empty());
}
