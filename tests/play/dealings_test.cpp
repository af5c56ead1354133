/*
 * Repeats random dealings from three fixed seeds, so failures can be replayed.
 */
#include "tests/play/runs/dealings.h"

#include <gtest/gtest.h>

TEST(Dealings, inTheCampLoseAndDoubleNothing) {
  for (const std::uint64_t seed : {1, 2, 3}) dealAtRandom(seed, 48);
}
