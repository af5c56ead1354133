#pragma once

#include <gtest/gtest.h>

#include <optional>

#include "engine/input/devices.h"
#include "engine/scene/game.h"

// A game without a window or speakers. Each frame is one physics step.
class DevicesTest : public testing::Test {
 protected:
  static std::string besideProgram(const char* folder);

  std::optional<engine::Game> game{
      std::in_place,
      engine::GameOptions{
          .content = besideProgram("content"), .headless = true, .frameSeconds = 0.02}};

  void frames(int n = 1) {
    for (int i = 0; i < n; ++i) game->frame();
  }
};
