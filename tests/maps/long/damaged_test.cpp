/*
 * Plays 401 damaged maps, seeds 100 to 500, in one game.
 */
#include "tests/maps/damaged.h"

#include <gtest/gtest.h>

TEST(OwnMap, survivesHundredsOfDamagedTexts) {
  engine::Game game{{.content = "content", .baked = "baked", .headless = true}};
  playDamagedMaps(game, 100, 500);
}
