// Setting up actions of every type by mouse and keyboard.
#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/ui/text/label.h"
#include "game/editor/actions/action_window.h"
#include "game/editor/core/editor_manager.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/core/zone_ids.h"
#include "game/editor/events/scenario_window.h"
#include "game/foundation/constants.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/placed_settings.h"
#include "game/scenario/actions/flow_copy.h"
#include "game/scenario/actions/flow_tree.h"
#include "tests/editor/form_author.h"

namespace {

using Types = QD_ActionData::ActionTypes;
using Value = QD_ScenarioVariable::ValueTypes;
using Ids = std::vector<std::string>;

class ActionForms : public FormAuthor {
 protected:
  ActionForms() {
    makeMap();
    const auto scenario = system().Window_Scenario;
    scenario->Show();
    window = engine::spawn(engine::resources::find<engine::SceneObject>("ui/editor/actions/action"),
                           &scenario->object())
                 ->get<InEditor_UI_ScenarioActionWindow>();
    window->object().name = "actionWindow";
  }

  std::shared_ptr<QD_TriggerData> addEvent() {
    const auto event = std::make_shared<QD_TriggerData>();
    const auto leaf = std::make_shared<QD_ActionNode>();
    leaf->leafAction = std::make_shared<QD_ActionData>();
    leaf->leafAction->type = Types::Victory;
    event->actionFlowRoots = {leaf};
    map().scenarioData.triggers.push_back(event);
    return event;
  }
  void addVariables(std::initializer_list<std::pair<const char*, Value>> variables) {
    for (const auto& [id, type] : variables) {
      const auto variable = std::make_shared<QD_ScenarioVariable>();
      variable->id = id;
      variable->valueType = type;
      map().scenarioData.variables.push_back(variable);
    }
  }

  static std::string flows() {
    std::string text;
    for (const auto& event : map().scenarioData.triggers)
      text += QD_ActionFlowSerialization::SerializeRoots(event->actionFlowRoots) + "\n";
    return text;
  }

  void open(const std::shared_ptr<QD_TriggerData>& event,
            const std::shared_ptr<QD_ActionData>& action) {
    const auto variables = [event](QD_VariableScopes scope) {
      return scope == QD_VariableScopes::Global ? map().scenarioData.variables
                                                : event->localVariables;
    };
    window->ShowEditor(action, {[=](QD_VariableScopes scope) {
                                  Ids ids;
                                  for (const auto& variable : variables(scope))
                                    ids.push_back(variable->id);
                                  return ids;
                                },
                                [=](QD_VariableScopes scope, const std::string& id) {
                                  for (const auto& variable : variables(scope))
                                    if (variable->id == id) return variable;
                                  return std::shared_ptr<QD_ScenarioVariable>();
                                },
                                [this] { return zones; },
                                [this] { ++changes; },
                                [] {},
                                {},
                                [] { return Ids{"dam breaks"}; },
                                {},
                                {},
                                {}});
  }

  engine::Ref<InEditor_UI_ScenarioActionWindow> window;
  Ids zones{"altar", "gate"};
  int changes = 0;
};

}  // namespace

// Opening an action's form must not change the action.
TEST_F(ActionForms, leaveEveryBuiltInMapAsItIs) {
  int seen = 0;
  for (const auto& file : std::filesystem::directory_iterator("content/Maps")) {
    if (file.path().extension() != ".qdm") continue;
    const std::string path = std::string(InEditor_System::Path_MapsFolder) + "/Copy.qdm";
    const auto asset =
        engine::resources::find<engine::TextAsset>("Maps/" + file.path().stem().string());
    engine::files::write(path, asset->text);
    ASSERT_TRUE(system().LoadFile_Function(path)) << file.path();
    game.frame();
    const std::string before = saved();
    zones = QD_MapEditorZoneIds::CollectSpawnZoneIds();
    for (const auto& event : map().scenarioData.triggers)
      forEachFlowNode(event->actionFlowRoots, [&](QD_ActionNode& node) {
        if (!node.leafAction) return;
        open(event, node.leafAction);
        game.frame();
        window->Btn_Close();
        ++seen;
      });
    EXPECT_EQ(saved(), before) << file.path();
    EXPECT_EQ(changes, 0) << file.path();
  }
  EXPECT_GT(seen, 100);
}

