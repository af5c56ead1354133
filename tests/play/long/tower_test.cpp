/*
 * Sends an immortal hero from the world map up the tower and uses the stairs of each floor as soon
 * as he has arrived. The names of the scenes are collected on the way and compared at the end with
 * the arenas and places that WorldManager offers. The climb must also leave no warning or error in
 * the log and hardly use more memory at its end than at floor 50.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/core/log.h"
#include "engine/scene/game.h"
#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/usables/stairs.h"
#include "game/flow/fading.h"
#include "game/flow/tower/tower_run.h"
#include "game/flow/world_map.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "tests/play/long/memory.h"
#include "tests/start.h"

using Prefs = FileBasedPrefs;

// Heroes take the stairs immediately. Each place has a single floor, followed by a boss.
TEST(TowerRun, aHundredFloorsMeetEveryPlaceAndEveryArena) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
  storeProgress();
  for (const auto& [key, value] : {std::pair("catacombs", 1),
                                   {"ruinsEndless", 1},
                                   {"altarOfLight", 1},
                                   {"CurLocation_0", 15},
                                   {"tower_locationSize", 5},
                                   {"besty_count_sunMonkBoss", 1},  // must have been beaten once
                                   {"ObisidianTower_BossMod", 1}})
    Prefs::SetInt(key, value);
  engine::scenes::load("world");
  ASSERT_TRUE(arrivesAt("world"));
  WorldManager::Instance->StartObisidianTower();
  engine::findFirst<TowerMapManagerUI>()->But_StartGame();

  std::set<std::string> seen;
  double early = 0;
  int floor = 0;
  // The limit of 400 scenes ends a climb that gets stuck; the check for floor 100 then fails.
  for (int scene = 0; scene < 400 && floor < 100; ++scene) {
    const auto arrived = [] {
      return GameManager::Instance && GameManager::localHero() && Fading::GameStarted();
    };
    // Waits at most 20 seconds of game time. The check after it tells an arrival from a timeout
    // and names the scene.
    for (int i = 0; i < 200 && !arrived(); ++i) game.run(0.1);
    const std::string name = engine::scenes::active()->name();
    ASSERT_TRUE(arrived()) << name;
    seen.insert(name);
    floor = GameManager::Instance->curDungLvl;
    GameManager::localHero()->Immortal = true;
    game.run(0.3);
    // Stairs that are still inactive must be found too, as nobody fights to make them appear.
    const auto stairs = engine::findFirst<UO_Stairs>(engine::SceneObject::Inactive::Include);
    ASSERT_TRUE(stairs) << name;
    stairs->mustBeKilled = {};
    stairs->OnUse();
    // The reference becomes empty when the old floor is destroyed. Without this wait, the next
    // round could take the old floor for the new one.
    for (int i = 0; i < 100 && stairs; ++i) game.run(0.1);
    // Only the first scene on floor 50 is measured. With 400 megabytes here, the end must stay
    // below 420.
    if (floor == 50 && early == 0) early = megabytes();
  }
  EXPECT_EQ(floor, 100);
  EXPECT_EQ(WorldManager::AllAvailableBosses().size(), 9);
  for (const std::string& arena : WorldManager::AllAvailableBosses())
    EXPECT_TRUE(seen.contains(arena)) << arena;
  for (const Locations place : WorldManager::AllAvailableLocations())
    EXPECT_TRUE(seen.contains("floor_" + engine::enumName(place))) << engine::enumName(place);
  EXPECT_LT(megabytes(), early * 1.05);
  EXPECT_EQ(engine::log::count(engine::log::Level::Warning), 0);
  EXPECT_EQ(engine::log::count(engine::log::Level::Error), 0);
}
