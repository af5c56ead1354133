// A new map author creates a map in the empty editor, and then wins it.
#include "tests/play/runs/first_map.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "tests/scratch.h"
#include "tests/start.h"

TEST(MapMaker, makesAMapAndWinsItInTheNextGame) {
  const std::string data = newScratchFolder();
  // Both games get the same data folder, which is how the second one finds the map of the first.
  const engine::GameOptions options{
      .content = "content", .baked = "baked", .data = data, .headless = true, .seed = 1};
  {
    // The block destroys the first game before the second is created.
    engine::Game game(options);
    startNewGame();
    FirstMap().make();
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
  }
  // Without a finished map there is nothing to win, and a second failure would only hide the
  // first.
  if (!HasFailure()) {
    engine::Game game(options);
    engine::scenes::load("launch");
    ASSERT_TRUE(arrivesAt("Base"));
    game.run(0.5);
    FirstMap().win();
    EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
  }
  removeScratchFolder(data);
}
