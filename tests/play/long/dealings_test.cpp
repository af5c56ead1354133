/*
 * Deals at random with twelve seeds, 10 to 21, until one fails.
 */
#include "tests/play/runs/dealings.h"

#include <gtest/gtest.h>

TEST(ManyDealings, inTheCampLoseAndDoubleNothing) {
  for (std::uint64_t seed = 10; seed < 22 && !HasFailure(); ++seed) dealAtRandom(seed, 240);
}
