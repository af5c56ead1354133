/*
 * Each test sets up a Moments with a fixed seed and leaves the whole check to expectAllKept().
 */
#include "tests/play/runs/moments.h"

#include <gtest/gtest.h>

TEST(Moments, loseAndDoubleNothing) { Moments{.seed = 3, .rarity = 20}.expectAllKept(); }

TEST(AnyMoment, ofALoneHeroLosesAndDoublesNothing) {
  Moments{.seed = 1, .raids = 3}.expectAllKept();
}

TEST(AnyMoment, ofTwoHeroesLosesAndDoublesNothing) {
  Moments{.seed = 2, .heroes = 2, .raids = 3}.expectAllKept();
}
