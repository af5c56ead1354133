/*
 * Gives tests a game that runs without drawing, except for the two frames before a screenshot.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <set>
#include <string>

#include "engine/scene/game.h"

class Pictures : public testing::Test {
 protected:
  engine::Game game{
      {.content = "content", .baked = "baked", .headless = true, .pictures = true, .seed = 2}};
  std::set<std::string> taken;

  Pictures() { game.draws = false; }

  void take(const std::string& name) {
    // A name that was already used returns before any frame runs, so repeated calls don't move the
    // game on.
    if (!taken.insert(name).second) return;
    std::filesystem::create_directory("pictures");
    game.draws = true;
    game.frame();
    game.frame();  // lights need a second one
    game.draws = false;
    game.screenshot("pictures/" + name + ".png");
  }
};
