#pragma once

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "engine/storage/store.h"
#include "game/foundation/prefs.h"

class HeadlessTest : public testing::Test {
 protected:
  engine::Game game{
      {.content = "content", .baked = "baked", .headless = true, .seed = 3, .frameSeconds = 0.02}};
};
