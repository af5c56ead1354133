#include <gtest/gtest.h>

#include "game/dungeon/usables/doors.h"
#include "game/monsters/mob.h"
#include "tests/play/boss_cases.h"
#include "tests/play/witness.h"

// The first two have arenas, which open when they fall.
TEST(Bosses, ofArenasAreBeatenAndLeaveTheWayOpen) {
  const struct {
    BossCase boss;
    const char *counter, *opens;
  } cases[] = {{bossCases[0], "GhostBoss", keys::waterDung},
               {bossCases[1], "PaladinBoss", keys::ruins}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.boss.boss);
    engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 2});
    Arena arena = enter(game, c.boss, CharacterClasses::WARRIOR);
    EXPECT_TRUE(engine::findByTag("Stairs").empty());
    Witness witness;
    arena.fight([&] { witness.look(arena.player); });
    game.run(3);
    EXPECT_EQ(witness.faults, std::vector<std::string>{});
    ASSERT_FALSE(arena.boss->_creature->alive);
    EXPECT_EQ(engine::findByTag("Stairs").size(), 1);
    for (const auto& door : engine::findAll<UO_Door>()) EXPECT_TRUE(door->opened);
    EXPECT_EQ(FileBasedPrefs::GetInt(c.counter), 2);
    EXPECT_EQ(FileBasedPrefs::GetInt(c.opens), 1);
  }
}
