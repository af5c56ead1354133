// Setting up conditions of every type by mouse and keyboard.
#include <filesystem>

#include "engine/assets/resources.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "game/editor/conditions/condition_window.h"
#include "game/editor/core/editor_system.h"
#include "game/editor/events/scenario_window.h"
#include "game/editor/view/editor_camera.h"
#include "game/maps/model/map_model.h"
#include "game/maps/placed/object_id.h"
#include "game/scenario/actions/flow_copy.h"
#include "game/scenario/actions/flow_tree.h"
#include "game/scenario/model/context.h"
#include "tests/editor/form_author.h"

namespace {

using Types = QD_ConditionData::ConditionTypes;
using Value = QD_ScenarioVariable::ValueTypes;
using Condition = std::shared_ptr<QD_ConditionData>;
using Event = std::shared_ptr<QD_TriggerData>;

class Conditions : public FormAuthor {
 protected:
  Conditions() {
    makeMap();
    window = engine::findFirst<InEditor_UI_ScenarioConditionWindow>(
        engine::SceneObject::Inactive::Include);
  }
  void load(const std::string& name) {
    const std::string path = std::string(InEditor_System::Path_MapsFolder) + "/Copy.qdm";
    engine::files::write(path, engine::resources::find<engine::TextAsset>("Maps/" + name)->text);
    ASSERT_TRUE(system().LoadFile_Function(path)) << name;
    game.run(0.1);
  }
  void addVariable(const char* id, Value type) {
    const auto variable = std::make_shared<QD_ScenarioVariable>();
    variable->id = id;
    variable->valueType = type;
    map().scenarioData.variables.push_back(variable);
  }

  // Opens the form as the event's window does.
  void open(const Event& event, const Condition& condition) {
    const auto variables = [event](QD_VariableScopes scope) {
      return scope == QD_VariableScopes::Global ? map().scenarioData.variables
                                                : event->localVariables;
    };
    window->ShowEditor(
        condition,
        {[=](QD_VariableScopes scope) {
           std::vector<std::string> ids;
           for (const auto& variable : variables(scope)) ids.push_back(variable->id);
           return ids;
         },
         [=](QD_VariableScopes scope, const std::string& id) -> const QD_ScenarioVariable* {
           for (const auto& variable : variables(scope))
             if (variable->id == id) return variable.get();
           return nullptr;
         },
         [this] { ++changes; },
         {},
         [=] {
           return QD_ScenarioEventContext::GetPreferredCreatureVariableIdForTrigger(event.get());
         }});
    game.frame();
  }

  engine::Ref<InEditor_UI_ScenarioConditionWindow> window;
  int changes = 0;
};

std::vector<Condition> conditionsOf(const QD_TriggerData& event) {
  std::vector<Condition> all = event.conditions;
  const auto add = [&](const auto& list) { all.insert(all.end(), list.begin(), list.end()); };
  forEachFlowNode(event.actionFlowRoots, [&](const QD_ActionNode& node) {
    add(node.ifConditions);
    add(node.loopWhileConditions);
    if (!node.leafAction) return;
    for (const auto& button : node.leafAction->showCustomButtonsEntries) {
      add(button->showConditions);
      add(button->enableConditions);
    }
  });
  return all;
}

std::string written(const Condition& condition) {
  const auto node = std::make_shared<QD_ActionNode>();
  node->kind = QD_ActionNodeKind::If;
  node->ifConditions = {condition};
  return QD_ActionFlowSerialization::SerializeRoots({node});
}

}  // namespace

TEST_F(Conditions, areNotChangedByLookingAtThem) {
  std::set<Types> seen;
  for (const auto& file : std::filesystem::directory_iterator("content/Maps")) {
    if (file.path().extension() != ".qdm") continue;
    load(file.path().stem().string());
    const std::string before = saved();
    for (const auto& event : map().scenarioData.triggers)
      for (const auto& condition : conditionsOf(*event)) {
        seen.insert(condition->type);
        open(event, condition);
        hands.use("conditionWindow/Btn_Close");
      }
    EXPECT_EQ(saved(), before) << file.path();
    EXPECT_EQ(changes, 0) << file.path();
  }
  EXPECT_GE(seen.size(), 6u);
}

