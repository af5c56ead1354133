// An event's actions, edited as a tree by mouse and keyboard.
#include "game/editor/action_flow/flow_panel.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "engine/ui/widgets/combo_box.h"
#include "engine/ui/widgets/context_menu.h"
#include "engine/ui/widgets/tree_row.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/editor/action_flow/flow_clipboard.h"
#include "game/editor/action_flow/flow_rows.h"
#include "game/editor/action_flow/scenario_commands.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/forms/confirm_popup.h"
#include "game/editor/forms/form_window.h"
#include "game/foundation/players_language.h"
#include "game/maps/model/map_model.h"
#include "game/scenario/actions/action_catalog.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/texts.h"
#include "game/ui/kit/tooltip.h"
#include "tests/editor/form_author.h"

using engine::TreeNode;
using engine::Vec2;
using Formatting = QD_ScenarioLogicFormatting;
using Types = QD_ActionData::ActionTypes;

class ActionTrees : public FormAuthor {
 protected:
  ActionTrees() {
    makeMap();
    for (const char* title : {"First", "Second"}) {
      const auto event = std::make_shared<QD_TriggerData>();
      event->title = title;
      map().scenarioData.triggers.push_back(event);
    }
    hands.use("scenario");
  }
  ~ActionTrees() override { InEditor_ScenarioFlowClipboard::Clear(); }

  static InEditor_UI_ScenarioWindow& window() { return *system().Window_Scenario; }
  static engine::TreeView& tree() {
    return *window().get<InEditor_ActionFlowPanel>()->tv_actionFlowTree;
  }
  static std::string question() {
    return Visitor::find("question")->get<InEditor_UI_ConfirmPopup>()->txt_message->text();
  }
  static std::string status() { return window().txt_status->text(); }

  // The visible rows, with one letter for each action or block: "I{T{W}E{}}".
  static std::string outline(const TreeNode& row) {
    std::string text;
    for (const auto& child : row.children()) {
      text += Formatting::withoutTags(child->name).front();
      if (!child->children().empty() || child->isExpanded) text += "{" + outline(*child) + "}";
    }
    return text;
  }
  static std::string outline() { return outline(tree().root()); }

  // A point on the n-th row whose text begins like this. `share`: 0 is the row's upper edge.
  static Vec2 placeOf(const std::string& label, int number = 0, float share = 0.5f) {
    for (const auto& row : tree().shown())
      if (Formatting::withoutTags(row->name).starts_with(label) && number-- == 0) {
        const auto rect = tree().rowOf(*row)->get<engine::RectTransform>()->onScreen();
        return {rect.centre().x, rect.max().y - rect.height * share};
      }
    ADD_FAILURE() << "no row " << label;
    return {};
  }
  static Vec2 middleOf(const engine::SceneObject& object) {
    return object.get<engine::RectTransform>()->onScreen().centre();
  }
  // Clicks without waiting, unlike hands.use.
  void press(const std::string& name) {
    const auto found = Visitor::find(name);
    ASSERT_TRUE(found) << name << " is not shown";
    hands.point(middleOf(*found));
    game.run(0.05);
  }
  void click(const std::string& label, int number = 0) {
    hands.point(placeOf(label, number));
    game.run(0.1);
  }
  void clickRight(Vec2 at) {
    engine::input::fake::mouseMove(at);
    for (const bool down : {true, false}) {
      engine::input::fake::mouseButton(1, down);
      game.frame();
    }
    game.run(0.1);
  }
  using FormAuthor::choose;
  void choose(const std::string& item) {  // from the context menu
    for (const auto& row : engine::findAll<engine::MenuRow>())
      if (row->text->text().starts_with(item)) {
        hands.point(middleOf(row->object()));
        return game.run(0.1);
      }
    ADD_FAILURE() << "the menu lacks " << item;
  }
  void chooseOf(const std::string& label, const std::string& item, int number = 0) {
    clickRight(placeOf(label, number));
    choose(item);
  }
  void drag(Vec2 from, Vec2 to) {
    hands.drag(from, to);
    game.frame();
  }
  void tapWithCtrl(const char* key) {
    engine::input::fake::key("Left Ctrl", true);
    tap(key);
    engine::input::fake::key("Left Ctrl", false);
    game.frame();
  }
  // Selects an option in the n-th dropdown of the open form.
  void pick(int number, const std::string& option) {
    std::vector<engine::Ref<engine::ComboBox>> combos;
    for (const auto& combo : engine::findAll<engine::ComboBox>())
      if (combo->object().getInParents<InEditor_UI_DynamicEditorFormWindow>())
        combos.push_back(combo);
    hands.point(middleOf(combos.at(std::size_t(number))->object()));
    game.frame();
    hands.type(option);
    tap("Return");
  }
  void add(QD_ActionFlowAddNodeChoice block) {
    press("btn_actionFlowAddStructuredNode");
    pick(0, inPlayersLanguage(Formatting::ActionFlowCompositeChoiceDisplayName(block)));
    press("flow_add/Button1");
  }
  void addWait() {
    press("btn_actionFlowAddLeaf");
    press("flow_add/Button1");
  }
};

