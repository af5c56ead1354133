/*
 * Plays scenarios on the sample map from start to end: the waves called by the gong, and creatures
 * spawned by actions built in the tests. Such an action goes to `SpawnCreatureCoroutine`, which
 * the runtime runs over the following frames, so each test plays on before it looks for the
 * creatures. Enemies are then found through `wave`, and hired guards through the hero's `Pets`.
 * The waits are part of the checks, since they must be long enough for spawning, walking and the
 * scenario's reactions.
 */
#include "engine/ui/text/label.h"
#include "game/foundation/constants.h"
#include "game/heroes/control/player_controller.h"
#include "game/maps/placed/side.h"
#include "game/monsters/mob.h"
#include "game/scenario/runtime/scenario_objective_tracker.h"
#include "game/scenario/runtime/zone.h"
#include "game/ui/result/death_screen.h"
#include "tests/maps/toll_house.h"

using Objectives = QD_ScenarioObjectiveTracker;

// Goes through the whole scenario in order. Each part depends on the state left by the one before,
// so the waits and strikes cannot be moved on their own.
TEST_F(TollHouse, threeWavesComeAndEachIsBeatenOnce) {
  const auto line = engine::findByName("questLine1");
  EXPECT_EQ(line->child("text")->get<engine::Label>()->text(),
            "Strike the gong to call the toll-takers");
  use("gong");
  play(0.1f);
  // Monsters of a wave appear one after another. After 0.1 seconds there is one, and killing it
  // now must not count as beating the wave.
  EXPECT_EQ(wave().size(), 1u);
  defeatWave();  // before all have appeared
  play(0.3f);
  EXPECT_EQ(valueOf("isCalled"), "True");
  use("gong");
  play(2.5f);
  EXPECT_EQ(valueOf("wave"), "1");  // the second strike has no effect
  // Four monsters belong to the wave, and the first is already dead.
  EXPECT_EQ(wave().size(), 3u);
  EXPECT_EQ(line->child("text")->get<engine::Label>()->text(), "Beat wave 1 of 3");
  defeatWave();
  play(1);
  EXPECT_EQ(valueOf("silver"), "9");  // 3 at the start, 1 for each of 4 monsters, 2 for the wave
  EXPECT_TRUE(Objectives::GetSlotCompleted(0));
  use("gong");  // struck by accident during the fight
  play(3);
  EXPECT_EQ(valueOf("wave"), "1");
  EXPECT_EQ(valueOf("isCalled"), "False");

  // The monsters come from two sides, walk to the middle and stay there.
  use("gong");
  play(3);
  const auto marching = wave();
  EXPECT_GE(marching.size(), 2u);
  // The hero is moved away from his place before the march is measured.
  hero->object().position({14, 5});
  play(12);
  const engine::Vec2 yard =
      QD_ScenarioZone::FindStableInstanceForZoneId("yard")->GetMarchDestinationWorld();
  // Being within 4 units is enough, since several monsters share one destination and cannot all
  // stand on it.
  for (const auto& ai : marching)
    EXPECT_LT((engine::Vec2(ai->object().position()) - yard).length(), 4)
        << ai->object().name << " at " << ai->object().position().x << ", "
        << ai->object().position().y;
  defeatWave();
  play(4);
  EXPECT_EQ(valueOf("isCalled"), "False");

  use("gong");
  play(0.2f);
  // The first monster of the third wave is the leader. His level and size are checked early,
  // before the rest of the wave has come.
  const auto leader = wave().at(0)->_creature;
  EXPECT_EQ(leader->lvl, 3);
  EXPECT_FLOAT_EQ(leader->object().localScale().x, 1.5f);
  play(4);
  // The run must not end while the last wave is alive. The result screen is expected only after
  // its defeat, and some seconds later.
  EXPECT_FALSE(DeathScreenNew::isOpen());
  defeatWave();
  play(1);
  use("gong");
  play(1);
  EXPECT_TRUE(wave().empty()) << "that was the last";
  play(6);
  EXPECT_TRUE(DeathScreenNew::isOpen());
}

