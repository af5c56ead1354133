#include <gtest/gtest.h>

#include "tests/floors/inspect.h"

// 2,000 floors of all sizes and depths.
TEST(ManyFloors, canAllBePlayed) {
  constexpr c::MapSizes sizes[] = {c::MapSizes::verySmall, c::MapSizes::small, c::MapSizes::middle,
                                   c::MapSizes::large, c::MapSizes::giant};
  constexpr int depths[] = {1, 2, 5, 12, 30, 60};
  std::map<int, int> restarts;
  for (int seed = 1; seed <= 2000; ++seed) {
    const c::MapSizes size = sizes[seed % 5];
    const int depth = depths[seed % 6];
    const FloorVisit visit({.seed = std::uint64_t(seed), .size = size, .depth = depth});
    ASSERT_EQ(faults(visit), "") << engine::enumName(size) << ", seed " << seed << ", depth "
                                 << depth;
    ++restarts[visit.restarts()];
  }
  for (const auto& [times, floors] : restarts)
    std::printf("%d floors after %d restarts\n", floors, times);
}
