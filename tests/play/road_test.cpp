/*
 * Plays a journey with a callback on each frame, then compares the places and bosses that the road
 * recorded, in order.
 */
#include "tests/play/runs/road.h"

#include <gtest/gtest.h>

#include "game/dungeon/run/game_manager.h"
#include "game/foundation/prefs.h"
#include "tests/play/runs/journey.h"

// The first floor counts as the fifth. The long tests play the whole way.
TEST(Road, leadsFromTheFifthFloorPastTheSlimeAndTheCampToFurtherFloors) {
  Road road;
  const auto look = [&](const Player& player, long) {
    Road::bless(player);
    road.look();
    // Holds the depth at 5 until a second place is recorded; from then on the game counts by
    // itself.
    if (road.places.size() <= 1 && GameManager::Instance->location == Locations::catacombs)
      GameManager::Instance->curDungLvl = 5;
  };
  const auto end = Journey{.lastFloor = 3, .minutes = 6, .patience = 0, .look = look}.play();
  EXPECT_EQ(end.faults, std::vector<std::string>{});
  // Cuts off later places; a shorter road is filled up with empty strings and fails.
  road.places.resize(4);
  EXPECT_EQ(road.places, (std::vector<std::string>{"floor_catacombs", "floor_catacombsBoss",
                                                   "_shop", "floor_prison"}));
  EXPECT_EQ(road.bosses, std::vector<std::string>{"Slime King"});
}
