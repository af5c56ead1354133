/*
 * Checks how region numbers and codes are turned into each other and into names, what unknown ones
 * give, and which ping times count for an average.
 */
#include "game/unused/regions.h"

#include <gtest/gtest.h>

using Regions = NetworkManagerRegions;

TEST(Regions, haveNumbersAndNames) {
  const struct {
    int number;
    const char *code, *name;
  } cases[] = {{0, "asia", "Singapore, Asia"},
               {3, "au", "Melbourne, Australia"},
               {4, "usw", "San Jose, USA"},
               {-1, "usw", "San Jose, USA"}};
  for (const auto& [number, code, name] : cases) {
    EXPECT_EQ(Regions::ConvertFromRegionInt(number), code) << number;
    EXPECT_EQ(Regions::ConvertFromRegionIntLong(number), name) << number;
  }
  EXPECT_EQ(Regions::ConvertToRegionInt("eu"), 2);
  EXPECT_EQ(Regions::ConvertToRegionInt("jp"), 1) << "it has no number";
  EXPECT_EQ(Regions::ConvertFromRegionCodeShort("jp"), "Japan");
  EXPECT_EQ(Regions::ConvertFromRegionCodeShort("ru"), "");
}

TEST(Regions, doNotBelieveAnswersThatComeAtOnce) {
  const struct {
    std::vector<int> times;
    int average;
  } cases[] = {{{30, 31, 33, -1, -1}, 31}, {{20, 5, 1, 20, 3}, -1}, {{21, 20}, 21}, {{}, -1}};
  // Times of 20 or less, the -1 entries among them, are left out, and the rest is rounded down: 94
  // / 3 gives 31. With nothing left, the result is -1.
  for (const auto& [times, average] : cases) EXPECT_EQ(Regions::GetPingAverage(times), average);
}
