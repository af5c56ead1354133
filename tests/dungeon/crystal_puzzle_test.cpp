#include "game/dungeon/places/crystal_puzzle.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/objects/door.h"
#include "game/monsters/mob.h"

using Crystal = LM_Puzzle_CrystalMatching::Crystal;

TEST(CrystalPuzzle, countsOnlyMistakesThatMemoryCouldAvoidAndThenSetsItsMonstersFree) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  engine::scenes::load("_treasury4");
  game.run(2);
  const auto riddle = engine::findFirst<LM_Puzzle_CrystalMatching>();
  const auto door = riddle->targetDoor;
  std::vector<std::vector<Crystal>> pairs(riddle->iconsVariants.size());
  for (const auto& [crystal, icon] : riddle->puzzleData)
    pairs[std::size_t(icon)].push_back(crystal);
  std::erase_if(pairs, [](const auto& pair) { return pair.empty(); });
  ASSERT_EQ(pairs.size(), 5u);
  for (const auto& pair : pairs) ASSERT_EQ(pair.size(), 2u);
  const auto useBoth = [&](const Crystal& one, const Crystal& other) {
    one->OnUse();
    one->OnUse();  // has no effect
    EXPECT_EQ(riddle->lastActivated, one);
    other->OnUse();
    game.run(0.3);
  };

  useBoth(pairs[0][0], pairs[0][1]);
  EXPECT_EQ(door->successCounter, 1);
  EXPECT_FALSE(pairs[0][0]->IsActivate() || pairs[0][1]->IsActivate());
  const Crystal a = pairs[1][0], b = pairs[2][0], c = pairs[3][0];
  const struct {
    Crystal one, other;
    int fails;
  } cases[] = {{a, b, 0}, {a, c, 0}, {b, c, 1}, {c, a, 2}, {a, b, 3}};
  for (const auto& [one, other, fails] : cases) {
    useBoth(one, other);
    EXPECT_EQ(door->failCounter, fails);
  }

  EXPECT_TRUE(door->IsLockedForever());
  game.run(12);
  for (const Crystal& crystal : riddle->crystalsArray) EXPECT_FALSE(crystal->IsActivate());
  EXPECT_EQ(std::ranges::count(engine::findAll<Mob>(), c::Factions::Demons,
                               [](const auto& mob) { return mob->faction; }),
            8);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
