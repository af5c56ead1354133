#include <gtest/gtest.h>

#include "tests/play/journey.h"
#include "tests/play/together.h"

// From the fortress through a floor or two. Two clear most of the first one, the others hurry on to
// the third. The long tests take their time.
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