TEST_F(Conditions, areSetUpByHand) {
  struct Row {
    const char *label, *value;
    enum { Chosen, Typed } how = Chosen;
    const char* shown = nullptr;  // shown when opened again; null: `value`
  };
  constexpr auto Typed = Row::Typed;
  const struct {
    const char* type;
    std::vector<Row> rows;
    std::vector<const char*> stored;
  } cases[] = {
      {"Compare a variable",
       {{"Variable:", "isOpen"}, {"Compare:", "NotEqual"}, {"Value:", "TRUE", Typed, "true"}},
       {R"("variableId":"isOpen")", R"("compareType":1)", R"("compareValue":"true")"}},
      {"Compare a variable",
       {{"Variable:", "gold"}, {"Compare source:", "Variable"}, {"Right variable:", "price"}},
       {R"("variableId":"gold")", R"("compareValueSource":1)", R"("rightVariableId":"price")"}},
      {"Properties of a creature",
       {{"Creature source:", "PlayerPet"}, {"Creature field:", "Faction"}, {"Faction:", "Demons"}},
       {R"("creatureSource":1)", R"("creatureParam":6)", R"("compareValue":"Demons")"}},
      {"Properties of a creature",
       {{"Creature source:", "Variable"},
        {"Variable scope:", "Global"},
        {"Creature field:", "HealthPercent"},
        {"Compare:", "Less"},
        {"Value:", "12,5", Typed, "12.5"}},
       {R"("creatureVariableId":"guard")", R"("creatureParam":3)", R"("compareValue":"12.5")"}},
      {"Creature Count Compare",
       {{"Scope:", "WholeMap"}, {"Faction:", "Enemies"}, {"Count:", "-2", Typed}},
       {R"("creatureCountScope":0)", R"("creatureCountFactionFilter":1)", R"("intParam":-2)"}},
      {"Creature Count Compare", {{"Count:", "2.5", Typed, "-2"}}, {R"("intParam":-2)"}},
      {"Elapsed time",
       {{"Seconds since map start:", "12,5", Typed, "12.5"}},
       {R"("compareType":3)", R"("floatParam":12.5)"}},
      {"An event has already run",
       {{"Trigger id:", "the gong", Typed}},
       {R"("stringParam":"the gong")"}},
      {"Object State Compare",
       {{"Object source:", "Variable"},
        {"Variable scope:", "Global"},
        {"Object variable:", "door"},
        {"State:", "UsableObjectEnabled"},
        {"Is:", "False"}},
       {R"("objectStateCompareVariableId":"door")", R"("objectStateCompareKind":2)",
        R"("objectStateCompareExpectTrue":false)"}},
      {"Always true", {}, {R"("type":0)"}},
  };
  addVariable("gold", Value::Int);
  addVariable("price", Value::Int);
  addVariable("isOpen", Value::Bool);
  addVariable("guard", Value::Creature);
  addVariable("door", Value::Object);
  const auto event = std::make_shared<QD_TriggerData>();
  const auto condition = std::make_shared<QD_ConditionData>();
  for (const auto& [type, rows, stored] : cases) {
    SCOPED_TRACE(type);
    open(event, condition);
    choose("Condition type:", type);
    for (const Row& row : rows)
      row.how == Typed ? this->type(row.label, row.value) : choose(row.label, row.value);
    hands.use("conditionWindow/Btn_Close");
    const std::string text = written(condition);
    for (const char* part : stored) EXPECT_NE(text.find(part), text.npos) << part;
    open(event, condition);
    for (const Row& row : rows)
      EXPECT_EQ(shown(row.label), row.shown ? row.shown : row.value) << row.label;
  }
}

// Opening the form changes nothing. Only when something is changed, missing values are set to the
// first available option.
TEST_F(Conditions, chooseWhatTheyLackWhenTheyAreChanged) {
  addVariable("gold", Value::Int);
  const auto event = std::make_shared<QD_TriggerData>();
  event->eventData.type = QD_EventData::EventTypes::OnUnitDied;
  for (const char* id : {"ally", QD_ScenarioEventContextVars::DeadCreature}) {
    event->localVariables.push_back(std::make_shared<QD_ScenarioVariable>());
    event->localVariables.back()->id = id;
    event->localVariables.back()->valueType = Value::Creature;
  }
  const auto condition = std::make_shared<QD_ConditionData>();
  condition->type = Types::VariableCompare;
  open(event, condition);
  EXPECT_EQ(shown("Variable:"), "");
  EXPECT_EQ(condition->variableId, "");
  EXPECT_EQ(changes, 0);
  choose("Compare source:", "Variable");
  EXPECT_EQ(condition->variableId, "gold");
  EXPECT_EQ(condition->rightVariableId, "gold");
  choose("Scope:", "Local");
  choose("Right scope:", "Local");
  EXPECT_EQ(condition->variableId, "ally");
  EXPECT_EQ(condition->rightVariableId, QD_ScenarioEventContextVars::DeadCreature);

  choose("Condition type:", "Properties of a creature");
  EXPECT_EQ(condition->creatureVariableId, QD_ScenarioEventContextVars::DeadCreature);

  addVariable("door", Value::Object);
  choose("Condition type:", "Object State Compare");
  choose("Object source:", "Variable");
  choose("Variable scope:", "Local");
  choose("Variable scope:", "Global");
  EXPECT_EQ(condition->objectStateCompareVariableId, "door");
  choose("Variable scope:", "Local");  // has no such variable
  EXPECT_EQ(condition->objectStateCompareVariableId, "");
}

TEST_F(Conditions, takeTheirObjectFromTheMap) {
  load("TollHouse");
  system().Window_Scenario->Show();
  system().Window_Scenario->OpenSubWindow(window);
  const auto event = map().scenarioData.triggers[0];
  const auto condition = std::make_shared<QD_ConditionData>();
  condition->type = Types::ObjectStateCompare;
  open(event, condition);
  EXPECT_EQ(condition->objectStateCompareObjectId, "");  // none selected yet
  press("Object:", "pick");
  EXPECT_FALSE(Visitor::find("conditionWindow"));
  const auto thing = engine::findAll<UniqueObjOnScene>().front();
  InEditor_CameraController::Instance->SetViewInstant(thing->object().position(), 5);
  game.frame();
  drawAt(thing->object().position());
  EXPECT_TRUE(Visitor::find("conditionWindow"));
  EXPECT_EQ(condition->objectStateCompareObjectId, thing->GetID());
  EXPECT_EQ(changes, 1);
}

TEST_F(Conditions, keepWhatIsTypedWhenSomethingElseIsPressed) {
  const auto event = std::make_shared<QD_TriggerData>();
  const auto first = std::make_shared<QD_ConditionData>(),
             second = std::make_shared<QD_ConditionData>();
  first->type = second->type = Types::TriggerCompleted;
  open(event, first);
  edit("Trigger id:");
  hands.type("gong");
  hands.use("conditionWindow/Btn_Close");
  EXPECT_FALSE(Visitor::find("conditionWindow"));
  open(event, second);
  EXPECT_EQ(first->stringParam, "gong");
  EXPECT_EQ(second->stringParam, "");
}
