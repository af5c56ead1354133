#include <fmt/format.h>

#include "engine/physics/path.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/usables/doors.h"
#include "game/foundation/percent.h"
#include "game/monsters/mob.h"
#include "game/scenario/runtime/scenario_objective_tracker.h"
#include "tests/maps/toll_house.h"

namespace {

using Operations = QD_VariableOperationTypes;
using Parameters = QD_SpawnBehaviorParameters;
using Objectives = QD_ScenarioObjectiveTracker;
using OnCreature = QD_EditCreatureOperations;
using OnObject = QD_EditObjectOperation;

}  // namespace

TEST_F(TollHouse, spawnedCreaturesGetWhatTheirAuthorWants) {
  const auto valueOf = [](const Creature& creature, Parameters parameter) {
    switch (parameter) {
      case Parameters::Level:
        return float(creature.lvl);
      case Parameters::HP:
        return creature.hpMax;
      case Parameters::Damage:
        return creature.attackDamage;
      case Parameters::MoveSpeed:
        return creature.ctrl->speed_move;
      case Parameters::AttackSpeed:
        return increaseFactor(creature.fightSpeedMod);
      case Parameters::Size:
        return creature.object().localScale().x;
      case Parameters::Color:
        return engine::Colour(creature._defColor).g;
      default:
        return float(creature.faction);
    }
  };
  const struct {
    Parameters parameter;
    Operations operation;
    const char* text;
    float expected;
  } cases[] = {
      {Parameters::Level, Operations::Multiply, "1.5", 5},
      {Parameters::Level, Operations::Divide, "0", 3},
      {Parameters::Level, Operations::Modulo, "2", 3},
      {Parameters::HP, Operations::Set, "0", 1},
      {Parameters::HP, Operations::Add, "20", 120},
      {Parameters::Damage, Operations::Subtract, "1000", 0},
      {Parameters::Damage, Operations::Set, "many", 8},
      {Parameters::MoveSpeed, Operations::Divide, "2", 3},
      {Parameters::AttackSpeed, Operations::Set, "0", 0.01f},
      {Parameters::Size, Operations::Multiply, "0", 0.05f},
      {Parameters::Color, Operations::Set, "FF0000", 0},
      {Parameters::Color, Operations::Set, "#F00", 0},
      {Parameters::Color, Operations::Set, "0, 102, 255", 0.4f},
      {Parameters::Color, Operations::Set, "0.5, 0.5, 0.5, 2", 0.5f / 255},
      {Parameters::Color, Operations::Set, "1, 0", 1},
      {Parameters::Faction, Operations::Set, "demons", 3},
      {Parameters::Faction, Operations::Set, "42", 42},
      {Parameters::Faction, Operations::Set, "nobody", 1},
  };
  const auto model = engine::resources::find<engine::SceneObject>("Mobs/Rat");
  for (const auto& [parameter, operation, text, expected] : cases) {
    const auto rat = engine::spawn(model, {{17, 12, 0}});
    game.frame();
    const auto creature = rat->get<Creature>();
    creature->lvl = 3;
    creature->hpMax = 100;
    creature->attackDamage = 8;
    creature->_defColor = {255, 255, 255, 255};
    rat->get<AIController>()->speed_move = 6;
    runtime->ApplyModifyParameterBehavior(nullptr, creature,
                                          {.type = QD_SpawnBehaviorTypes::ModifyParameter,
                                           .parameter = parameter,
                                           .parameterOperation = operation,
                                           .parameterConstantValue = text});
    EXPECT_NEAR(valueOf(*creature, parameter), expected, 0.003f)
        << engine::enumName(parameter) << " " << text;
    engine::destroy(rat);
  }
}

