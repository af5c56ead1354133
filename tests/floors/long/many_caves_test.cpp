#include <gtest/gtest.h>

#include "tests/amount.h"
#include "tests/floors/inspect.h"

// Up to 1,000 floors of each place that doesn't only consist of rooms and corridors.
class ManyCaves : public testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(Places, ManyCaves,
                         testing::Values("dirtDung", "waterDung", "tomb", "maze", "palace"));

TEST_P(ManyCaves, canAllBePlayed) {
  constexpr c::MapSizes sizes[] = {c::MapSizes::small, c::MapSizes::middle, c::MapSizes::large};
  // Smaller palaces have no space for the stairs.
  const bool isPalace = GetParam() == std::string("palace");
  constexpr int depths[] = {1, 3, 12, 25, 45};
  std::map<int, int> restarts;
  int withoutStairs = 0;
  double seconds = 0, longest = 0;
  // Measured apart, because the first floor also loads what all floors of the place need.
  const double reading = FloorVisit({.location = GetParam()}).buildSeconds;
  for (int seed = 1; seed <= amount(200, 1000); ++seed) {
    const FloorVisit visit({.seed = std::uint64_t(seed),
                            .size = isPalace ? c::MapSizes::large : sizes[seed % 3],
                            .depth = depths[seed % 5],
                            .location = GetParam()});
    if (isPalace && engine::findByTag("Player").empty()) {
      ++withoutStairs;  // the game takes the heroes to the camp instead
      continue;
    }
    EXPECT_EQ(faults(visit), "") << "seed " << seed;
    ++restarts[visit.restarts()];
    seconds += visit.buildSeconds;
    longest = std::max(longest, visit.buildSeconds);
  }
  EXPECT_LT(withoutStairs, 10);
  std::printf("%s: %.0f ms each, the longest %.0f ms; the first of a program %.0f ms\n", GetParam(),
              seconds, longest * 1000, reading * 1000);
  for (const auto& [times, floors] : restarts)
    std::printf("%d floors after %d restarts\n", floors, times);
}
