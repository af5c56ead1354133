#include <gtest/gtest.h>

#include "tests/play/journey.h"
#include "tests/play/together.h"

// From the fortress through a floor or two. The long tests go on from there.
TEST(Journeys, leadThroughTheFirstFloors) {
  const auto ends = doTogether(4, 900, [](int i) {
    return Journey{.seed = std::uint64_t(i + 1),
                   .hero = CharacterClasses(i % 2),
                   .lastFloor = 3,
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
