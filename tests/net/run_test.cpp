#include <gtest/gtest.h>

#include "game/dungeon/floor/floor.h"
#include "game/dungeon/generation/generation.h"
#include "game/dungeon/generation/generation_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "tests/meeting.h"
#include "tests/party.h"

namespace {

const engine::GameOptions options{.content = engine::besideProgram("content"),
                                  .baked = engine::besideProgram("baked"),
                                  .headless = true};

// The cells on which one can walk.
std::string cells() {
  const Floor& floor = *GenerationManager::Instance->GEN->floor;
  const Grid<bool> walkable = floor.GetBoolMap();
  std::string all = std::to_string(walkable.width()) + " x " + std::to_string(walkable.height());
  for (int y = 0; y < walkable.height(); ++y) {
    all += '\n';
    for (int x = 0; x < walkable.width(); ++x) all += walkable(x, y) ? '1' : '0';
  }
  return all;
}

void arrive(Partner& partner) {
  meetInRoom(partner, 2);
  goDownTogether(partner, "floor_catacombs");
  partner.meet("the floor is the same", cells());
}

}  // namespace

TEST(SharedRun, takesAllToTheSameFloor) { EXPECT_EQ(playInStep(options, {arrive, arrive}), ""); }
