/*
 * Wins one custom map in a headless game with a fixed seed, from the fortress and back, and
 * tolerates no logged error once the map has begun.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "tests/play/runs/own_map.h"
#include "tests/start.h"

TEST(OwnMaps, oneIsWonFromTheFortressAndBack) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
  startNewGame();
  const OwnMap map(OwnMap::Name::AstronomersHouse);
  ASSERT_NO_FATAL_FAILURE(map.begin());
  engine::log::forget();
  EXPECT_EQ(map.win(5), "");
  ASSERT_NO_FATAL_FAILURE(map.goHome());
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
