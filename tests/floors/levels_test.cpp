#include <gtest/gtest.h>

#include "engine/core/random.h"
#include "game/dungeon/generation/monster_level.h"

TEST(MonsterLevel, growsWithDepthHeroesAndWhatTheyHaveOpened) {
  const struct {
    const char* who;
    MonsterLevelBasis basis;
    int least, most;
  } cases[] = {
      // A beginner's bonus is always cancelled out, so only the lowest levels are left.
      {"a beginner", {.depth = 1, .openedRegions = 0}, 1, 4},
      // A bonus of 0 to 29 + 24, half the depth, and two random parts: 1 to 19 and 0 to 19.
      {"veterans far down",
       {.depth = 20, .heroLevels = 60, .heroEighths = 7, .partyBonus = 15},
       11,
       101},
      // Twice that, plus the depth.
      {"veterans in the tower",
       {.depth = 20, .heroLevels = 60, .heroEighths = 7, .partyBonus = 15, .doubledByTower = true},
       42,
       222},
      // The host counts, too: for two players, the bonus is at most 25 * 2 + 7. Then comes 1.
      {"a host and one guest", {.depth = 1, .heroLevels = 60, .partyBonus = 99, .peers = 1}, 1, 58},
  };
  for (const auto& [who, basis, least, most] : cases) {
    engine::Random random(1);
    int low = 1000, high = 0;
    for (int i = 0; i < 20000; ++i) {
      const int level = randomMonsterLevel(basis, random);
      low = std::min(low, level);
      high = std::max(high, level);
    }
    EXPECT_GE(low, least) << who;
    EXPECT_LE(high, most) << who;
    EXPECT_LE(low, least + (most - least) / 10) << who;
    EXPECT_GE(high, most - (most - least) / 10) << who;
  }
}
