// Actions that spawn waves of monsters, and actions that show menus.
#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "engine/storage/texts.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "engine/ui/widgets/tree_row.h"
#include "engine/ui/widgets/tree_view.h"
#include "game/dungeon/objects/container.h"
#include "game/editor/action_flow/flow_panel.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/list_rows.h"
#include "game/editor/events/scenario_window.h"
#include "game/maps/model/map_model.h"
#include "game/maps/play.h"
#include "game/monsters/mob.h"
#include "game/scenario/runtime/runtime.h"
#include "tests/editor/form_author.h"
#include "tests/start.h"

namespace {

using Value = QD_ScenarioVariable::ValueTypes;

class ActionLists : public FormAuthor {
 protected:
  ActionLists() {
    makeMap();
    hands.use("scenario");
    hands.use("btn_createEvent");
  }

  void addAction(const std::string& category, const std::string& type) {
    hands.use("btn_actionFlowAddLeaf");
    choose("Category", category);
    choose("Action", type);
    pressText("Add");
    hands.use("tv_actionFlowTree/action_row");  // opens it
    game.run(0.4);
  }
  // The first event's action. After an undo, it is another object.
  static QD_ActionData& action() {
    return *map().scenarioData.triggers[0]->actionFlowRoots[0]->leafAction;
  }
  void pressText(const std::string& text) {
    for (const auto& label : engine::findAll<engine::Label>())
      if (label->text() == text) {
        if (const auto list = label->object().getInParents<engine::ScrollView>())
          list->show(*label->get<engine::RectTransform>());
        hands.point(label->get<engine::RectTransform>()->onScreen().centre());
        return game.run(0.3);
      }
    ADD_FAILURE() << "nothing says " << text;
  }
  void tapWithCtrl(const std::string& key) {
    engine::input::fake::key("Left Ctrl", true);
    tap(key);
    engine::input::fake::key("Left Ctrl", false);
    game.frame();
  }
  void begin(const std::string& field, const std::string& text) {  // without finishing
    hands.use(field);
    hands.press("Backspace");
    hands.type(text);
  }
};

}  // namespace

TEST_F(ActionLists, bringAWaveOfMonsters) {
  addAction("Creatures", "Spawn Creatures");
  const std::string before = saved();
  EXPECT_EQ(Visitor::find("spawned/Txt_Count")->get<engine::Label>()->text(), "Count");
  hands.use("spawned/add");
  pressText("Rat");
  begin("spawned/count", "5");
  hands.use("spawned/add");  // also finishes typing
  pressText("Skeleton");
  ASSERT_EQ(action().spawnCreatureEntries.size(), 2u);
  EXPECT_EQ(action().spawnCreatureEntries[0]->prefabPath, "Mobs/Rat");
  EXPECT_EQ(action().spawnCreatureEntries[0]->count, 5);
  begin("spawned/count", "2.5");
  hands.press("Return");
  EXPECT_EQ(Visitor::find("spawned/count")->get<engine::TextInput>()->text(), "5");

  type("Spawn Spread:", "1.5");
  type("Spawn Spread:", "far");
  EXPECT_EQ(shown("Spawn Spread:"), "1.5");
  EXPECT_EQ(action().floatParam, 1.5f);

  press("Creature Group Key:", "pick");
  hands.type("pack");  // into the new field, which is already active
  hands.press("Return");
  EXPECT_EQ(action().spawnCreatureGroupKey, "pack");

  choose("Creature selection:", "Random, by weight");
  begin("spawned/weight", "20000");
  hands.use("spawned/delete");  // finishes typing and rebuilds the list, but must reach its row
  ASSERT_EQ(action().spawnCreatureEntries.size(), 1u);
  EXPECT_EQ(action().spawnCreatureEntries[0]->prefabPath, "Mobs/Skeleton");

  hands.use("behaviours/add");
  hands.use("behaviours/open");
  choose("Type:", "Modify Parameter");
  choose("Parameter:", "Damage");
  choose("Operation:", "Multiply");
  type("Value:", "1,5");
  hands.use("behaviour/Btn_Close");
  ASSERT_EQ(action().spawnBehaviors.size(), 1u);
  EXPECT_EQ(action().spawnBehaviors[0]->parameterConstantValue, "1.5");  // the game reads 1,5 as 15

  hands.use("window_actionEditor/Btn_Close");
  const std::string after = saved();
  tapWithCtrl("Z");
  EXPECT_EQ(saved(), before);  // undoes everything in one step
  tapWithCtrl("Y");
  EXPECT_EQ(saved(), after);

  hands.use("scenarioWindow/Btn_Close");
  hands.use("test");
  ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
  game.run(3);
  ASSERT_EQ(engine::findAll<Mob>().size(), 1u);
  EXPECT_EQ(engine::findFirst<Mob>()->object().templateName(), "Skeleton");
}

