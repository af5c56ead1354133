// Editing a map's variables and creature pools.
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/editor/conditions/variable_form.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/rows/text_rows.h"
#include "game/maps/model/map_model.h"
#include "tests/editor/form_author.h"

namespace {

using Value = QD_ScenarioVariable::ValueTypes;

class Variables : public FormAuthor {
 protected:
  Variables() { makeMap(); }

  void openFromProperties(const std::string& editor) {
    hands.use("properties");
    hands.use("tabEditors");
    for (const auto& row : engine::findAll<InEditor_UI_DynamicFormSummaryButtonRow>())
      if (row->_txtTitle->text() == editor) return press(*row->_btnAction);
    FAIL() << editor;
  }
  void press(const engine::Button& button) {
    hands.point(button.get<engine::RectTransform>()->onScreen().centre());
    game.run(0.3);
  }
  // Clicks the button or row with this text.
  void press(const std::string& text) {
    for (const auto& label : engine::findAll<engine::Label>()) {
      if (label->text().find(text) == std::string::npos) continue;
      const engine::Rect rect = label->get<engine::RectTransform>()->onScreen();
      hands.point({rect.x + 10, rect.centre().y});
      return game.run(0.3);
    }
    FAIL() << "nothing says " << text;
  }
  void callGoldSilver() {
    hands.use("btn_openScenarioVariablesWindow");
    press("'gold'");
    FormAuthor::press("ID:", "first");
    hands.press("Backspace");
    hands.type("silver");
    hands.press("Return");
    hands.use("question/btn_confirm");
    game.run(0.3);
  }
  static std::string ids(const QD_List<QD_ScenarioVariable>& variables) {
    std::string all;
    for (const auto& variable : variables) all += variable->id + " ";
    return all;
  }
  const QD_List<QD_ScenarioVariable>& global() const { return map().scenarioData.variables; }
};

std::shared_ptr<QD_TriggerData> eventWith(const std::string& variable, QD_VariableScopes scope) {
  const auto event = std::make_shared<QD_TriggerData>();
  const auto condition = std::make_shared<QD_ConditionData>();
  condition->type = QD_ConditionData::ConditionTypes::VariableCompare;
  condition->variableScope = scope;
  condition->variableId = variable;
  event->conditions = {condition};
  return event;
}

}  // namespace

TEST_F(Variables, areMadeRenamedEverywhereAndDeleted) {
  openFromProperties("Global Variables");
  hands.use("variablesWindow/add");
  type("ID:", " gold ");
  choose("Type:", "Bool");
  hands.use("Button1");  // "Add variable"
  ASSERT_EQ(ids(global()), "gold ");
  EXPECT_EQ(global()[0]->valueType, Value::Bool);
  EXPECT_EQ(global()[0]->defaultValue, "false");

  const auto event = eventWith("gold", QD_VariableScopes::Global);
  map().scenarioData.triggers = {event};
  press("'gold'");
  FormAuthor::press("ID:", "first");
  hands.press("Backspace");
  hands.type("silver");
  hands.press("Return");
  hands.use("question/btn_confirm");
  game.run(0.3);
  EXPECT_EQ(ids(global()), "silver ");
  EXPECT_EQ(event->conditions[0]->variableId, "silver");

  hands.use("variablesWindow/delete");
  hands.use("question/btn_confirm");
  game.run(0.3);
  EXPECT_EQ(ids(global()), "");
  EXPECT_FALSE(has("ID:"));  // the form has closed, too
}

TEST_F(Variables, areNotLostWhileTheyAreBeingMade) {
  openFromProperties("Global Variables");
  hands.use("variablesWindow/add");
  type("ID:", "gold");
  hands.use("variablesWindow/Btn_Close");  // only shakes the form
  EXPECT_TRUE(has("ID:"));
  hands.use("variablesWindow/add");  // asks first
  hands.use("question/btn_cancel");
  game.run(0.3);
  EXPECT_EQ(shown("ID:"), "gold");
  hands.use("variablesWindow/add");
  hands.use("question/btn_confirm");
  game.run(0.3);
  EXPECT_EQ(ids(global()), "gold ");
}

TEST_F(Variables, areNotLostWhenTheMapIsLeftWhileTheyAreBeingMade) {
  openFromProperties("Global Variables");
  hands.use("variablesWindow/add");
  type("ID:", "gold");
  hands.use("test");
  hands.use("question/btn_cancel");
  game.run(0.3);
  EXPECT_EQ(shown("ID:"), "gold");
  system().quitting();
  ASSERT_TRUE(system().LoadAutosave());
  EXPECT_EQ(ids(global()), "gold ");
}