TEST_F(ActionTrees, takeEveryActionAndBlock) {
  using Catalog = QD_ScenarioActionCatalog;
  std::size_t count = 0;
  for (const std::string& category : Catalog::Categories())
    for (const auto& item : Catalog::GetItemsInCategory(category)) {
      press("btn_actionFlowAddLeaf");
      pick(0, category);
      pick(1, item.displayName);
      press("flow_add/Button1");
      const auto& roots = map().scenarioData.triggers[0]->actionFlowRoots;
      ASSERT_EQ(roots.size(), ++count);
      EXPECT_EQ(roots.back()->leafAction->type, item.actionType);
      // From the second action on, the status line shows what an unfinished one lacks.
      EXPECT_EQ(status(), count == 1 ? "Action added: Wait"
                                     : "Action tree → step 2: Start Timer StartTimer has empty "
                                       "timer id.");
    }
  EXPECT_EQ(count, 18u);
  for (int block = 0; block < 4; ++block) add(QD_ActionFlowAddNodeChoice(block));
  EXPECT_TRUE(outline().ends_with("I{T{}E{}}S{c{}d{}}L{b{}}L{b{}}")) << outline();
  for (int i = 0; i < 22; ++i) tapWithCtrl("Z");
  EXPECT_EQ(outline(), "");
  for (int i = 0; i < 22; ++i) tapWithCtrl("Y");
  EXPECT_EQ(tree().root().children().size(), 22u);
}

TEST_F(ActionTrees, areReadWholeUnderThePointer) {
  for (const Types type : {Types::Wait, Types::ScenarioObjectiveOperation}) {
    const auto action = QD_ActionFlowTreeUi::CreateLeafForActionType(type);
    action->leafAction->scenarioObjectiveText = "Find the crown of the old king";
    map().scenarioData.triggers[0]->actionFlowRoots = {action};
    window().RefreshScenarioUiAfterCommand();
    hands.reach("tv_actionFlowTree/action_row");
    const bool isCut = type != Types::Wait;
    EXPECT_EQ(TipsManager::Instance->tip->object().isActiveInHierarchy(), isCut);
    engine::input::fake::mouseMove({0, 0});
    game.frame();
  }
}

TEST_F(ActionTrees, areRearrangedByDragging) {
  add(QD_ActionFlowAddNodeChoice::If);
  add(QD_ActionFlowAddNodeChoice::Switch);
  addWait();
  EXPECT_EQ(outline(), "I{T{}E{}}S{c{}d{}}W");
  const struct {
    const char *what, *onto;
    float share;
    const char* result;
  } drags[] = {
      {"Wait", "Then", 0.5f, "I{T{W}E{}}S{c{}d{}}"},
      {"Wait", "case", 0.9f, "I{T{}E{}}S{c{W}d{}}"},    // after a case: goes into the case
      {"If", "default", 0.1f, "S{c{WI{T{}E{}}}d{}}"},   // above the default, too
      {"Switch", "Else", 0.5f, "S{c{WI{T{}E{}}}d{}}"},  // cannot go into itself
      {"Then", "default", 0.5f, "S{c{WI{T{}E{}}}d{}}"},
      {"Wait", "If", 0.5f, "S{c{WI{T{}E{}}}d{}}"},
      {"Wait", "If", 0.9f, "S{c{I{T{}E{}}W}d{}}"},
      {"If", "Switch", 0.1f, "I{T{}E{}}S{c{W}d{}}"},
  };
  for (const auto& [what, onto, share, result] : drags) {
    drag(placeOf(what), placeOf(onto, 0, share));
    EXPECT_EQ(outline(), result) << what << " to " << onto;
  }
  for (int i = 0; i < 5; ++i) tapWithCtrl("Z");
  EXPECT_EQ(outline(), "I{T{}E{}}S{c{}d{}}W");
}