TEST_F(ActionLists, takeAWaveFromAPool) {
  const auto add = [](const char* id, const char* creature) {
    map().scenarioData.creatureSpawnPools.push_back(std::make_shared<QD_CreatureSpawnPoolData>(
        QD_CreatureSpawnPoolData{.poolId = id,
                                 .entries = {std::make_shared<QD_SpawnCreatureEntryData>(
                                     QD_SpawnCreatureEntryData{.prefabPath = creature})}}));
  };
  add("vermin", "Mobs/Rat");
  add("bones", "Mobs/Skeleton");
  addAction("Creatures", "Spawn Creatures");
  choose("Creature List Source:", "Pool");
  EXPECT_FALSE(Visitor::find("spawned"));
  EXPECT_EQ(action().spawnCreaturePoolId, "bones");  // the first in alphabetical order
  action().spawnCreaturePoolId.clear();              // as if there had been no pool before
  hands.use("window_actionEditor/Btn_Close");
  hands.use("tv_actionFlowTree/action_row");
  game.run(0.4);
  EXPECT_EQ(shown("Creature Pool:"), "");
  choose("Creature Pool:", "vermin");
  choose("Spawn Rotation:", "Fixed");
  type("Rotation Angle (°):", "400");
  EXPECT_EQ(action().spawnRotationFixedAngle, 360);

  // Changes must not affect the copied behaviour.
  hands.use("behaviours/add");
  hands.use("behaviours/copy");
  hands.use("behaviours/paste");
  hands.use("behaviours/open");
  choose("Type:", "Set as Follower");
  hands.use("behaviour/Btn_Close");
  hands.use("behaviours/paste");
  EXPECT_EQ(action().spawnBehaviors[0]->type, QD_SpawnBehaviorTypes::MoveToZone);
  hands.use("behaviours/open");
  pressText("Delete behavior");
  EXPECT_FALSE(Visitor::find("behaviour"));
  EXPECT_TRUE(action().spawnBehaviors.empty());

  hands.use("window_actionEditor/Btn_Close");
  hands.use("scenarioWindow/Btn_Close");
  hands.use("test");
  ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
  game.run(3);
  ASSERT_EQ(engine::findAll<Mob>().size(), 1u);
  EXPECT_EQ(engine::findFirst<Mob>()->object().templateName(), "Rat");
}

TEST_F(ActionLists, bringThings) {
  addAction("Objects", "Spawn Objects");
  EXPECT_EQ(Visitor::find("spawned/Txt_Title")->get<engine::Label>()->text(), "Object");
  hands.use("spawned/add");
  choose("category", "Containers");
  pressText("Brass-bound chest");
  begin("spawned/count", "2");
  hands.use("spawned/copy");
  hands.use("spawned/add");
  pressText("Barrel");
  auto& things = action().spawnObjectEntries;
  ASSERT_EQ(things.size(), 2u);
  hands.use("spawned/open");
  pressText("Box");
  EXPECT_EQ(things[0]->prefabPath, "Objects/Box");
  EXPECT_EQ(things[0]->count, 2);
  hands.use("spawned/delete");
  EXPECT_EQ(things[0]->prefabPath, "Objects/Barrel");
  hands.use("spawned/paste");
  ASSERT_EQ(things.size(), 1u);
  EXPECT_EQ(things[0]->count, 2);

  hands.use("window_actionEditor/Btn_Close");
  hands.use("scenarioWindow/Btn_Close");
  hands.use("test");
  ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
  game.run(3);
  EXPECT_EQ(engine::findAll<Container>().size(), 2u);
}