TEST_F(Variables, keepTheirNewNameWhenOlderStepsAreUndone) {
  map().scenarioData.variables = {std::make_shared<QD_ScenarioVariable>()};
  map().scenarioData.variables[0]->id = "gold";
  map().scenarioData.triggers = {eventWith("gold", QD_VariableScopes::Global)};
  const auto flow = [] { return map().scenarioData.triggers[0]->actionFlowRoots; };
  hands.use("scenario");
  system().Window_Scenario->SelectTriggerByIndex(0);
  hands.use("btn_actionFlowAddStructuredNode");
  choose("Kind of block", "Switch");
  FormAuthor::press("Create");
  ASSERT_EQ(flow().size(), 1u);
  flow()[0]->switchVariableId = "gold";
  for (int i = 0; i < 2; ++i) {  // the second step has a copy of the switch
    hands.use("btn_actionFlowAddLeaf");
    FormAuthor::press("Add");
  }
  ASSERT_EQ(flow().size(), 3u);
  callGoldSilver();
  ASSERT_EQ(flow()[0]->switchVariableId, "silver");
  InEditor_Manager::Instance->Command_Undo();
  ASSERT_EQ(flow().size(), 2u);
  EXPECT_EQ(flow()[0]->switchVariableId, "silver");
}

TEST_F(Variables, stayWithTheirEventThoughAnotherIsSelected) {
  auto& triggers = map().scenarioData.triggers;
  for (int i = 0; i < 2; ++i) {
    triggers.push_back(eventWith("count", QD_VariableScopes::Local));
    triggers[std::size_t(i)]->localVariables = {std::make_shared<QD_ScenarioVariable>()};
    triggers[std::size_t(i)]->localVariables[0]->id = "count";
  }
  openFromProperties("Global Variables");
  system().Window_Scenario->SelectTriggerByIndex(0);
  hands.use("variablesWindow/scopeLocal");
  press("'count'");
  system().Window_Scenario->SelectTriggerByIndex(1);
  FormAuthor::press("ID:", "first");
  hands.press("Backspace");
  hands.type("deaths");
  FormAuthor::press("ID:", "first");
  hands.use("question/btn_confirm");
  game.run(0.3);
  EXPECT_EQ(ids(triggers[0]->localVariables), "deaths ");
  EXPECT_EQ(triggers[0]->conditions[0]->variableId, "deaths");
  EXPECT_EQ(ids(triggers[1]->localVariables), "count ");
  EXPECT_EQ(triggers[1]->conditions[0]->variableId, "count");
}

TEST_F(Variables, goWithTheirEvent) {
  map().scenarioData.triggers = {eventWith("count", QD_VariableScopes::Local)};
  hands.use("scenario");
  hands.use("btn_openScenarioVariablesWindow");
  hands.use("variablesWindow/scopeLocal");
  hands.use("variablesWindow/add");
  EXPECT_TRUE(has("ID:"));
  hands.use("btn_addCondition");
  choose("Compare:", "Less");  // the newest window is in front
  hands.use("conditionWindow/Btn_Close");
  const auto panel = Visitor::find("variablesWindow")->get<engine::RectTransform>()->onScreen();
  const engine::Vec2 title{panel.centre().x, panel.max().y - 25};
  hands.drag(title, title + engine::Vec2{500, 0});  // so that it doesn't cover the list of events
  hands.use("btn_deleteEvent");
  hands.use("question/btn_confirm");
  game.run(0.3);
  EXPECT_FALSE(has("ID:"));  // the form would add a variable to a deleted event
}

TEST_F(Variables, ofAnEventAreOnlyRead) {
  const auto event = std::make_shared<QD_TriggerData>();
  event->eventData.type = QD_EventData::EventTypes::OnTimerElapsed;
  map().scenarioData.triggers = {event};
  hands.use("scenario");
  hands.use("btn_openScenarioVariablesWindow");
  hands.use("variablesWindow/scopeLocal");
  EXPECT_FALSE(Visitor::find("variablesWindow/delete"));
  press("'event_timerId'");
  EXPECT_TRUE(has("ID:"));
  EXPECT_FALSE(has("Value:"));
}