TEST_F(ActionTrees, areCopiedIntoAnotherEvent) {
  add(QD_ActionFlowAddNodeChoice::If);
  addWait();
  drag(placeOf("Wait"), placeOf("Else"));
  chooseOf("If", "Copy");
  chooseOf("If", "Delete");  // asks first, because the block has an action
  EXPECT_EQ(outline(), "I{T{}E{W}}");
  hands.use("question/btn_confirm");
  EXPECT_EQ(outline(), "");
  window().SelectTriggerByIndex(1);
  for (int i = 0; i < 2; ++i) {
    clickRight(middleOf(tree().object()));
    choose("Paste");
  }
  chooseOf("Wait", "Duplicate");
  EXPECT_EQ(outline(), "I{T{}E{WW}}I{T{}E{W}}");
  std::set<std::string> ids;
  forEachFlowNode(map().scenarioData.triggers[1]->actionFlowRoots,
                  [&](const QD_ActionNode& node) { ids.insert(node.id); });
  EXPECT_EQ(ids.size(), 5u);
  for (int i = 0; i < 3; ++i) tapWithCtrl("Z");
  EXPECT_EQ(outline(), "");
}

TEST_F(ActionTrees, stayAsTheyAreWhileOneOnlyLooks) {
  hands.use("scenarioWindow/Btn_Close");
  openMap("GrubnaksRing");
  hands.use("scenario");
  const std::string before = saved();
  for (int event = 0; event < int(map().scenarioData.triggers.size()); ++event) {
    window().SelectTriggerByIndex(event);
    for (int i = 0; i < int(tree().shown().size()); ++i) {
      const auto row = tree().shown()[std::size_t(i)];
      tree().show(*row);
      hands.point(middleOf(tree().rowOf(*row)->object()));
      game.frame();
      ASSERT_EQ(manager().HistoryIndex(), -1) << row->name;
    }
  }
  EXPECT_TRUE(saved() == before);
}

TEST_F(ActionTrees, takeWhatTheirEditorChangesAsOneStep) {
  addWait();
  const std::string before = saved();
  const int steps = manager().HistoryIndex();
  click("Wait");
  const auto type = [&](const char* seconds) {
    press("window_actionEditor/text_row/value");
    hands.type(seconds);
    tap("Return");
  };
  type("5");
  add(QD_ActionFlowAddNodeChoice::Switch);
  click("Switch");  // only one editor can be open
  EXPECT_FALSE(Visitor::find("window_actionEditor"));
  tapWithCtrl("Z");
  EXPECT_FALSE(Visitor::find("flow_switch"));
  tapWithCtrl("Z");
  EXPECT_TRUE(saved() == before);
  click("Wait");
  type("5");
  type("7");
  const auto wait = [] { return map().scenarioData.triggers[0]->actionFlowRoots[0]->leafAction; };
  const float last = wait()->floatParam;
  EXPECT_NE(last, 1);
  EXPECT_EQ(manager().HistoryIndex(), steps + 1);
  tapWithCtrl("Z");
  EXPECT_TRUE(saved() == before);
  type("3");  // the editor now changes the restored action
  EXPECT_EQ(manager().HistoryIndex(), steps + 1);
  EXPECT_NE(wait()->floatParam, 1);
  tapWithCtrl("Z");
  tapWithCtrl("Z");
  EXPECT_EQ(outline(), "");
  EXPECT_FALSE(Visitor::find("window_actionEditor/text_row"));  // the action no longer exists
}

// The condition's form must close, or its changes would go into an event that is no longer shown.
TEST_F(ActionTrees, closeTheirConditionWithTheirEvent) {
  add(QD_ActionFlowAddNodeChoice::If);
  click("If");
  EXPECT_TRUE(Visitor::find("conditionWindow"));
  window().SelectTriggerByIndex(1);
  EXPECT_FALSE(Visitor::find("conditionWindow"));
}

