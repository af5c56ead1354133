#include <gtest/gtest.h>

#include "game/dungeon/generation/palace_room.h"
#include "tests/floors/inspect.h"

// 1,000 floors of every cave.
TEST(ManyCaves, canAllBePlayed) {
  constexpr c::MapSizes sizes[] = {c::MapSizes::small, c::MapSizes::middle, c::MapSizes::large};
  constexpr int depths[] = {1, 3, 12, 25, 45};
  for (const std::string place : {"dirtDung", "waterDung", "tomb"}) {
    std::map<int, int> restarts;
    double seconds = 0, longest = 0;
    for (int seed = 1; seed <= 1000; ++seed) {
      const FloorVisit visit({.seed = std::uint64_t(seed),
                              .size = sizes[seed % 3],
                              .depth = depths[seed % 5],
                              .location = place});
      EXPECT_EQ(faults(visit), "") << place << ", seed " << seed;
      ++restarts[visit.restarts()];
      seconds += visit.buildSeconds;
      longest = std::max(longest, visit.buildSeconds);
    }
    std::printf("%s: %.0f ms each, the longest %.0f ms\n", place.c_str(), seconds, longest * 1000);
    for (const auto& [times, floors] : restarts)
      std::printf("%d floors after %d restarts\n", floors, times);
  }
}

// Nobody wins a prize there, so only the way to the stairs counts.
TEST(ManyCaves, areLikeMazesAndPalacesFreeToTheStairs) {
  for (const std::string place : {"maze", "palace"})
    for (std::uint64_t seed = 1; seed <= 500; ++seed) {
      const FloorVisit visit({.seed = seed, .size = c::MapSizes::middle, .location = place});
      EXPECT_EQ(faults(visit), "") << place << ", seed " << seed;
    }
}