TEST_F(ActionLists, bringAChestThatEventsKnow) {
  addAction("Objects", "Spawn Objects");
  hands.use("spawned/add");
  choose("category", "Containers");
  pressText("Brass-bound chest");
  hands.use("spawned/Button_Properties");
  type("Container HP", "77");
  edit("New variable ID");
  hands.press("Backspace");
  hands.type("treasure");
  pressText("Save as variable");  // also finishes typing
  ASSERT_EQ(action().spawnObjectEntries.size(), 1u);
  const auto chest = [] { return action().spawnObjectEntries[0]; };
  EXPECT_EQ(chest()->savedObjectVariableId, "treasure");
  const auto& variables = map().scenarioData.triggers[0]->localVariables;
  ASSERT_EQ(variables.size(), 1u);
  EXPECT_EQ(variables[0]->defaultValue, chest()->scenarioSpawnObjectId);
  EXPECT_TRUE(has("Linked variable"));
  choose("Variable scope", "Global");  // has no such variable
  EXPECT_TRUE(has("Update variable link"));
  hands.use("objectProperties/Btn_Close");
  // Because "Update variable link" was not pressed.
  EXPECT_EQ(chest()->savedObjectVariableScope, QD_VariableScopes::Local);
  hands.use("spawned/Button_Properties");
  EXPECT_EQ(shown("Variable scope"), "Local");
  choose("Variable scope", "Global");
  choose("Variable scope", "Local");
  EXPECT_FALSE(has("Update variable link"));
  choose("Variable target", "New variable");
  type("New variable ID", "hoard");
  EXPECT_TRUE(has("Update variable link"));
  map().scenarioData.variables = {std::make_shared<QD_ScenarioVariable>()};
  choose("Variable scope", "Global");
  type("New variable ID", "var");  // a number variable has this name
  pressText("Variable 'var' is not Object type.");
  pressText("Remove variable link");
  EXPECT_EQ(chest()->savedObjectVariableId, "");
  hands.use("objectProperties/Btn_Close");
  EXPECT_EQ(chest()->containerHp, 77);
  EXPECT_EQ(variables.size(), 1u);
}

// The window edits a hidden chest, which is written back to the action when the window closes.
TEST_F(ActionLists, keepWhatIsSetForAChestWhileTheActionChanges) {
  addAction("Objects", "Spawn Objects");
  hands.use("spawned/add");
  choose("category", "Containers");
  pressText("Brass-bound chest");
  hands.use("window_actionEditor/Btn_Close");
  hands.use("tv_actionFlowTree/action_row");
  game.run(0.4);
  begin("spawned/count", "4");
  hands.use("spawned/Button_Properties");
  type("Container HP", "77");
  tapWithCtrl("Z");  // undoes the count, not the chest's health
  hands.use("objectProperties/Btn_Close");
  EXPECT_EQ(action().spawnObjectEntries[0]->count, 1);
  EXPECT_EQ(action().spawnObjectEntries[0]->containerHp, 77);

  hands.use("spawned/Button_Properties");
  edit("Manual guaranteed loot");
  hands.use("objectProperties/add");
  hands.use("objectProperties/Btn_Close");  // it stays open until the list of items is closed
  game.run(0.5);
  hands.use("item_picker/Btn_Close");
  type("Container HP", "55");
  hands.use("window_actionEditor/Btn_Close");
  hands.use("btn_createEvent");
  EXPECT_EQ(action().spawnObjectEntries[0]->containerHp, 55);
}

TEST_F(ActionLists, keepWhatIsSetForAChestWhenAnotherActionOpens) {
  addAction("Objects", "Spawn Objects");
  hands.use("spawned/add");
  choose("category", "Containers");
  pressText("Brass-bound chest");
  hands.use("window_actionEditor/Btn_Close");
  addAction("UI", "Show Custom Buttons");  // added after the first action, whose form opens
  hands.use("spawned/Button_Properties");
  type("Container HP", "77");
  hands.use("spawned/add");
  const auto& scenario = *system().Window_Scenario;
  const auto& tree = *scenario.get<InEditor_ActionFlowPanel>()->tv_actionFlowTree;
  engine::selection::set(&tree.rowOf(*tree.shown()[1])->object());
  tap("Return");
  EXPECT_EQ(action().spawnObjectEntries[0]->containerHp, 77);
  EXPECT_EQ(scenario.window_actionEditor->editedAction()->type,
            QD_ActionData::ActionTypes::ShowCustomButtons);
  EXPECT_FALSE(Visitor::find("object_picker"));
}

