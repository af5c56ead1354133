/*
 * Sets single deeper monsters against a motionless hero in the hall that Den builds, and judges
 * them by health, position and whether their objects still exist. Those tests move time on with
 * pass and read the state between steps or at the end. The Places test works without the hall: it
 * loads real scenes in a game of its own and compares the floors stored with each listed monster
 * with those found from the generation lists.
 */
#include "engine/scene/scene.h"
#include "game/dungeon/generation/generation.h"
#include "game/flow/places.h"
#include "tests/monsters/den.h"

using engine::Vec2;

TEST_F(Den, deeperMonstersHurtHeroesEachWithItsOwnAttack) {
  for (const char* name :
       {"RatWarrior", "RatPoisoned", "Spider2", "SkeletonAxeman", "GoblinArcher", "BugDirt",
        "Ghost", "SkeletonWarrior", "ZombieGhoul", "SkeletonReaper"}) {
    Creature& prey = hero({10, 10});
    auto ai = monster(name, {6.5f, 10});
    pass(8);
    EXPECT_LT(prey.HP, 1000) << name;
    EXPECT_EQ(ai->_creature->alive, std::string("RatPoisoned") != name) << name;  // which explodes
    // Both fighters go before the next name is tried, so each monster meets a fresh hero with 1000
    // health.
    destroy(engine::Ref(&ai->object()));
    destroy(engine::Ref(&prey.object()));
    pass(0.1);
  }
}

TEST_F(Den, diggersAreOutOfReachUntilTheyComeUpBesideTheirPrey) {
  Creature& prey = hero({10, 10});
  auto beetle = monster("BugDirt", {6, 10});
  beetle->RA_mainCD = 0;
  bool below = false;
  // Runs one frame at a time for at most 3 seconds, and stops at the first frame in which the
  // beetle can be hurt again after having been below.
  for (int i = 0; i < 150 && !(below && !beetle->_creature->Immortal); ++i) {
    pass(0.02);
    below |= beetle->_creature->Immortal;
  }
  ASSERT_TRUE(below);
  EXPECT_FALSE(beetle->_creature->Immortal);
  EXPECT_LT(distance(Vec2(beetle->object().position()), Vec2(prey.object().position())), 1.6f);
}

TEST_F(Den, thievesTakeTheirLootDownTheStairs) {
  const auto stairs = engine::createObject("stairs");
  stairs->tag = "Stairs";
  stairs->position(Vec2{16, 10});
  Creature& owner = hero({8, 10});
  auto thief = monster("GoblinThief", {10, 10});
  pass(6);
  // The Ref turns empty once the thief's object is destroyed, which is the sign that it got away.
  EXPECT_FALSE(thief);
  EXPECT_EQ(owner.HP, 1000);
}

TEST_F(Den, ghostsComeThroughWallsAndStopAtArmsLength) {
  wall({8, 10}, {1, 18});
  Creature& prey = hero({10, 10});
  auto ghost = monster("Ghost", {6.5f, 10});
  int blows = 0;
  for (int i = 0; i < 100; ++i) {
    const float health = prey.HP;
    pass(0.1);
    // Health is compared every 0.1 seconds, so two hits within one such step count as one blow.
    blows += prey.HP < health;
  }
  EXPECT_GT(blows, 2);
  EXPECT_GT(distance(Vec2(ghost->object().position()), Vec2{10, 10}), 0.4f);
}

TEST_F(Den, ghostsComeOutOfTheWallBesideTheirPrey) {
  wall({8, 10}, {1, 18});
  hero({8.8f, 10});
  auto ghost = monster("Ghost", {6.5f, 10});
  pass(4);
  // The wall is 1 wide around x = 8, so its far face lies at 8.5.
  EXPECT_GT(ghost->object().position().x, 8.5f) << "in there it strikes, and nobody strikes back";
}

// The bestiary reads this from the templates.
TEST(Places, areKnownToTheirMonsters) {
  for (const WorldPlace& place : WorldPlace::all()) {
    engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
    engine::scenes::load(place.scene());
    game.run(1);
    const auto floorsOf = [&](const Mob& mob) {
      for (const LocationData& found : mob.locations)
        if (found.location == place.location) return std::pair{found.minFloor, found.maxFloor};
      return std::pair{0, 0};
    };
    // This is a copy, so adding the list for any floor leaves the generator's own lists as they
    // were.
    auto lists = Generation::Instance->monstersLevelLists;
    lists.push_back(Generation::Instance->GenerateOnAnyFloor);
    for (const LevelLists& list : lists)
      for (const auto& model : list.mobsList) {
        const auto mob = model->get<Mob>();
        // Read before FindOnThisLocation, which works on the same mob and may replace what is
        // stored there.
        const auto told = floorsOf(*mob);
        mob->FindOnThisLocation();
        EXPECT_EQ(told, floorsOf(*mob)) << mob->creatureID << " in " << place.name();
      }
  }
}