TEST_F(TollHouse, hiredGuardsFollowAndAreNoEnemies) {
  const auto run = GameManager::Instance;
  const auto hire = make({.type = Actions::SpawnCreature,
                          .floatParam = 1,
                          .spawnTarget = QD_SpawnCreatureTargetTypes::NearestPlayer});
  hire->spawnCreatureEntries = {std::make_shared<QD_SpawnCreatureEntryData>(
      QD_SpawnCreatureEntryData{.prefabPath = "Mobs/Guardsman_Warrior"})};
  // Two behaviours are given together: one sends the guard to the hero, the other makes him a
  // follower, which puts him into `Pets`.
  hire->spawnBehaviors = {std::make_shared<QD_SpawnBehaviorData>(
                              QD_SpawnBehaviorData{.type = QD_SpawnBehaviorTypes::MoveToCharacter}),
                          std::make_shared<QD_SpawnBehaviorData>(
                              QD_SpawnBehaviorData{.type = QD_SpawnBehaviorTypes::SetAsFollower})};
  runtime->start(runtime->SpawnCreatureCoroutine(nullptr, hire));
  play(0.2f);
  // A reference to the hero's own list, so later reads show its current content.
  const auto& pets = hero->ctrl->Pets;
  ASSERT_EQ(pets.size(), 1u);
  EXPECT_EQ(pets[0]->get<Creature>()->faction, c::Factions::Human);
  // Guards are not counted as mobs. The floor must not count as cleared either, because that takes
  // an enemy who was there and is gone.
  EXPECT_EQ(run->mobsCount, 0);
  EXPECT_FALSE(run->floorWasCleared) << "there was no enemy";
  const auto traitor =
      engine::spawn(engine::resources::find<engine::SceneObject>("Mobs/Rat"), {{17, 12, 0}});
  // The rat is spawned directly, not by the scenario, and has to be added to the run by hand to be
  // counted.
  run->AddMob(traitor->get<AIController>(), true);
  play(0.1f);
  EXPECT_EQ(run->mobsCount, 1);
  // Changing sides must lower the count at once, as no frame is played before the check. It goes
  // from 1 to 0, which clears the floor just as a death would.
  takeSide(*traitor->get<Creature>(), c::Factions::Human);
  EXPECT_EQ(run->mobsCount, 0);
  EXPECT_TRUE(run->floorWasCleared) << "he was the last enemy";
  hero->object().position({24, 15});
  play(8);
  // A reference of its own, so that the check after the scene change does not depend on the hero's
  // list.
  const auto guard = pets[0];
  EXPECT_LT((guard->position() - hero->object().position()).length(), 3);
  engine::scenes::load("Base");
  play(0.5f);
  EXPECT_FALSE(guard);  // companions from a map are not kept
}

TEST_F(TollHouse, aHiredSwordCanBeAnEnemy) {
  const auto ambush = make({.type = Actions::SpawnCreature,
                            .floatParam = 1,
                            .spawnTarget = QD_SpawnCreatureTargetTypes::NearestPlayer});
  ambush->spawnCreatureEntries = {std::make_shared<QD_SpawnCreatureEntryData>(
      QD_SpawnCreatureEntryData{.prefabPath = "Mobs/Mercenary_Warrior"})};
  // The faction is given as text and replaces the one the mercenary would have. `wave` skips
  // humans, so finding him there already shows that the change worked.
  ambush->spawnBehaviors = {std::make_shared<QD_SpawnBehaviorData>(
      QD_SpawnBehaviorData{.type = QD_SpawnBehaviorTypes::ModifyParameter,
                           .parameter = QD_SpawnBehaviorParameters::Faction,
                           .parameterConstantValue = "Monster"})};
  runtime->start(runtime->SpawnCreatureCoroutine(nullptr, ambush));
  play(2);
  ASSERT_EQ(wave().size(), 1u);
  const auto bandit = wave()[0];
  // Hostility has to work both ways: he picks the hero as his target, and his layer is among those
  // the hero can hit.
  EXPECT_TRUE(bandit->_target == &hero->object());
  EXPECT_TRUE(hero->ctrl->targets.has(bandit->object().layer)) << "the hero can strike him";
}

