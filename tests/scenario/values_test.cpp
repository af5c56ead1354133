// A scenario's variables and conditions, and the texts that show them.
#include "engine/storage/texts.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/scenario/runtime/zone.h"
#include "tests/scenario/played.h"

namespace {

using ScenarioVariables = PlayedScenario;
using enum QD_VariableScopes;
using enum QD_VariableOperationTypes;
using Types = QD_ScenarioVariable::ValueTypes;
using Source = QD_VariableOperationValueSource;

class ScenarioConditions : public PlayedScenario {
 protected:
  using Kinds = QD_ConditionData::ConditionTypes;

  GameManager& run = engine::createObject("run")->add<GameManager>();

  bool holds(QD_ConditionData condition) { return runtime.IsConditionMet(nullptr, condition); }
  int count(QD_CreatureCountFactionFilters filter, const char* zone = nullptr) {
    using enum QD_CreatureCountScopes;
    return runtime.GetCreatureCount(zone ? Zone : WholeMap, zone ? zone : "", "", filter);
  }
};

}  // namespace

TEST_F(ScenarioVariables, operationsKeepTheKindOfAValue) {
  struct Case {
    const char* variable;
    QD_VariableOperationTypes operation;
    Source source;
    const char* operand;
    const char* result;
  };
  const Case cases[] = {
      {"whole", Divide, Source::Constant, "2", "3"},
      {"whole", Modulo, Source::Constant, "2", "1"},
      {"whole", Multiply, Source::Variable, "half", "4"},  // 3.5 is rounded to even
      {"whole", Multiply, Source::Constant, "0.5", "0"},   // 0, because 0.5 is not a whole number
      {"whole", Set, Source::Constant, "2.5", "0"},
      {"whole", Set, Source::Variable, "word", "12"},
      {"whole", Add, Source::Variable, "nobody", "7"},
      {"minus", Modulo, Source::Constant, "2", "-1"},
      {"minus", Modulo, Source::Constant, "-1", "0"},
      {"half", Divide, Source::Constant, "0", "0.5"},
      {"half", Subtract, Source::Variable, "whole", "-6.5"},
      {"word", Set, Source::Variable, "half", "0.5"},
      {"word", Add, Source::Constant, "text", "12"},
      {"flag", Set, Source::Constant, " TRUE ", "True"},
      {"missing", Set, Source::Constant, "1", "missing"},
  };
  declare("whole", Types::Int, "7");
  declare("minus", Types::Int, "-7");
  declare("half", Types::Float, "0.5");
  declare("word", Types::String, "12");
  declare("flag", Types::Bool, "no");
  declare("nobody", Types::Creature, "0");
  for (const Case& one : cases) {
    begin();
    runtime.ExecuteVariableOperation(
        nullptr, std::make_shared<QD_ActionData>(QD_ActionData{.variableId = one.variable,
                                                               .variableOperation = one.operation,
                                                               .valueSource = one.source,
                                                               .rightVariableId = one.operand,
                                                               .value = one.operand}));
    EXPECT_EQ(valueOf(one.variable), one.result) << one.variable << " and " << one.operand;
  }
}

TEST_F(ScenarioVariables, anEmptyCreatureVariableTakesACreature) {
  declare("from", Types::Creature);
  declare("to", Types::Creature);
  begin();
  const auto creature = enter<>({})->_creature;
  runtime.SetVariableValue(nullptr, Global, "from", creature);
  runtime.ExecuteVariableOperation(
      nullptr,
      std::make_shared<QD_ActionData>(QD_ActionData{
          .variableId = "to", .valueSource = Source::Variable, .rightVariableId = "from"}));
  EXPECT_EQ(runtime.ResolveCreatureBySource(nullptr, QD_CreatureSelectionSource::Variable, Global,
                                            "to", ""),
            creature);
}

TEST_F(ScenarioVariables, randomNumbersLieBetweenTheirBounds) {
  declare("n", Types::Int);
  begin();
  const auto draw = [&](const char* least, const char* most) {
    runtime.ExecuteVariableOperation(
        nullptr, std::make_shared<QD_ActionData>(QD_ActionData{
                     .variableId = "n",
                     .valueSource = Source::Query,
                     .variableOperationQueryType = QD_VariableOperationQueryType::RandomRange,
                     .variableOpRandomRangeMinConstant = least,
                     .variableOpRandomRangeMaxConstant = most}));
    return std::stoi(valueOf("n"));
  };
  std::set<int> seen;
  for (int i = 0; i < 100; ++i) seen.insert(draw("3", "1"));
  EXPECT_EQ(seen, (std::set{1, 2, 3}));
  EXPECT_EQ(draw("1.5", "2.5"), 2);
  int greatest = 0;
  for (int i = 0; i < 20; ++i) greatest = std::max(greatest, draw("0", "2147483647"));
  EXPECT_GT(greatest, 1000);
}

