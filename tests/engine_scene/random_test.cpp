/*
 * Counts 6000 draws from two ranges to check that the inclusive one spreads evenly over -1, 0 and
 * 1, about 2000 each, while the other leaves out its top.
 */
#include "engine/core/random.h"

#include <gtest/gtest.h>

TEST(Random, rangeWithGivesItsTopAsOftenAsTheRestAndRangeNever) {
  engine::Random random;
  random.seed(1);
  std::map<int, int> with, without;
  for (int i = 0; i < 6000; ++i)
    ++with[random.rangeInclusive(-1, 1)], ++without[random.range(-1, 1)];
  EXPECT_EQ(with.size(), 3u);
  EXPECT_EQ(without.size(), 2u);
  for (int value : {-1, 0, 1}) EXPECT_NEAR(with[value], 2000, 150) << value;
  for (int value : {-1, 0}) EXPECT_NEAR(without[value], 3000, 150) << value;
}