TEST_F(ActionForms, setWhatEachTypeNeeds) {
  struct Row {
    const char *label, *value;
    enum { Chosen, Typed } how = Chosen;
    const char* shown = nullptr;  // shown when opened again; null: `value`
  };
  struct Case {
    const char* type;
    std::vector<Row> rows;
    std::vector<const char*> stored;
  };
  constexpr auto Typed = Row::Typed;
  const Case cases[] = {
      {"Wait", {{"Wait Seconds:", "2,5", Typed, "2.5"}}, {R"("floatParam":2.5)"}},
      {"Start Timer",
       {{"New timer id:", " flood ", Typed}, {"Duration (sec):", "3.5", Typed}},
       {R"("stringParam":"flood")", R"("floatParam":3.5)", R"("intParam":4)"}},
      {"Variable Operation",
       {{"Variable:", "gold"},
        {"Operation:", "Add"},
        {"Value Source:", "Constant"},
        {"Value (Int):", "007", Typed, "7"}},
       {R"("variableId":"gold")", R"("variableOperation":1)", R"("value":"7")"}},
      {"Variable Operation",
       {{"Variable:", "speed"}, {"Value Source:", "Variable"}, {"Source Variable:", "speed"}},
       {R"("variableId":"speed")", R"("valueSource":1)", R"("rightVariableId":"speed")"}},
      {"Variable Operation",
       {{"Value Source:", "Query"},
        {"Query Type:", "Creature Count"},
        {"Scope:#2", "Zone"},
        {"Zone:", "gate"},
        {"Faction:", "Allies"}},
       {R"("valueSource":2)", R"("variableOpCreatureCountScope":1)",
        R"("variableOpCreatureCountZoneId":"gate")",
        R"("variableOpCreatureCountFactionFilter":2)"}},
      {"Variable Operation",
       {{"Query Type:", "Random Range"},
        {"Min Value:", "0,5", Typed, "0.5"},
        {"Max Source:", "Variable"},
        {"Max Variable:", "speed"}},
       {R"("variableOperationQueryType":1)", R"("variableOpRandomRangeMinConstant":"0.5")",
        R"("variableOpRandomRangeMaxVariableId":"speed")"}},
      {"Spawn Creatures",
       {{"Creature selection:", "One at random"},
        {"Spawn Target:", "NearestPlayer"},
        {"Spawn Spread:", "25", Typed, "10"},
        {"Delay Between Spawns (sec):", "0.25", Typed}},
       {R"("spawnEntryMode":1)", R"("spawnTarget":1)", R"("floatParam":10.0)",
        R"("spawnDelaySeconds":0.25)"}},
      {"Spawn Objects",
       {{"Spawn Target:", "RandomPoint"}, {"Spawn Spread:", "2", Typed}},
       {R"("spawnTarget":2)", R"("floatParam":2.0)"}},
      {"Edit Creature",
       {{"Target source:", "PlayerCharacter"},
        {"Operation:", "Modify Damage"},
        {"Value mode:", "Percent"},
        {"Value:", "-12.5", Typed}},
       {R"("editCreatureSource":0)", R"("editCreatureOperation":4)", R"("editCreatureValueMode":1)",
        R"("editCreatureValue":-12.5)"}},
      {"Edit Creature",
       {{"Operation:", "Teleport To Zone"}, {"Zone ID:", "gate"}},
       {R"("editCreatureOperation":6)", R"("editCreatureZoneId":"gate")"}},
      {"Edit Object",
       {{"Object source:", "Variable"},
        {"Variable scope:", "Global"},
        {"Object variable:", "door"},
        {"Operation:", "Set Active"},
        {"Active Mode:", "Variable"},
        {"Variable Scope:", "Global"},
        {"Bool Variable:", "isOpen"}},
       {R"("editObjectSource":1)", R"("editObjectVariableId":"door")",
        R"("editObjectSetActiveMode":2)", R"("editObjectBoolVariableId":"isOpen")"}},
      {"Edit Object",
       {{"Operation:", "Set Usable Object Enabled"}, {"Value:", "False"}},
       {R"("editObjectOperation":2)", R"("editObjectBoolParam":false)"}},
      {"Show Message",
       {{"Message Text:", "The water {{speed}} rises", Typed},
        {"Animation:", "PingPong"},
        {"Font Size:", "0", Typed, "1"},
        {"Hide Delay (sec):", "-4", Typed, "0"}},
       {R"("stringParam":"The water {{speed}} rises")", R"("showMessageAnimation":1)",
        R"("showMessageFontSize":1)", R"("floatParam":0.0)"}},
      {"Show Notification",
       {{"Notification Text:", "Run!", Typed}, {"Duration (seconds):", "6", Typed}},
       {R"("stringParam":"Run!")", R"("floatParam":6.0)"}},
      {"Show Custom Buttons", {}, {R"("type":14)"}},
      {"Scenario Objective",
       {{"Operation:", "SetObjective"},
        {"Slot:", "Slot 3"},
        {"Text:", "Leave the well", Typed},
        {"Completed:", "True"}},
       {R"("scenarioObjectiveSlot":2)", R"("scenarioObjectiveText":"Leave the well")",
        R"("scenarioObjectiveCompleted":true)"}},
      {"Add Perk Progress",
       {{"Mode:", "Custom Value"}, {"Value Source:", "Constant"}, {"Value:", "3", Typed}},
       {R"("addPerkProgressFullUpgrade":false)", R"("addPerkProgressValue":"3")"}},
      {"Victory", {}, {R"("type":4)"}},
      {"Defeat", {}, {R"("type":5)"}},
      {"Emit Custom Event",
       {{"Custom Event ID:", "dam breaks"}},
       {R"("stringParam":"dam breaks")"}},
      {"Stop Execution", {}, {R"("type":15)"}},
      {"Break Current Block", {}, {R"("type":16)"}},
      {"Execution — Continue", {}, {R"("type":17)"}},
  };
  addVariables({{"gold", Value::Int},
                {"speed", Value::Float},
                {"isOpen", Value::Bool},
                {"door", Value::Object}});
  const auto event = addEvent();
  const auto action = event->actionFlowRoots[0]->leafAction;
  std::set<Types> done;
  for (const auto& [type, rows, stored] : cases) {
    SCOPED_TRACE(type);
    open(event, action);
    choose("type", type);
    for (const Row& row : rows)
      row.how == Typed ? this->type(row.label, row.value) : choose(row.label, row.value);
    hands.use("actionWindow/Btn_Close");
    EXPECT_FALSE(Visitor::find("actionWindow"));

    const std::string text = QD_ActionFlowSerialization::SerializeRoots(event->actionFlowRoots);
    for (const char* part : stored) EXPECT_NE(text.find(part), text.npos) << part;
    open(event, action);
    for (const Row& row : rows)
      if (has(row.label))  // new ids are now offered by another row
        EXPECT_EQ(shown(row.label), row.shown ? row.shown : row.value) << row.label;
    done.insert(action->type);
    addEvent()->actionFlowRoots = QD_ActionFlowSerialization::CloneRoots(event->actionFlowRoots);
  }
  EXPECT_EQ(done.size(), 18u);

  const std::string before = flows();
  hands.use("actionWindow/Btn_Close");
  hands.use("scenarioWindow/Btn_Close");
  hands.use("saveMap");
  map().scenarioData.triggers.clear();
  ASSERT_TRUE(system().LoadFile_Function(system().currentMapPath()));
  EXPECT_EQ(flows(), before);
}

