/*
 * Names the scene for each side place and leaves the playing to the functions in sides.
 */
#include "tests/play/runs/side_places.h"

#include <gtest/gtest.h>

TEST(SidePlaces, ambushIsSurvivedOnTheWay) { sides::surviveAmbush("_ambush4_bridge"); }

TEST(SidePlaces, lairIsPlunderedOnce) { sides::plunderLair("subLocMini_ratLair"); }

TEST(SidePlaces, rewardWaitsForAHeroWhoComesBack) { sides::leaveReward("subLocMini_altarLair"); }
