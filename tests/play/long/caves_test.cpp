/*
 * Lets a strong player clear each cave and leave it by the stairs, and compares resumed caves with
 * the ones that were left.
 */
#include <gtest/gtest.h>

#include "engine/scene/scene.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/resumed.h"
#include "tests/play/runs/saved_run.h"

// Places without rooms, where players must find their way around natural corners.
class Caves : public testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(Places, Caves, testing::Values("floor_waterDung", "floor_dirtDung"));

// The player is strong, but must find every monster and the stairs.
TEST_P(Caves, areClearedAndLeftByAPlayer) {
  SavedRun saved(2);
  saved.begin(GetParam());
  Player player;
  const auto living = [] {
    return std::ranges::count_if(engine::findAll<Mob>(), [](const auto& mob) {
      return mob->alive && mob->faction == c::Factions::Monster;
    });
  };
  const auto met = living();
  EXPECT_GT(met, 15);
  auto left = met;
  const int floor = resumed::run().curDungLvl;
  // At 60 frames per second, this is 25 minutes of game time.
  for (long frame = 0; frame < 60 * 60 * 25; ++frame) {
    // Fetched anew in each frame and checked for null, because the manager may be gone while the
    // floor changes.
    const auto run = GameManager::Instance;
    if (run && run->curDungLvl > floor) break;
    if (const auto hero = player.hero()) {
      hero->Immortal = true;
      hero->HP = hero->HP_max();
      hero->attackDamage = 500;
      // Counting once per second is enough. The loop ends before a count on the next floor, so
      // left belongs to this one.
      if (frame % 60 == 0) left = living();
    }
    player.play();
    saved.game->frame();
  }
  EXPECT_EQ(resumed::run().curDungLvl, floor + 1) << "while " << player.doing();
  // The division rounds down: of 25 monsters met, 2 may be left.
  EXPECT_LE(left, met / 10) << "of " << met;
  EXPECT_EQ(resumed::errors(), 0);
}

TEST_P(Caves, areResumedAsTheyWereLeft) {
  for (const std::uint64_t seed : {3, 8, 10})
    resumed::expectSameAtMoments(seed, 1, 3, 300, GetParam());
}
