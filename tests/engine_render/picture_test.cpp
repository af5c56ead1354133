/*
 * Builds the room and saves a screenshot after 30 frames of 0.02 seconds, which is 0.6 seconds of
 * game time.
 */
#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "room.h"

using namespace engine;

TEST(Picture, showsARoom) {
  Game game({.content = "content",
             .baked = "baked",
             .headless = true,
             .pictures = true,
             .frameSeconds = 0.02});
  room::make();
  for (int i = 0; i < 30; ++i) game.frame();
  game.screenshot("room.png");
}