// Selecting a type resets the action, even if the type was selected before.
TEST_F(ActionForms, giveATypeItsDefaults) {
  const auto event = addEvent();
  QD_ActionData& action = *event->actionFlowRoots[0]->leafAction;
  action.type = Types::EditCreature;
  action.editCreatureSource = QD_CreatureSelectionSource::PlayerPet;
  action.editCreatureOperation = QD_EditCreatureOperations::KillInstantly;
  action.editObjectBoolParam = action.scenarioObjectiveVisible = false;
  action.scenarioObjectiveText = "Run";
  open(event, event->actionFlowRoots[0]->leafAction);
  choose("type", "Edit Creature");
  EXPECT_EQ(action.editCreatureSource, QD_CreatureSelectionSource::Variable);
  EXPECT_EQ(action.editCreatureOperation, QD_EditCreatureOperations::RestoreHP);
  choose("type", "Edit Object");
  EXPECT_TRUE(action.editObjectBoolParam);
  choose("type", "Scenario Objective");
  EXPECT_TRUE(action.scenarioObjectiveVisible);
  EXPECT_EQ(action.scenarioObjectiveText, "");
  choose("Operation:", "SetCompleted");
  EXPECT_TRUE(action.scenarioObjectiveCompleted);
}

// Whatever a form shows as selected must also be saved.
TEST_F(ActionForms, offerTheCommandsOfTheChosenObject) {
  openMap("TollHouse");
  const auto event = addEvent();
  const auto action = event->actionFlowRoots[0]->leafAction;
  open(event, action);
  choose("type", "Edit Object");
  choose("Operation:", "Run Object Command");
  choose("Object:", "The toll gong");
  EXPECT_EQ(shown("Command:"), "No commands available");
  choose("Object:", "Door");
  EXPECT_EQ(shown("Command:"), "Door: Close");
  EXPECT_EQ(action->editObjectCommandId, "door.close");
  choose("Object:", "Gong");  // has no commands
  EXPECT_EQ(action->editObjectCommandId, "");
  choose("Object source:", "Variable");  // the variable may refer to the door
  EXPECT_EQ(shown("Command:"), "Door: Close");
  choose("Object source:", "On Map");

  choose("Operation:", "Edit Properties");
  press("Open object properties");
  EXPECT_FALSE(has("Label"));  // which would be the object's own name
  hands.use("objectProperties/Btn_Close");
}

