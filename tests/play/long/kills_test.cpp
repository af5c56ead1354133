#include <gtest/gtest.h>

#include "tests/amount.h"
#include "tests/play/runs/saved_run.h"
#include "tests/together.h"

// The frames cover three places, with their stairs, curtains and loading screens.
TEST(Kills, leaveAWholeFloorAndEachItemOnce) {
  const int kills = amount(100, 200);
  const auto faults = doTogether(kills, 120, [&](int i) {
    return killAndResume(std::uint64_t(i % 20 + 1), i * 600 / kills, i * 7919 % 20'000);
  });
  for (std::size_t i = 0; i < faults.size(); ++i) EXPECT_EQ(faults[i], "") << "kill " << i;
}