TEST_F(Variables, areKnownToAnEditorThatStoodOpen) {
  const auto event = std::make_shared<QD_TriggerData>();
  event->id = "event";
  const auto leaf = std::make_shared<QD_ActionNode>();
  leaf->leafAction = std::make_shared<QD_ActionData>();
  leaf->leafAction->type = QD_ActionData::ActionTypes::VariableOperation;
  leaf->leafAction->variableId = "gold";
  event->actionFlowRoots = {leaf};
  map().scenarioData.triggers = {event};
  map().scenarioData.variables = {std::make_shared<QD_ScenarioVariable>()};
  map().scenarioData.variables[0]->id = "gold";
  hands.use("scenario");
  press("gold");
  callGoldSilver();
  hands.use("variablesWindow/Btn_Close");
  hands.use("variable/Btn_Close");
  hands.use("variablesWindow/Btn_Close");
  EXPECT_EQ(shown("Variable:"), "silver");

  const auto choose = [this](const char* added) {
    hands.use("btn_openScenarioVariablesWindow");
    hands.use("variablesWindow/add");
    type("ID:", added);
    hands.use("Button1");  // "Add variable"
    hands.use("variablesWindow/Btn_Close");
    Forms::choose("Variable:", added);
  };
  choose("ore");
  EXPECT_EQ(map().scenarioData.triggers[0]->actionFlowRoots[0]->leafAction->variableId, "ore");
  hands.use("window_actionEditor/Btn_Close");
  hands.use("btn_addCondition");
  choose("tin");
  EXPECT_EQ(map().scenarioData.triggers[0]->conditions[0]->variableId, "tin");
}

TEST(VariableForm, fitsTheDefaultToTheType) {
  const struct {
    Value type;
    const char *before, *after;
  } cases[] = {{Value::Int, " 7", " 7"},     {Value::Int, "1.5", "0"},
               {Value::Float, "1.5", "1.5"}, {Value::Float, "true", "0"},
               {Value::Bool, "1", "false"},  {Value::Object, "5", ""}};
  for (const auto& [type, before, after] : cases) {
    QD_ScenarioVariable variable{.valueType = type, .defaultValue = before};
    QD_ScenarioVariableFormUi::CoerceDefaultValueForType(variable);
    EXPECT_EQ(variable.defaultValue, after) << before;
  }
}

TEST_F(Variables, haveNeighboursInPoolsOfCreatures) {
  auto& pools = map().scenarioData.creatureSpawnPools;
  openFromProperties("Creature Spawn Pools");
  hands.use("poolsWindow/addPool");
  hands.use("poolsWindow/addPool");
  ASSERT_EQ(pools.size(), 2u);
  EXPECT_EQ(pools[1]->poolId, "pool_2");

  const auto event = std::make_shared<QD_TriggerData>();
  const auto leaf = std::make_shared<QD_ActionNode>();
  leaf->leafAction = std::make_shared<QD_ActionData>();
  leaf->leafAction->spawnCreaturePoolId = "pool_2";
  event->actionFlowRoots = {leaf};
  map().scenarioData.triggers = {event};
  type("Pool ID:", "pool");  // the other pool has this id
  EXPECT_EQ(shown("Pool ID:"), "pool_2");
  type("Pool ID:", "bats");
  EXPECT_EQ(pools[1]->poolId, "bats");
  EXPECT_EQ(leaf->leafAction->spawnCreaturePoolId, "bats");

  edit("Display Name:");
  hands.type("Night");
  press("pool — ");  // the first pool's row
  EXPECT_NE(pools[1]->displayName.find("Night"), std::string::npos);
  EXPECT_EQ(pools[0]->displayName, "pool");
  EXPECT_EQ(shown("Pool ID:"), "pool");

  hands.use("poolsWindow/creatures/add");
  EXPECT_TRUE(has("category"));
  press("(bats)");  // closes the window, which would add to the wrong pool
  EXPECT_FALSE(has("category"));
  press("pool — ");
  hands.use("poolsWindow/creatures/add");
  choose("category", "All Creatures");
  press("Adder");
  ASSERT_EQ(pools[0]->entries.size(), 1u);
  EXPECT_TRUE(pools[1]->entries.empty());
  EXPECT_EQ(pools[0]->entries[0]->prefabPath, "Mobs/LairSnake");
  hands.use("poolsWindow/creatures/weight");
  hands.press("Backspace");
  hands.type("3");
  hands.use("poolsWindow/creatures/copy");
  press("bats");  // another pool
  hands.use("poolsWindow/creatures/paste");
  ASSERT_EQ(pools[1]->entries.size(), 1u);
  EXPECT_EQ(pools[1]->entries[0]->weight, 3);
  hands.use("poolsWindow/creatures/delete");
  EXPECT_TRUE(pools[1]->entries.empty());
  EXPECT_EQ(pools[0]->entries.size(), 1u);
  press("pool — ");

  hands.use("poolsWindow/deletePool");
  hands.use("question/btn_confirm");
  game.run(0.3);
  ASSERT_EQ(pools.size(), 1u);
  EXPECT_EQ(shown("Pool ID:"), "bats");
}
