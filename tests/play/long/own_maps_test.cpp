/*
 * Visits a map twenty times within a single game, then checks that memory hasn't grown, that no
 * errors were logged and that a normal run still works. A round leads from the fortress through
 * two forced defeats: the first is answered with another try, which loads the map again, and the
 * second with leaving. Back home, no map and no characters may be left, not even inactive ones.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/maps/play.h"
#include "game/scenario/runtime/runtime.h"
#include "game/ui/kit/window_layer.h"
#include "tests/play/long/memory.h"
#include "tests/play/runs/journey.h"
#include "tests/start.h"
#include "tests/visitor.h"

// Starts a map, dies, tries again and goes home, twenty times. The next run must be as usual.
TEST(Endurance, twentyMapsLeaveNothingBehind) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
  startNewGame();
  Visitor visitor(Visitor::With::Mouse);
  double early = 0;
  for (int round = 1; round <= 20; ++round) {
    if (WindowLayer::innermost()) visitor.back();  // closes a window that the fortress may show
    visitor.use("openMaps");
    visitor.use("Btn_Start");
    for (const char* next : {"ButRes", "ButLeave"}) {
      ASSERT_TRUE(arrivesAt("CUSTOM_MAP")) << round;
      game.run(1);
      ASSERT_TRUE(GameManager::localHero()) << round;
      CustomMapManager::Current()->scenarioRuntime->HandleDefeat();
      game.run(8);
      visitor.use(next);
    }
    ASSERT_TRUE(arrivesAt("Base")) << round;
    game.run(1);
    EXPECT_FALSE(CustomMapManager::Current());
    EXPECT_TRUE(engine::findAll<Character>(engine::SceneObject::Inactive::Include).empty());
    // The memory after the third round is the yardstick, so growth during the first rounds isn't
    // held against the game. The seventeen later rounds must add less than 5 percent: from 400
    // megabytes, the end must stay below 420.
    if (round == 3) early = megabytes();
  }
  EXPECT_LT(megabytes(), early * 1.05);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);

  visitor.use("btn_next");
  ASSERT_TRUE(arrivesAt("characters"));
  game.run(1);
  visitor.back();  // closes the news
  const auto end = Journey{.lastFloor = 2}.play(game);
  EXPECT_TRUE(end.faults.empty()) << end.text();
  EXPECT_EQ(end.floor, 2) << end.text();
}