TEST_F(ActionForms, changeOnlyWhatIsChangedInACreature) {
  openMap("FloodedWell");
  for (const auto* creature : manager().CreaturesParent->children())
    creature->get<EditorProperties_Creature>()->faction = c::Factions::Human;
  const auto event = addEvent();
  const auto action = event->actionFlowRoots[0]->leafAction;
  auto& changes = action->editCreaturePropertiesSnapshot;
  changes.creatureGuaranteedDeathLootEnabled = true;
  changes.creatureGuaranteedDeathLootEntries = {{.itemName = "ruby"}};
  open(event, action);
  choose("type", "Edit Creature");
  choose("Target source:", "MapCreature");
  choose("Operation:", "Edit Properties");
  press("Open creature properties");
  EXPECT_EQ(shown("Faction"), "Human");
  EXPECT_FALSE(has("Group for events"));  // the action has its own group setting
  hands.use("creatureProperties/Btn_Close");
  EXPECT_FALSE(changes.creaturePropertiesConfigured);
  EXPECT_TRUE(changes.hasLoot());

  changes = {};
  open(event, action);
  game.run(0.5);
  const auto isEmpty = [] {
    return std::ranges::any_of(engine::findAll<engine::Label>(), [](const auto& label) {
      return label->text().find("Snapshot is empty") != std::string::npos;
    });
  };
  EXPECT_TRUE(isEmpty());
  press("Open creature properties");
  choose("Faction", "Demons");
  hands.use("creatureProperties/Btn_Close");
  game.frame();
  EXPECT_EQ(changes.creatureFaction, int(c::Factions::Demons));
  EXPECT_FALSE(isEmpty());
}