TEST_F(ActionLists, keepEachChestWhenADeletedOneComesBack) {
  addAction("Objects", "Spawn Objects");
  hands.use("spawned/add");
  choose("category", "Containers");
  pressText("Brass-bound chest");
  hands.use("window_actionEditor/Btn_Close");
  auto& chests = action().spawnObjectEntries;
  chests.push_back(std::make_shared<QD_SpawnObjectEntryData>(*chests[0]));
  for (int i : {0, 1}) {
    chests[std::size_t(i)]->containerHpConfigured = true;
    chests[std::size_t(i)]->containerHp = 10 + i;
  }
  hands.use("tv_actionFlowTree/action_row");
  game.run(0.4);
  hands.use("spawned/delete");
  hands.use("spawned/Button_Properties");  // the second entry is now the first
  tapWithCtrl("Z");
  game.run(0.2);
  EXPECT_FALSE(Visitor::find("objectProperties"));
  ASSERT_EQ(action().spawnObjectEntries.size(), 2u);
  EXPECT_EQ(action().spawnObjectEntries[0]->containerHp, 10);
  EXPECT_EQ(action().spawnObjectEntries[1]->containerHp, 11);
}

TEST_F(ActionLists, makeAMenuWithPrices) {
  addAction("UI", "Show Custom Buttons");
  type("Title:", "The smith");
  hands.use("menuButtons/add");
  type("Button ID:", "sword");
  type("Text:", "Buy a sword");
  EXPECT_EQ(Visitor::find("menu_button_form/title")->get<engine::Label>()->text(), "Button: sword");
  hands.use("menu_button_form/toggle");
  type("Cost variable:", "gold");
  type("Cost amount:", "2,5");
  edit("Enable conditions [+ Add]");
  hands.press("Tab");  // without a change
  edit("Show conditions [+ Add]");
  hands.press("Return");
  hands.use("conditionWindow/Btn_Close");
  const auto row =
      Visitor::find("menu_button_form")->getInChildren<InEditor_UI_ScenarioLogicRowItem>();
  EXPECT_TRUE(row->txt_summary->text().starts_with("If [Global] ")) << row->txt_summary->text();
  hands.use("menu_button_form/Btn_Close");
  hands.use("menuButtons/count");  // shows the number rounded
  hands.press("Tab");
  ASSERT_EQ(action().showCustomButtonsEntries.size(), 1u);
  const QD_CustomMenuButtonData button = *action().showCustomButtonsEntries[0];
  EXPECT_EQ(action().showCustomButtonsTitleRaw, "The smith");
  EXPECT_EQ(button.textRaw, "Buy a sword");
  EXPECT_EQ(button.showConditions.size(), 1u);
  EXPECT_TRUE(button.enableConditions.empty());
  ASSERT_EQ(button.costs.size(), 1u);
  EXPECT_EQ(button.costs[0]->resourceVariableId, "gold");
  EXPECT_EQ(button.costs[0]->amount, 2.5f);

  // Deleting a button closes its form. A pasted button is a copy of its own.
  hands.use("menuButtons/copy");
  hands.use("menuButtons/open");
  hands.use("menuButtons/delete");
  EXPECT_FALSE(Visitor::find("menu_button_form"));
  hands.use("menuButtons/paste");
  begin("menuButtons/count", "0");  // makes it free
  hands.use("menuButtons/paste");
  EXPECT_EQ(action().showCustomButtonsEntries[0]->costs.size(), 1u);
}

TEST_F(ActionLists, showTheConditionsOfAButtonInThePlayersLanguage) {
  map().scenarioData.variables = {std::make_shared<QD_ScenarioVariable>(
      QD_ScenarioVariable{.id = "gold", .valueType = Value::Int, .defaultValue = "0"})};
  addAction("UI", "Show Custom Buttons");
  hands.use("menuButtons/add");
  edit("Enable conditions [+ Add]");
  engine::texts::language("de");
  hands.press("Return");
  const auto row =
      Visitor::find("menu_button_form")->getInChildren<InEditor_UI_ScenarioLogicRowItem>();
  EXPECT_EQ(row->txt_summary->text(), "Wenn [Global] gold = 0");
}

TEST_F(ActionLists, loseOneEntryByADoubleClickAndGetANewOneOfItsOwn) {
  const auto stage = std::make_shared<QD_ScenarioVariable>(
      QD_ScenarioVariable{.id = "isOpen", .valueType = Value::Bool, .defaultValue = "false"});
  map().scenarioData.variables = {stage};
  addAction("UI", "Show Custom Buttons");
  const auto ids = [] {
    std::string all;
    for (const auto& button : action().showCustomButtonsEntries) all += button->buttonId + " ";
    return all;
  };
  const auto add = [&] {
    hands.use("menuButtons/add");
    edit("Show conditions [+ Add]");
    hands.press("Return");
    hands.use("conditionWindow/Btn_Close");
    hands.use("menu_button_form/Btn_Close");
  };
  for (int i = 0; i < 3; ++i) add();
  EXPECT_EQ(ids(), "btn1 btn2 btn3 ");
  const auto cross = Visitor::find("menuButtons/delete")->get<engine::RectTransform>()->onScreen();
  hands.point(cross.centre());
  hands.point(cross.centre());
  EXPECT_EQ(ids(), "btn2 btn3 ");
  add();
  EXPECT_EQ(ids(), "btn2 btn3 btn1 ");
  // The new condition's value must fit the type of its variable.
  EXPECT_EQ(action().showCustomButtonsEntries[2]->showConditions[0]->compareValue, "false");
}