TEST_F(TollHouse, aMightyBossTeachesNoPerkByHimself) {
  const auto duel = make({.type = Actions::SpawnCreature,
                          .floatParam = 1,
                          .spawnTarget = QD_SpawnCreatureTargetTypes::NearestPlayer});
  duel->spawnCreatureEntries = {std::make_shared<QD_SpawnCreatureEntryData>(
      QD_SpawnCreatureEntryData{.prefabPath = "Bosses/MiniBoss_BUTCHER"})};
  runtime->start(runtime->SpawnCreatureCoroutine(nullptr, duel));
  play(1);
  ASSERT_EQ(wave().size(), 1u);
  // The counter and the level are set after the spawn and just before the blow, so the kill is
  // made with exactly these values.
  hero->SetPerksCounter(30);
  wave()[0]->_creature->lvl = 200;
  defeatWave();
  play(1);
  EXPECT_EQ(hero->ClearCounterProgress(), 1);
}

TEST_F(TollHouse, creaturesSentToTheHeroFindHimAnywhere) {
  hero->object().position({24, 15});
  const auto hunt = make({.type = Actions::SpawnCreature});
  hunt->spawnCreatureEntries = {std::make_shared<QD_SpawnCreatureEntryData>(
      QD_SpawnCreatureEntryData{.prefabPath = "Mobs/Rat"})};
  hunt->spawnBehaviors = {std::make_shared<QD_SpawnBehaviorData>(
      QD_SpawnBehaviorData{.type = QD_SpawnBehaviorTypes::MoveToCharacter})};
  runtime->start(runtime->SpawnCreatureCoroutine(nullptr, hunt));
  play(0.1f);
  ASSERT_EQ(wave().size(), 1u);
  const auto rat = wave()[0];
  // Measures anew at each call, so the same expression serves for the start and the end of the
  // hunt.
  const auto way = [&] { return (rat->object().position() - hero->object().position()).length(); };
  // Half the present distance puts the hero out of the rat's reach: at 20 units apart it would
  // pursue only up to 10. It can then arrive only because the behaviour sends it.
  rat->pursuitDistance = way() / 2;
  play(8);
  EXPECT_LT(way(), 2);
}

TEST_F(TollHouse, creaturesToldToIgnoreTheHeroMarchPastHim) {
  for (const char* kind : {"Mobs/Skeleton", "Mobs/GoblinArcher"}) {
    // Set again for each kind, so both meet the hero at the same place on their way from west to
    // east.
    hero->object().position({30.5f, 13.8f});
    const auto march = make({.type = Actions::SpawnCreature,
                             .spawnTarget = QD_SpawnCreatureTargetTypes::InCustomZone,
                             .spawnCustomZoneId = "west"});
    march->spawnCreatureEntries = {
        std::make_shared<QD_SpawnCreatureEntryData>(QD_SpawnCreatureEntryData{.prefabPath = kind})};
    march->spawnBehaviors = {std::make_shared<QD_SpawnBehaviorData>(QD_SpawnBehaviorData{
        .type = QD_SpawnBehaviorTypes::MoveToZone, .zoneId = "east", .ignoreAggro = true})};
    runtime->start(runtime->SpawnCreatureCoroutine(nullptr, march));
    play(0.1f);
    ASSERT_EQ(wave().size(), 1u);
    const auto walker = wave()[0];
    const engine::Vec2 goal =
        QD_ScenarioZone::FindStableInstanceForZoneId("east")->GetMarchDestinationWorld();
    // The smallest distance of the whole walk is kept, so it does not matter where the creature
    // goes after reaching the zone. The loop covers 200 * 0.1 = 20 seconds.
    float nearest = engine::infinity;
    bool sawHim = false;
    for (int i = 0; i < 200; ++i) {
      play(0.1f);
      nearest = std::min(nearest, (engine::Vec2(walker->object().position()) - goal).length());
      sawHim |= walker->HasTarget();
    }
    // Without this the test could pass because the creature never noticed the hero. It must have
    // had him as a target and still reach its goal.
    EXPECT_TRUE(sawHim) << kind;
    EXPECT_LT(nearest, 0.6f) << kind;
    // Clears the map for the next kind, which expects to find exactly one enemy.
    defeatWave();
    play(1);
  }
}
