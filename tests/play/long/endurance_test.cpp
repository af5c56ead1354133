#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/heroes/character.h"
#include "tests/amount.h"
#include "tests/play/long/memory.h"
#include "tests/play/runs/journey.h"
#include "tests/play/runs/road.h"

// Nobody gets that far alive, so this hero is invulnerable and very strong, and leaves each floor
// after a minute. Memory is measured in the fortress.
TEST(Endurance, manyFloorsLeaveNothingBehind) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
  const auto bless = [](const Player& player, long) { Road::bless(player); };
  Style heedless = styles::veteran;
  heedless.mindsEvery = 0;  // the end of a roll would make him vulnerable for a frame
  const auto memoryAfter = [&](int floors) {
    const auto end =
        Journey{
            .style = heedless, .lastFloor = floors, .minutes = 400, .patience = 60, .look = bless}
            .play(game);
    EXPECT_TRUE(end.faults.empty());
    EXPECT_FALSE(end.died);
    EXPECT_LT(megabytes(), 250);
    engine::scenes::load("Base");
    game.run(1);
    std::printf("%s, %.1f MB\n", end.text().c_str(), megabytes());
    return megabytes();
  };
  // By then, the slime, the camp and all monsters have appeared, and their content stays loaded.
  const double early = memoryAfter(25);
  EXPECT_LT(memoryAfter(amount(40, 100)), early * 1.05);
}