// A creature applies its level and special power when it starts. Values set before must stay.
TEST_F(TollHouse, spawnedCreaturesHaveExactlyTheStrengthThatIsSet) {
  const auto set = [](Parameters parameter, const char* value) {
    return std::make_shared<QD_SpawnBehaviorData>(
        QD_SpawnBehaviorData{.type = QD_SpawnBehaviorTypes::ModifyParameter,
                             .parameter = parameter,
                             .parameterConstantValue = value});
  };
  const auto action = make({.type = Actions::SpawnCreature});
  action->spawnCreatureEntries = {std::make_shared<QD_SpawnCreatureEntryData>(
      QD_SpawnCreatureEntryData{.prefabPath = "Mobs/GoblinSwordsman"})};
  action->spawnBehaviors = {set(Parameters::HP, "100"), set(Parameters::Damage, "7"),
                            set(Parameters::Level, "50"), set(Parameters::AttackSpeed, "2")};
  runtime->start(runtime->SpawnCreatureCoroutine(nullptr, action));
  play(0.1f);
  ASSERT_EQ(wave().size(), 1u);
  const Creature& goblin = *wave()[0]->_creature;
  EXPECT_EQ(goblin.lvl, 50);
  EXPECT_EQ(std::tuple(goblin.HP, goblin.HP_max(), goblin.attackDamage), std::tuple(100, 100, 7));
  const auto born = engine::resources::find<Mob>("Mobs/GoblinSwordsman");
  EXPECT_FLOAT_EQ(goblin.attackCD, born->attackCD / 2) << "it strikes twice as often";

  // Without such settings, all creatures have their kind's usual level.
  defeatWave();
  action->spawnBehaviors.clear();
  action->spawnCreatureEntries[0]->count = 10;
  runtime->start(runtime->SpawnCreatureCoroutine(nullptr, action));
  play(0.5f);
  EXPECT_EQ(wave().size(), 10u);
  for (const auto& ai : wave()) EXPECT_EQ(ai->_creature->lvl, ai->_creature->normalLvl);
}

TEST_F(TollHouse, heroesAndMonstersCanBeChanged) {
  const auto change = [&](OnCreature operation, float value, bool isShare = false,
                          const char* zone = "") {
    runtime->ExecuteEditCreatureAction(
        nullptr, make({.type = Actions::EditCreature,
                       .editCreatureSource = QD_CreatureSelectionSource::PlayerCharacter,
                       .editCreatureOperation = operation,
                       .editCreatureValueMode = isShare ? QD_EditCreatureValueModes::Percent
                                                        : QD_EditCreatureValueModes::Absolute,
                       .editCreatureValue = value,
                       .editCreatureZoneId = zone}));
  };
  hero->Immortal = false;
  const float highest = hero->HP_max();
  hero->HP = 10;
  change(OnCreature::RestoreHP, -5);
  EXPECT_EQ(hero->HP, 10);
  change(OnCreature::RestoreHP, 25, true);
  EXPECT_NEAR(hero->HP, 10 + highest / 4, 1);
  hero->hpMod = 50;  // from equipment
  change(OnCreature::ModifyMaxHP, 10);
  EXPECT_FLOAT_EQ(hero->HP_max(), highest + 60);
  change(OnCreature::TeleportToZone, 0, false, "west");
  EXPECT_EQ(engine::Vec2(hero->object().position()), engine::Vec2(4.5f, 12));
  change(OnCreature::TeleportToZone, 0, false, "nowhere");
  EXPECT_EQ(engine::Vec2(hero->object().position()), engine::Vec2(4.5f, 12));
  const auto retouch = make({.type = Actions::EditCreature,
                             .editCreatureSource = QD_CreatureSelectionSource::PlayerCharacter,
                             .editCreatureOperation = OnCreature::EditProperties});
  retouch->editCreaturePropertiesSnapshot.creaturePropertiesConfigured = true;
  hero->lvl = 12;
  runtime->ExecuteEditCreatureAction(nullptr, retouch);
  EXPECT_EQ(hero->lvl, 12) << "what he can still learn is his own";
  change(OnCreature::KillInstantly, 0);
  EXPECT_FALSE(hero->alive);

  const auto goblin = engine::spawn(
      engine::resources::find<engine::SceneObject>("Mobs/GoblinSwordsman"), {{17, 12, 0}});
  runtime->SetVariableValue(nullptr, QD_VariableScopes::Global, "guard", goblin->get<Creature>());
  const auto changeGuard = [&](OnCreature operation, float value) {
    runtime->ExecuteEditCreatureAction(
        nullptr, make({.type = Actions::EditCreature,
                       .editCreatureSource = QD_CreatureSelectionSource::Variable,
                       .editCreatureVariableScope = QD_VariableScopes::Global,
                       .editCreatureVariableId = "guard",
                       .editCreatureOperation = operation,
                       .editCreatureValue = value,
                       .editCreatureZoneId = "west"}));
  };
  changeGuard(OnCreature::SetPhysicalSize, 2);  // before it has started and grown with its level
  play(0.1f);
  EXPECT_EQ(goblin->localScale().x, 2);
  changeGuard(OnCreature::TeleportToZone, 0);
  EXPECT_EQ(goblin->get<AIController>()->startPosition, engine::Vec2(4.5f, 12)) << "its home";
}