TEST_F(ActionLists, makeAMenuThatSells) {
  map().scenarioData.variables = {std::make_shared<QD_ScenarioVariable>(
      QD_ScenarioVariable{.id = "gold", .valueType = Value::Int, .defaultValue = "5"})};
  choose("typeRow", "Custom Menu");
  type("Callback Event ID:", "guard");
  addAction("Creatures", "Spawn Creatures");
  hands.use("spawned/add");
  pressText("Rat");
  hands.use("window_actionEditor/Btn_Close");

  hands.use("btn_createEvent");  // triggered at the start of the map
  addAction("UI", "Show Custom Buttons");
  type("Panel ID:", "guards");
  choose("Callback Event ID:", "guard");
  hands.use("menuButtons/add");
  type("Text:", "Hire a rat");
  hands.use("menu_button_form/toggle");
  type("Cost amount:", "2");
  hands.use("menu_button_form/Btn_Close");
  hands.use("window_actionEditor/Btn_Close");
  const std::string made = saved();
  tapWithCtrl("Z");
  EXPECT_NE(saved(), made);
  tapWithCtrl("Y");
  EXPECT_EQ(saved(), made);
  hands.use("scenarioWindow/Btn_Close");
  hands.use("test");
  ASSERT_TRUE(arrivesAt("CUSTOM_MAP"));
  game.run(2);
  ASSERT_TRUE(engine::findAll<Mob>().empty());
  pressText("Hire a rat");
  game.run(2);
  EXPECT_EQ(engine::findAll<Mob>().size(), 1u);
  QD_ScenarioValue gold;
  CustomMapManager::Current()->scenarioRuntime->TryGetVariableValue(
      nullptr, QD_VariableScopes::Global, "gold", gold);
  EXPECT_EQ(QD_ScenarioRuntime::FormatDebugValue(gold), "3");
}

// Opening a form must not select a variable: this would not be an undo step, or would end redoing.
TEST_F(ActionLists, getNoVariableWhileOneLooks) {
  hands.use("btn_addCondition");
  hands.use("conditionWindow/Btn_Close");
  addAction("Variables", "Variable Operation");
  hands.use("window_actionEditor/Btn_Close");
  hands.use("btn_actionFlowAddLeaf");
  pressText("Add");
  tapWithCtrl("Z");
  map().scenarioData.variables = {std::make_shared<QD_ScenarioVariable>()};
  map().scenarioData.variables[0]->id = "gold";
  const std::string before = saved();
  hands.use("tv_actionFlowTree/action_row");
  hands.use("window_actionEditor/Btn_Close");
  hands.use("lv_conditionsList/event_condition_row");
  hands.use("conditionWindow/Btn_Close");
  EXPECT_EQ(saved(), before);
  tapWithCtrl("Y");
  EXPECT_EQ(map().scenarioData.triggers[0]->actionFlowRoots.size(), 2u);
}

// Fields that show a rounded number must not change it, either.
TEST_F(ActionLists, changeNothingWhileOneLooks) {
  addAction("Creatures", "Spawn Creatures");
  hands.use("spawned/add");
  pressText("Rat");
  hands.use("behaviours/add");
  hands.use("window_actionEditor/Btn_Close");
  action().spawnBehaviors[0]->arriveDistance = 1.23456f;
  const std::string before = saved();
  hands.use("tv_actionFlowTree/action_row");
  game.run(0.4);
  hands.use("behaviours/open");
  edit("Arrive distance:");
  hands.press("Tab");
  hands.use("behaviour/Btn_Close");
  hands.use("spawned/count");
  hands.press("Tab");
  hands.use("spawned/Button_Properties");
  choose("Variable scope", "Global");
  hands.use("creatureProperties/Btn_Close");
  hands.use("spawned/Button_Properties");
  EXPECT_EQ(shown("Variable scope"), "Local");
  hands.use("creatureProperties/Btn_Close");
  EXPECT_EQ(saved(), before);
}
