#include <gtest/gtest.h>

#include "game/heroes/character.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/journey.h"
#include "tests/together.h"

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

// A hero whom nothing kills finds his way through every place.
TEST(Journeys, leadThroughAFloorOfEachPlace) {
  const std::vector<const char*> places{"prison", "cryptEndless", "tombEndless"};
  const auto ends = doTogether(int(places.size()), 900, [&](int i) {
    return Journey{
        .seed = 1,
        .place = places[std::size_t(i)],
        .lastFloor = 2,
        .patience = 60,
        .look = [](const Player& player, long) { player.hero()->HP = player.hero()->HP_max(); }}
        .play()
        .text();
  });
  for (std::size_t i = 0; i < places.size(); ++i)
    EXPECT_TRUE(ends[i].starts_with("reached floor 2")) << places[i] << ": " << ends[i];
}
