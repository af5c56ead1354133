/*
 * Sends a hero through three places, one journey each, and checks that the text about its end
 * starts with the floor to be reached.
 */
#include <gtest/gtest.h>

#include "game/heroes/character.h"
#include "tests/play/player/player.h"
#include "tests/play/runs/journey.h"
#include "tests/together.h"

// An invulnerable hero finds his way through every place.
TEST(Journeys, leadThroughAFloorOfEachPlace) {
  const std::vector<const char*> places{"prison", "cryptEndless", "tombEndless"};
  const auto ends = doTogether(int(places.size()), 900, [&](int i) {
    // The hook refills his health again and again, so that the result depends on finding the way
    // rather than on fighting.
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
