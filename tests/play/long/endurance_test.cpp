#include <gtest/gtest.h>

#include "engine/scene/game.h"
#include "game/dungeon/game_manager.h"
#include "game/heroes/character.h"
#include "tests/play/journey.h"
#include "tests/play/player.h"

namespace {

// In memory, of this program.
double megabytes() {
  long pages = 0, resident = 0;
  FILE* file = std::fopen("/proc/self/statm", "r");
  if (std::fscanf(file, "%ld %ld", &pages, &resident) != 2) resident = 0;
  std::fclose(file);
  return double(resident) * 4096 / 1e6;
}

}  // namespace

// Nobody comes so far alive: this hero cannot be hurt, and leaves each floor after a minute.
TEST(Endurance, aHundredFloorsLeaveNothingBehind) {
  engine::Game game({.content = "content", .baked = "baked", .headless = true, .seed = 1});
  int floor = 0;
  double early = 0, late = 0;
  const auto look = [&](const Player& player, long) {
    player.hero()->Immortal = true;
    if (GameManager::Instance->curDungLvl == floor) return;
    floor = GameManager::Instance->curDungLvl;
    late = megabytes();
    if (floor <= 6) early = late;
  };
  const auto end =
      Journey{.lastFloor = 100, .minutes = 400, .patience = 60, .look = look}.play(game);
  std::printf("%s, %.1f MB after floor 5, %.1f MB now\n", end.text().c_str(), early, late);
  EXPECT_TRUE(end.faults.empty());
  EXPECT_LT(late, early * 1.05);
  EXPECT_LT(late, 250);
  EXPECT_LT(end.longestFrame, 16);
}
