#include <gtest/gtest.h>

#include "game/dungeon/layouts/cave.h"
#include "tests/floors/drawn_floor.h"
#include "tests/floors/inspect.h"

using engine::Int2;
using engine::Ref;

// --- On real floors ---

TEST(CaveFloor, canBePlayedInEveryCave) {
  for (const std::string place : {"dirtDung", "waterDung", "tomb"})
    for (std::uint64_t seed = 1; seed <= 6; ++seed) {
      const FloorVisit visit({.seed = seed, .depth = int(2 * seed), .location = place});
      EXPECT_EQ(faults(visit), "") << place << ", seed " << seed;
      EXPECT_GT(GameManager::Instance->mobsGo.size(), 10u) << place << ", seed " << seed;
    }
}

// No place has these yet.
TEST(CaveFloor, canBeDugRoundHandMadeRooms) {
  const auto withRooms = [](Generation& floor) {
    for (const char* name :
         {"Pillars", "Cross", "Round", "Ring", "Pool", "Cistern", "Graves", "Cell"})
      floor.AllManualRooms.push_back({.ManualRoom = engine::resources::find<PalaceRoom>(
                                          std::string("Rooms/Catacombs_") + name)});
    floor.get<GenerationManager>()->caveGenerationChance = 1;
  };
  for (std::uint64_t seed = 1; seed <= 6; ++seed) {
    const FloorVisit visit({.seed = seed, .location = "waterDung", .adjust = withRooms});
    EXPECT_EQ(faults(visit), "") << "seed " << seed;
    EXPECT_GT(visit.generator().rooms.size(), 3u);
  }
}