TEST_F(ActionForms, keepWhatIsTypedWhenSomethingElseIsPressed) {
  const auto event = addEvent();
  const auto first = event->actionFlowRoots[0]->leafAction,
             second = addEvent()->actionFlowRoots[0]->leafAction;
  first->type = second->type = Types::ShowMessage;
  open(event, first);
  edit("Message Text:");
  hands.type("Run");
  choose("Animation:", "PingPong");  // clicked while typing: the first click opens it
  EXPECT_EQ(first->stringParam, "Run");
  EXPECT_EQ(first->showMessageAnimation, QD_ShowMessageAnimation::PingPong);
  edit("Message Text:");
  hands.type("Stay");
  hands.use("actionWindow/Btn_Close");
  EXPECT_FALSE(Visitor::find("actionWindow"));
  open(event, second);
  EXPECT_EQ(first->stringParam, "Stay");
  EXPECT_EQ(second->stringParam, "");
}

TEST_F(ActionForms, storeAConstantAsItsVariableNeedsIt) {
  const struct {
    const char *variable, *typed, *stored;
  } cases[] = {
      {"gold", "007", "7"},         {"gold", "1.5", "0"},      {"speed", "1.23456", "1.235"},
      {"speed", "1,5", "1.5"},      {"speed", "inf", "0"},     {"isOpen", "TRUE", "true"},
      {"isOpen", "maybe", "false"}, {"place", "0", "altar"},   {"place", "gate", "gate"},
      {"guard", " Bob ", "Bob"},    {"name", " Bob ", " Bob "}};
  addVariables({{"gold", Value::Int},
                {"speed", Value::Float},
                {"isOpen", Value::Bool},
                {"place", Value::CustomZone},
                {"guard", Value::Creature},
                {"name", Value::String}});
  const auto event = addEvent();
  const auto action = event->actionFlowRoots[0]->leafAction;
  action->type = Types::VariableOperation;
  for (const auto& [variable, typed, stored] : cases) {
    action->variableId = "";
    action->value = typed;
    open(event, action);
    EXPECT_EQ(action->value, typed);
    choose("Variable:", variable);
    EXPECT_EQ(action->value, stored) << variable;
  }
  // Calculations are only possible with numbers.
  choose("Variable:", "gold");
  choose("Operation:", "Multiply");
  choose("Variable:", "speed");
  EXPECT_EQ(action->variableOperation, QD_VariableOperationTypes::Multiply);
  action->variableId = "name";
  open(event, action);
  choose("Operation:", "Set");
  EXPECT_EQ(action->variableOperation, QD_VariableOperationTypes::Set);
  choose("Value Source:", "Variable");
  EXPECT_EQ(action->rightVariableId, "name");
  choose("Source Scope:", "Local");  // has no variables
  EXPECT_EQ(action->rightVariableId, "");
}

// Without dropdowns, names are typed.
TEST_F(ActionForms, takeTypedNames) {
  addVariables({{"gold", Value::Int}, {"speed", Value::Float}});
  const auto event = addEvent();
  const auto action = event->actionFlowRoots[0]->leafAction;
  open(event, action);
  window->_comboboxRowPrefab = {};
  choose("type", "Spawn Objects");
  type("Spawn Target:", "nearestplayer");
  type("Spawn Target:", "Moon");
  EXPECT_EQ(action->spawnTarget, QD_SpawnCreatureTargetTypes::NearestPlayer);
  choose("type", "Variable Operation");
  choose("variableId", "speed");
  type("Operation:", "add");
  type("Value Source:", "Query");
  type("Query Type:", "random range");
  EXPECT_EQ(action->variableId, "speed");
  EXPECT_EQ(action->variableOperation, QD_VariableOperationTypes::Add);
  EXPECT_TRUE(has("Max Value:"));
}
