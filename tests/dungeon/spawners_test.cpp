/*
 * Places spawners on a test floor and checks when they bring monsters, how many, and when they
 * stop. Tests move the warrior or set a spawner's fields, let seconds go by with pass, and kill
 * monsters to make room for the next. They then compare the spawner's spawnedCount and mobsList
 * with the run's mobsGo, mobsAI and mobsCount, since a monster can exist without being counted by
 * the run.
 */
#include "game/dungeon/objects/spawners.h"

#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "tests/dungeon/cellar.h"

using engine::Ref;
using engine::Vec2;

class Nests : public Cellar {
 protected:
  // Both values are set after the base set-up, so they have the last word. An immortal warrior
  // outlasts the monsters that target him while a test waits.
  void SetUp() override {
    Cellar::SetUp();
    warrior->Immortal = true;
    run.autoClearFloor = false;
  }
  static int living() {
    return int(std::ranges::count_if(engine::findAll<Mob>(), [](auto& mob) { return mob->alive; }));
  }
  static void kill(const Ref<engine::SceneObject>& monster) {
    monster->get<Mob>()->SetDamage(1000, {.notPlayerDamage = true, .ignoreShield = true});
  }
  // Spawns every second.
  static Ref<Spawner> ratHole(Vec2 at = {4, 1}) {
    const auto hole = put<Spawner>("WallHoleSpawner", at);
    hole->spawnChance = hole->timer = 1;
    return hole;
  }
};

TEST_F(Nests, wakeNearAHeroEndAndLetTheFloorBeCleared) {
  for (const auto& [name, total] :
       {std::pair{"SpawnerCoffin", 3}, {"SpawnerSpiders", 3}, {"WallHoleSpawner", 4}}) {
    SCOPED_TRACE(name);
    warrior->object().position({1, 1});
    const auto nest = put<Spawner>(name);
    pass(3);
    EXPECT_EQ(nest->spawnedCount, 0);

    warrior->object().position({7, 10});
    run.floorWasCleared = false;
    pass(15);
    ASSERT_EQ(living(), 2);
    EXPECT_EQ(run.mobsGo.size(), 2);
    EXPECT_EQ(nest->mobsList[0]->get<AIController>()->_target, &warrior->object());
    kill(nest->mobsList[0]);
    // Just before the timer runs out there must still be one monster, so a gap is not filled at
    // once.
    pass(nest->timer - 0.1);
    EXPECT_EQ(living(), 1) << "the next one takes its time";
    EXPECT_FALSE(nest->activateOnFinish->isActive());
    // Kills one whenever two are up, until the nest has brought its total. The limit of 20 passes
    // turns a stuck nest into a failed check instead of an endless loop.
    for (int second = 0; second < 20 && !nest->IsFinished(); ++second) {
      pass(1);
      if (living() == 2 && !nest->IsFinished()) kill(nest->mobsList[0]);
    }
    EXPECT_TRUE(nest->activateOnFinish->isActive());
    // A nest is finished when it brings no more, but completed only when its monsters are dead
    // too; the floor waits for that.
    EXPECT_FALSE(nest->IsFinishedAndCompleted());
    EXPECT_FALSE(run.floorWasCleared);

    for (const auto& mob : engine::findAll<Mob>()) kill(&mob->object());
    pass(8);
    EXPECT_EQ(nest->spawnedCount, total);
    EXPECT_TRUE(nest->IsFinishedAndCompleted());
    EXPECT_TRUE(run.floorWasCleared);
    engine::destroy(Ref(&nest->object()));
  }
}

TEST_F(Nests, waitOnACrowdedFloorAndWhenWalledUp) {
  const auto hole = ratHole();
  hole->ignoreMobsCountOnFloor = false;
  // With 35 entries the hole waits, with 34 it does not. Bare objects are enough to fill the list.
  for (int i = 0; i < 35; ++i) run.mobsGo.push_back(engine::createObject("monster"));
  pass(2);
  EXPECT_EQ(hole->spawnedCount, 0);
  run.mobsGo.pop_back();
  wall({4.5f, 1}, {0.4f, 4});  // no space beside it, but its own position is free
  // So short a step suffices because the spawn was already due and only the crowd held it back.
  pass(0.02);
  ASSERT_EQ(hole->spawnedCount, 1);
  EXPECT_LT(distance(Vec2(hole->mobsList[0]->position()), Vec2{4, 1}), 0.1f);
  run.mobsGo.clear();
  wall({4, 1}, {1, 1});
  pass(3);
  EXPECT_EQ(hole->spawnedCount, 1);
}

