/*
 * Builds one floor per seed in each land and expects `ThingsInPlace` to report nothing.
 */
#include <gtest/gtest.h>

#include "tests/amount.h"
#include "tests/floors/places.h"

// Up to 1,000 floors of each land.
class ManyPlaces : public testing::TestWithParam<const char*> {};
INSTANTIATE_TEST_SUITE_P(Lands, ManyPlaces,
                         testing::Values("catacombs", "prison", "crypt", "tomb", "waterDung",
                                         "ruins", "dirtDung"));

TEST_P(ManyPlaces, haveEachThingInItsPlace) {
  for (int seed = 1; seed <= amount(150, 1000); ++seed) {
    // The depth follows from the seed, from 1 to 20, so land and seed are enough to build a
    // failing floor again.
    FloorVisit visit({.seed = std::uint64_t(seed), .depth = 1 + seed % 20, .location = GetParam()});
    EXPECT_EQ(ThingsInPlace(visit).faults(), "") << "seed " << seed;
  }
}
