#include <gtest/gtest.h>

#include "tests/amount.h"
#include "tests/play/runs/journey.h"
#include "tests/together.h"

// Two players clear most of the first floor. The others hurry on to the third.
TEST(Journeys, leadThroughTheFirstFloors) {
  const auto ends = doTogether(4, 900, [](int i) {
    const bool hurries = i >= 2;
    return Journey{.seed = std::uint64_t(i + 1),
                   .hero = CharacterClasses(i % 2),
                   .lastFloor = hurries ? 3 : 2,
                   .patience = hurries ? 30. : 60.,
                   .endsRun = true}
        .play()
        .text();
  });
  int arrived = 0;
  for (const std::string& end : ends) {
    EXPECT_TRUE(end.starts_with("reached") || end.starts_with("died")) << end;
    arrived += end.starts_with("reached");
  }
  EXPECT_GE(arrived, 2);
}

// Heroes of both classes must reach the fifth floor or die in a fight.
TEST(Journeys, endOnTheFifthFloorOrInAFight) {
  const int seeds = amount(8, 50);
  const auto ends = doTogether(2 * seeds, 600, [](int i) {
    return Journey{
        .seed = std::uint64_t(i / 2 + 1), .hero = CharacterClasses(i % 2), .draws = false}
        .play()
        .text();
  });
  int arrived = 0;
  for (int i = 0; i < 2 * seeds; ++i) {
    const std::string& end = ends[std::size_t(i)];
    std::printf("%s, seed %d: %s\n", i % 2 ? "archer" : "warrior", i / 2 + 1, end.c_str());
    EXPECT_TRUE(end.starts_with("reached") || end.starts_with("died"));
    arrived += end.starts_with("reached");
  }
  EXPECT_GT(arrived, seeds / 2);
}