TEST_F(Nests, canBringWeakUncountedMonstersAndTakeThemAlong) {
  const auto hole = ratHole();
  hole->addToGameManager = false;
  hole->killAllOnDestroy = true;
  hole->targetLvl = 1;
  // At one a second, this brings two rats. Both are listed for their AI, but neither raises
  // mobsCount.
  pass(2.5);
  EXPECT_EQ(run.mobsAI.size(), 2);
  EXPECT_EQ(run.mobsCount, 0);
  const auto free = put<Mob>("Rat");
  free->lvl = 1;
  free->Init();
  EXPECT_NEAR(hole->mobsList.at(0)->get<Mob>()->HP_max(), 0.7f * free->HP_max(), 1);
  engine::destroy(Ref(&hole->object()));
  pass(0.1);
  EXPECT_EQ(living(), 1);
}

TEST_F(Nests, ofTheLocationSlowDownAndEndWithTheFloor) {
  const auto stairs = put<SpawnerByLocation>("Stairs", {6, 6});
  pass(0.1);
  EXPECT_FALSE(stairs->isEnabled());
  const auto counted = put<Mob>("Rat", {18, 18});
  run.location = Locations::crypt;
  stairs->chanceToGenerateFromOtherLocation = 0;
  stairs->spawnChance = stairs->timer = 1;
  stairs->incrementNextTimer = 2;
  stairs->setEnabled(true);
  // The waits add up to 1.2, 2.2, 4.8 and 5.2 seconds. The first two monsters come about a second
  // apart, the third only after 1 + 2 = 3 more, at about 5 seconds.
  for (const auto& [seconds, count] : {std::pair{1.2, 1}, {1., 2}, {2.6, 2}, {0.4, 3}}) {
    pass(seconds);
    EXPECT_EQ(stairs->spawnedCount, count);
  }
  EXPECT_EQ(stairs->mobsList.at(0)->templateName(), "Skeleton");
  EXPECT_EQ(run.mobsGo.size(), 1);
  for (const auto& mob : engine::findAll<Mob>()) kill(&mob->object());
  pass(8);
  EXPECT_TRUE(stairs->isFinished);
  EXPECT_EQ(stairs->spawnedCount, 3);

  FileBasedPrefs::SetString(keys::loc, "_ambush");
  FileBasedPrefs::SetString(keys::prevLocation, "floor_waterDungBoss");
  EXPECT_EQ(SpawnerByLocation::GetLocation(""), Locations::waterDung);
  EXPECT_EQ(SpawnerByLocation::GetLocation("dirtDung"), Locations::dirtDung);
}

TEST_F(Nests, hideMonstersThatCountOnlyOnceTheyAreOut) {
  // Breaks a shell after the given time and returns how many monsters live. A chance of 100 and
  // equal limits of 2 leave nothing to luck, so a 0 comes from the timing or the cleared floor.
  const auto released = [&](double after, bool cleared) {
    const auto shell = put<SpawnOnDestroy>("SpawnerSpiders");
    shell->chance = 100;
    shell->minMobsCount = shell->maxMobsCount = 2;
    shell->spawnOnStart = true;
    pass(after);
    EXPECT_EQ(run.mobsCount, 0);
    run.floorWasCleared = cleared;
    engine::destroy(Ref(&shell->object()));
    pass(0.02);
    return living();
  };
  EXPECT_EQ(released(0.1, false), 0) << "in a scene's first second";
  EXPECT_EQ(released(1, true), 0);
  EXPECT_EQ(released(1, false), 2);
  EXPECT_EQ(run.mobsCount, 2);

  const auto urn = put<SpawnOnDestroyExtended>("SealedUrn", {15, 15});
  urn->customLvl = 7;
  urn->behs_remove = {BEHAVIORS::COMBAT_MELEE};
  pass(0.1);
  urn->get<Container>()->SetDamage(100, true, false, {});
  pass(0.5);
  const auto ghost = run.mobsGo.at(2);
  EXPECT_EQ(ghost->get<Mob>()->lvl, 7);
  EXPECT_FALSE(ghost->get<AIController>()->HasBehavior(BEHAVIORS::COMBAT_MELEE));
}

TEST_F(Nests, spinWebsThatWallsStop) {
  wall({11, 10}, {0.5f, 9});
  // With 1 as the curve's only value, the number of webs depends on the walls and not on luck.
  put<SpawnObjectsOnCreate>("Webs")->chanceCurve = {{{0, 1}}};
  pass(0.1);
  EXPECT_EQ(std::ranges::count_if(
                engine::scenes::active()->roots(),
                [](const auto* one) { return one->templateName() == "SpiderWebObject"; }),
            15);
}
