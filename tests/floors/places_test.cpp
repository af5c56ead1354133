/*
 * Checks three floors of each world place for misplaced things, with seeds 1 to 3 at depths 3, 6
 * and 9.
 */
#include "tests/floors/places.h"

#include <gtest/gtest.h>

#include "game/flow/places.h"

TEST(FinishedFloor, hasEachThingInItsPlace) {
  for (const WorldPlace& place : WorldPlace::all())
    for (std::uint64_t seed : {1, 2, 3}) {
      FloorVisit visit({.seed = seed, .depth = int(3 * seed), .location = place.name()});
      EXPECT_EQ(ThingsInPlace(visit).faults(), "") << place.name() << ", seed " << seed;
    }
}