TEST_F(ScenarioVariables, changesInsideChangesEndSomewhere) {
  constexpr int links = 70;
  const auto name = [](int i) { return "v" + std::to_string(i); };
  const auto raiseNext = [&](int i) {
    return Flow{act({.type = Actions::VariableOperation, .variableId = name(i), .value = "1"})};
  };
  for (int i = 0; i <= links; ++i) declare(name(i).c_str(), Types::Int);
  for (int i = 0; i < links; ++i)
    when(Events::OnVariableChanged, name(i).c_str(), raiseNext(i + 1));
  QD_TriggerData& first = when(Events::OnCustomEvent, "go", raiseNext(0));
  begin();
  runtime.EmitCustomEvent("go");
  EXPECT_EQ(countLines("Warning: "), 0);
  EXPECT_EQ(countLines("recursion guard hit for variable 'v65'"), 1);
  EXPECT_EQ(valueOf("v65") + valueOf("v66"), "10");
  const QD_TriggerData& heard = *scenario.triggers[3];
  EXPECT_EQ(valueOf("event_changedVariableId", &heard), "v3");
  EXPECT_EQ(valueOf("event_oldValue", &heard) + valueOf("event_newValue", &heard), "01");
  EXPECT_EQ(valueOf("event_changedVariableScope", &heard), "Global");
  EXPECT_EQ(valueOf("event_customEventName", &first), "go");
}

TEST_F(ScenarioVariables, messagesShowThem) {
  declare("hp", Types::Int, "9");
  declare("score", Types::Float, "1.5");
  QD_TriggerData& trigger = when(Events::OnMapStart, "", {});
  trigger.localVariables = {
      std::make_shared<QD_ScenarioVariable>(QD_ScenarioVariable{.id = "hp", .defaultValue = "5"})};
  begin();
  EXPECT_EQ(runtime.FormatMessageWithVariables(scenario.triggers[0],
                                               R"(HP {{hp}}\n{{ nobody }} {{ score }})"),
            "HP 5\n{{ nobody }} 1.5");
  EXPECT_EQ(runtime.FormatScenarioObjectiveTemplate(R"({{hp}}\n)"), "9\n");

  engine::texts::open("content");
  engine::texts::language("de");
  EXPECT_EQ(runtime.FormatScenarioObjectiveTemplate("{{score}}"), "1,5");
  EXPECT_EQ(textOf(1.5f), "1.5");  // to be compared with texts of the map
}

// --- Conditions ---

TEST_F(ScenarioConditions, valuesAreComparedByTheirKind) {
  using enum QD_CompareTypes;
  struct Case {
    bool holds;
    const char* variable;
    QD_CompareTypes compare;
    const char* constant;
  };
  const Case cases[] = {
      {true, "real", Equal, "5.000001"},    {false, "real", NotEqual, "5.000001"},
      {true, "whole", GreaterOrEqual, "5"}, {false, "whole", Greater, "5"},
      {true, "whole", Greater, "7.5"},  // 0, because 7.5 is not a whole number
      {false, "flag", Greater, "false"},    {true, "flag", Equal, "TRUE"},
      {false, "word", Greater, "9"},        {true, "word", NotEqual, "9"},
      {true, "nobody", Equal, "0"},         {false, "missing", NotEqual, "0"},
  };
  declare("whole", Types::Int, "5");
  declare("real", Types::Float, "5");
  declare("flag", Types::Bool, "true");
  declare("word", Types::String, "10");
  declare("nobody", Types::Creature);
  begin();
  for (const Case& one : cases)
    EXPECT_EQ(holds({.type = Kinds::VariableCompare,
                     .variableId = one.variable,
                     .compareType = one.compare,
                     .compareValue = one.constant}),
              one.holds)
        << one.variable << " and " << one.constant;
}

TEST_F(ScenarioConditions, creaturesAreJudgedAndCounted) {
  using enum QD_CreatureCountFactionFilters;
  using Params = QD_CreatureConditionParams;
  const auto hero = enter<PlayerController, Character>({.faction = c::Factions::Human});
  run.playerList = {engine::as<Character>(hero->_creature)};
  const auto rat = enter<AIController, Mob>({.at = {5, 5}});
  const auto friendly = enter<AIController, Mob>({.at = {5, 6}, .faction = c::Factions::Human});
  run.mobsAI = {rat, friendly};
  hero->Pets = {&friendly->object()};
  rat->_creature->creatureID = "rat";
  rat->_creature->HP = 50;
  engine::Ref<engine::SceneObject> place = engine::createObject("place");
  place->position({5, 5});
  place->add<engine::BoxCollider>().size({1, 1});
  place->add<QD_ScenarioZone>().SetZoneId("nest");
  begin();

  EXPECT_EQ(count(Any), 3);
  EXPECT_EQ(count(Enemies), 1);
  EXPECT_EQ(count(Allies), 2);
  EXPECT_EQ(count(PlayerCharacter), 1);
  EXPECT_EQ(count(Any, "nest"), 1);
  EXPECT_EQ(count(PlayerCharacter, "nest"), 0);

  const auto isRat = [&](Params param, const char* value,
                         QD_CompareTypes compare = QD_CompareTypes::Equal) {
    return holds({.type = Kinds::CreaturePropertiesCompare,
                  .compareType = compare,
                  .compareValue = value,
                  .creatureSource = QD_CreatureSelectionSource::MapCreature,
                  .creatureMapCreatureId = "rat",
                  .creatureParam = param,
                  .creatureKind = QD_CreatureConditionKinds::Enemy});
  };
  EXPECT_TRUE(isRat(Params::HealthPercent, "50"));
  EXPECT_TRUE(isRat(Params::Faction, "monster"));
  EXPECT_TRUE(isRat(Params::MobClass, "Animal"));
  EXPECT_TRUE(isRat(Params::Type, ""));
  EXPECT_FALSE(isRat(Params::HasEffect, "poison"));
  rat->_creature->alive = false;
  EXPECT_EQ(count(Enemies), 0);
  rat->_creature->creatureID = "";
  EXPECT_FALSE(isRat(Params::HealthPercent, "7", QD_CompareTypes::NotEqual));  // no such creature
}
