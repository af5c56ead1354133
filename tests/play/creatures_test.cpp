#include <gtest/gtest.h>

#include "tests/play/runs/prey.h"

// Tests a few monsters of all the kinds that the long test tries.
TEST(Creatures, leaveNobodyAloneForLong) {
  PreyHall hall;
  const struct {
    const char* monster;
    Prey prey;
  } cases[] = {{"Mobs/Beholder", Prey::Stands},
               {"Mobs/SkeletonBeast", Prey::PressesAgainstIt},
               {"Mobs/Zombie", Prey::WalksAway}};
  for (const auto& [monster, prey] : cases)
    EXPECT_LT(hall.longestPeace(monster, prey, 22), 12) << monster;
}
