#include "tests/play/runs/moments.h"

#include <gtest/gtest.h>

TEST(AnyMoment, ofALoneHeroLosesAndDoublesNothing) {
  Moments{.seed = 1, .raids = 3}.expectAllKept();
}

TEST(AnyMoment, ofTwoHeroesLosesAndDoublesNothing) {
  Moments{.seed = 2, .heroes = 2, .raids = 3}.expectAllKept();
}