TEST_F(ActionTrees, setUpASwitchInAForm) {
  using Types = QD_ScenarioVariable::ValueTypes;
  add(QD_ActionFlowAddNodeChoice::Switch);
  for (const auto& [id, type] : {std::pair("stage", Types::Int), {"name", Types::String}})
    map().scenarioData.variables.push_back(
        std::make_shared<QD_ScenarioVariable>(QD_ScenarioVariable{id, type}));
  click("Switch");
  EXPECT_EQ(shown(inPlayersLanguage("Переменная для switch")), "");  // none selected yet
  pick(1, "stage");
  press("flow_switch/Btn_Close");
  addWait();
  drag(placeOf("Wait"), placeOf("case"));
  const auto cases = [] {
    std::string text;
    const auto& node = *map().scenarioData.triggers[0]->actionFlowRoots[0];
    for (const auto& block : node.switchCases)
      text += block->matchConstant + (block->children.empty() ? "," : "*,");
    return node.switchVariableId + ": " + text;
  };
  EXPECT_EQ(cases(), "stage: 0*,");

  click("Switch");
  press("flow_switch/switch_row/value");
  hands.type("07");
  press("flow_switch/Button1");  // adds a case with the next number, and ends typing
  EXPECT_EQ(cases(), "stage: 7*,8,");
  press("flow_switch/switch_row/down");
  EXPECT_EQ(cases(), "stage: 8,7*,");
  pick(1, "name");
  press("flow_switch/switch_row/value");
  hands.type("door");
  tap("Return");
  EXPECT_EQ(cases(), "name: door,7*,");
  pick(1, "stage");  // which can never be "door"
  EXPECT_EQ(cases(), "name: door,7*,");
  hands.use("question/btn_confirm");
  EXPECT_EQ(cases(), "stage: ,7*,");

  const char* before[] = {"name: door,7*,", "name: 8,7*,", "stage: 8,7*,",
                          "stage: 7*,8,",   "stage: 7*,",  "stage: 0*,"};
  for (const char* expected : before) {
    tapWithCtrl("Z");
    EXPECT_EQ(cases(), expected);
  }
  press("flow_switch/Button1");  // the form now changes the restored switch
  EXPECT_EQ(cases(), "stage: 0*,1,");
}

// The form's template has no row for a case.
TEST_F(ActionTrees, setUpASwitchWithoutRowsOfItsOwn) {
  add(QD_ActionFlowAddNodeChoice::Switch);
  addWait();
  drag(placeOf("Wait"), placeOf("case"));
  click("Switch");
  Visitor::find("flow_switch")->get<InEditor_UI_DynamicEditorFormWindow>()->_switchBranchRowPrefab =
      {};
  const auto cases = [] {
    std::string text;
    for (const auto& block : map().scenarioData.triggers[0]->actionFlowRoots[0]->switchCases)
      text += block->matchConstant + (block->children.empty() ? "," : "*,");
    return text;
  };
  tapWithCtrl("Z");  // rebuilds the form
  tapWithCtrl("Y");
  type("Value of the case", "5");
  EXPECT_EQ(cases(), "5*,");
  type("Value of the case#2", "7");
  FormAuthor::press("Add a branch");
  EXPECT_EQ(cases(), "5*,7,");
  FormAuthor::press("↓ Down");
  EXPECT_EQ(cases(), "7,5*,");
  FormAuthor::press("↑ Up");
  EXPECT_EQ(cases(), "5*,7,");
  FormAuthor::press("Delete#2");
  EXPECT_EQ(cases(), "5*,");
}