TEST_F(TollHouse, objectsCanBeSwitchedCommandedAndBroken) {
  const auto change = [&](const char* id, OnObject operation, QD_ActionData more = {}) {
    more.editObjectUniqueId = id;
    more.editObjectOperation = operation;
    runtime->ExecuteEditObjectAction(nullptr, make(std::move(more)));
  };
  change("scales", OnObject::SetActive,
         {.editObjectSetActiveMode = QD_EditObjectSetActiveMode::Switch});
  EXPECT_FALSE(object("scales")->isActive());
  const auto door = object("store-door")->getInChildren<UO_Door>();
  change("store-door", OnObject::RunObjectCommand, {.editObjectCommandId = "door.open"});
  EXPECT_TRUE(door->opened);
  change("gong", OnObject::SetUsableObjectEnabled, {.editObjectBoolParam = false});
  use("gong");
  EXPECT_EQ(valueOf("wave"), "0");

  // A barrel that an action spawned, found by the id that it was given.
  const auto row = std::make_shared<QD_SpawnObjectEntryData>(QD_SpawnObjectEntryData{
      .prefabPath = "Objects/Barrel", .count = 0, .scenarioSpawnObjectId = " keg "});
  row->containerHpConfigured = true;
  row->containerHp = 77;
  runtime->start(runtime->SpawnObjectCoroutine(
      nullptr, make({.spawnTarget = QD_SpawnCreatureTargetTypes::RandomPoint,
                     .spawnObjectEntries = {row, nullptr}})));
  ASSERT_TRUE(object("keg"));
  const auto barrel = object("keg")->getInChildren<Container>();
  EXPECT_EQ(barrel->hp, 77);
  change("keg", OnObject::DestroyObject);
  play(0.5f);
  EXPECT_TRUE(!barrel || barrel->hp <= 0);

  row->prefabPath = "Objects/WellIdol";
  runtime->start(runtime->SpawnObjectCoroutine(
      nullptr, make({.spawnTarget = QD_SpawnCreatureTargetTypes::RandomPoint,
                     .spawnObjectEntries = {row}})));
  // Events for this object, for its kind or for any object must all be triggered, and only once.
  const char* const names[] = {"keg", "main_objective", ""};
  for (const char* name : names)
    CustomMapManager::Current()->CurrentMap->scenarioData.triggers.push_back(
        std::make_shared<QD_TriggerData>(
            QD_TriggerData{.title = name,
                           .eventData = {.type = QD_EventData::EventTypes::OnObjectDestroyed,
                                         .stringParam = name}}));
  engine::log::forget();
  change("keg", OnObject::DestroyObject);
  play(0.5f);
  for (const char* name : names) {
    const std::string heard = fmt::format("Trigger matched: '{}'", name);
    EXPECT_EQ(std::ranges::count_if(engine::log::recent(),
                                    [&](const engine::log::Line& line) {
                                      return line.text.find(heard) != line.text.npos;
                                    }),
              1)
        << name;
  }
  change("gong", OnObject::DestroyObject);
  EXPECT_FALSE(object("gong"));

  row->prefabPath = "Objects/NotMovementZone";
  runtime->start(runtime->SpawnObjectCoroutine(
      nullptr, make({.spawnTarget = QD_SpawnCreatureTargetTypes::RandomPoint,
                     .spawnObjectEntries = {row}})));
  play(0.1f);
  const engine::Vec2 barrier = object("keg")->position();
  EXPECT_FALSE(engine::PathGrid::Instance->isWalkable(
      {engine::toIntNearest(barrier.x), engine::toIntNearest(barrier.y)}));
}

TEST_F(TollHouse, objectivesTakeThePlaceOfQuestsOnlyWhileTheMapIsPlayed) {
  Objectives::SetObjective(5, "The last", true);
  EXPECT_EQ(Objectives::GetResolvedDisplayText(2), "The last");
  EXPECT_EQ(Objectives::GetResolvedDisplayText(5), "");
  Objectives::SetObjective(0, R"(Silver:\n{{silver}})", false);
  runtime->ExecuteVariableOperation(
      nullptr, make({.type = Actions::VariableOperation, .variableId = "silver", .value = "8"}));
  EXPECT_EQ(engine::findByName("questLine1")->child("text")->get<engine::Label>()->text(),
            "Silver:\n8");
  Objectives::ClearAllObjectives();
  EXPECT_TRUE(Objectives::ScenarioObjectiveMode());
  EXPECT_FALSE(engine::findByName("questLine1"));  // not even for quests that the player follows
  engine::scenes::load("mainMenu");
  play(0.3f);
  EXPECT_FALSE(Objectives::ScenarioObjectiveMode());
}