TEST_F(ActionTrees, copyTheBranchesOfASwitch) {
  const auto stage = std::make_shared<QD_ScenarioVariable>();
  stage->id = "stage";
  map().scenarioData.variables = {stage};
  add(QD_ActionFlowAddNodeChoice::Switch);
  addWait();
  drag(placeOf("Wait"), placeOf("case"));
  addWait();
  drag(placeOf("Wait", 1), placeOf("default"));
  const auto branches = [] {
    std::string text;
    const auto& node = *map().scenarioData.triggers[0]->actionFlowRoots[0];
    for (const auto& block : node.switchCases)
      text += block->matchConstant + std::string(block->children.size(), '*') + ",";
    return text + std::string(node.switchDefaultChildren.size(), '*');
  };
  const struct {
    const char *branch, *item, *result;
    bool asks = false;
  } steps[] = {
      {"case 0", "Duplicate", "0*,1*,*"},         {"case 0", "Copy", "0*,1*,*"},
      {"case 0", "Paste", "0*,2*,1*,*"},          {"default", "Paste a case", "0*,2*,1*,3*,*"},
      {"default", "Copy", "0*,2*,1*,3*,*"},       {"default", "Paste", "0*,2*,1*,3*,**"},
      {"default", "Clear", "0*,2*,1*,3*,", true}, {"case 2", "Delete", "0*,1*,3*,", true},
  };
  for (const auto& [branch, item, result, asks] : steps) {
    chooseOf(branch, item);
    if (asks) hands.use("question/btn_confirm");
    EXPECT_EQ(branches(), result) << item << " " << branch;
  }
  for (int i = 0; i < 6; ++i) tapWithCtrl("Z");
  EXPECT_EQ(branches(), "0*,*");
}

TEST_F(ActionTrees, areNeverDeeperThanPlayAllows) {
  auto* nodes = &map().scenarioData.triggers[0]->actionFlowRoots;
  for (int depth = 0; depth < 8; ++depth) {
    nodes->push_back(QD_ActionFlowTreeUi::CreateIfNode());
    nodes = &nodes->back()->thenChildren;
  }
  nodes->push_back(QD_ActionFlowTreeUi::CreateLeafForActionType(QD_ActionData::ActionTypes::Wait));
  add(QD_ActionFlowAddNodeChoice::If);
  chooseOf("If", "Copy", 8);
  const std::string before = outline();
  const int steps = manager().HistoryIndex();
  tree().show(*tree().root().find(
      [](const TreeNode& row) { return Formatting::withoutTags(row.name).starts_with("Wait"); }));
  game.frame();
  chooseOf("Wait", "Paste");
  EXPECT_TRUE(status().starts_with("Blocks are nested")) << status();
  EXPECT_EQ(outline(), before);
  EXPECT_EQ(manager().HistoryIndex(), steps);
}

TEST_F(ActionTrees, countTheRoundsOfALoop) {
  add(QD_ActionFlowAddNodeChoice::If);
  add(QD_ActionFlowAddNodeChoice::LoopCount);
  const int steps = manager().HistoryIndex();
  const auto rounds = [] { return map().scenarioData.triggers[0]->actionFlowRoots[1]->loopCount; };
  click("If");
  click("Loop × 1");
  EXPECT_FALSE(Visitor::find("conditionWindow"));
  for (const auto& [typed, stored] : {std::pair("3", 3), {"x", 3}, {"-2", 0}, {"4", 4}}) {
    type("Times", typed);
    EXPECT_EQ(rounds(), stored) << typed;
    EXPECT_EQ(shown("Times"), std::to_string(stored));
  }
  EXPECT_EQ(manager().HistoryIndex(), steps + 3);
  placeOf("Loop × 4");
  for (int i = 0; i < 3; ++i) tapWithCtrl("Z");
  EXPECT_EQ(rounds(), 1);
  EXPECT_EQ(shown("Times"), "1");
  tapWithCtrl("Z");  // undoes adding the loop
  EXPECT_FALSE(has("Times"));
}

TEST_F(ActionTrees, askWhatAnAuthorWantsToKnow) {
  const auto gold = std::make_shared<QD_ScenarioVariable>();
  gold->id = "gold";
  map().scenarioData.variables = {gold};
  add(QD_ActionFlowAddNodeChoice::If);
  add(QD_ActionFlowAddNodeChoice::LoopWhile);
  const auto roots = [] { return map().scenarioData.triggers[0]->actionFlowRoots; };
  roots()[0]->ifConditions.clear();  // as in a damaged map
  const std::string before = saved();
  for (const char* block : {"If", "Loop"}) {
    click(block);
    choose("Condition type:", "Compare a variable");
    choose("Compare:", "Greater");
    type("Value:", "12");
  }
  tapWithCtrl("Z");
  type("Value:", "12");  // the editor now changes the restored condition
  const std::string after = saved();
  for (const auto& conditions : {roots()[0]->ifConditions, roots()[1]->loopWhileConditions}) {
    ASSERT_EQ(conditions.size(), 1u);
    EXPECT_FALSE(conditions[0]->id.empty());
    EXPECT_EQ(conditions[0]->variableId, "gold");
    EXPECT_EQ(conditions[0]->compareValue, "12");
  }
  hands.use("conditionWindow/delete");  // also deletes the loop, as the question says
  EXPECT_TRUE(question().starts_with("Delete \"Loop While ([Global] gold Greater 12)\"?"))
      << question();
  hands.use("question/btn_confirm");
  EXPECT_EQ(outline(), "I{T{}E{}}");
  EXPECT_FALSE(Visitor::find("conditionWindow"));
  tapWithCtrl("Z");
  EXPECT_TRUE(saved() == after);
  for (int i = 0; i < 6; ++i) tapWithCtrl("Z");
  EXPECT_TRUE(saved() == before);
}

// New conditions and actions start with values that exist and fit.
TEST_F(ActionTrees, beginWithoutAMistake) {
  using Value = QD_ScenarioVariable::ValueTypes;
  const auto mistake = [] {
    return window().GetFirstValidationErrorForTrigger(window().GetSelectedTrigger());
  };
  for (const auto& type : engine::enumTable<Value>().members) {
    SCOPED_TRACE(type.name);
    map().scenarioData.triggers[0]->conditions.clear();
    map().scenarioData.triggers[0]->actionFlowRoots.clear();
    auto& variables = map().scenarioData.variables;
    variables.clear();
    // The variable between the two has another type.
    for (const Value value : {Value(type.value), Value((type.value + 1) % 7), Value(type.value)})
      variables.push_back(std::make_shared<QD_ScenarioVariable>(
          QD_ScenarioVariable{"v" + std::to_string(variables.size()), value}));
    hands.use("btn_addCondition");
    EXPECT_EQ(mistake(), "");
    choose("Compare source:", "Variable");
    EXPECT_EQ(mistake(), "");
    EXPECT_EQ(shown("Right variable:"), "v2");
    choose("Variable:", "v1");  // the right variable no longer fits
    EXPECT_EQ(mistake(), "");
    choose("Condition type:", "Properties of a creature");
    EXPECT_EQ(mistake(), "");
    hands.use("conditionWindow/Btn_Close");
    for (const auto& [category, action] :
         {std::pair("Variables", "Variable Operation"), {"Creatures", "Edit Creature"}}) {
      press("btn_actionFlowAddLeaf");
      pick(0, category);
      pick(1, action);
      press("flow_add/Button1");
      EXPECT_EQ(mistake(), "");
    }
  }
}

TEST_F(ActionTrees, areNamedBeforeTheyAreDeleted) {
  addWait();
  click("Wait");
  hands.use("window_actionEditor/delete");
  EXPECT_EQ(question(), "Delete the action \"Wait\"?");
  hands.use("question/btn_confirm");
  EXPECT_EQ(outline(), "");
  hands.use("btn_addCondition");
  choose("Condition type:", "Elapsed time");
  hands.use("conditionWindow/delete");
  EXPECT_EQ(question(), "Delete the condition \"Elapsed time >= 5s since map start\"?");
  hands.use("question/btn_confirm");
  EXPECT_TRUE(map().scenarioData.triggers[0]->conditions.empty());
}

TEST(ActionFlowSteps, leaveTheFlowWhenTheirTextIsBroken) {
  const auto map = std::make_shared<QuarrydeepMap>();
  const auto event = std::make_shared<QD_TriggerData>();
  event->actionFlowRoots = {QD_ActionFlowTreeUi::CreateIfNode()};
  map->scenarioData.triggers = {event};
  int told = 0;
  ScenarioCmd_ApplyActionFlowSnapshot step(map, event->id, "{\"roots\": [", "", [&] { ++told; });
  step.Undo();
  step.Redo();
  EXPECT_EQ(event->actionFlowRoots.size(), 1u);
  EXPECT_EQ(told, 2);
}
