#pragma once

#include "game/camp/kinds.h"
#include "game/foundation/constants.h"

// Calculations for daily quests.
namespace quest_rules {

// Increases targets and rewards with the number of consecutive days, which starts at 0.
float dayFactor(int day);
// Returns the additional floors for players who have got far in a place.
int floorBonus(int endlessRecord);

int killTarget(int drawn, float dayFactor, bool isRare);
int floorTarget(int drawn, float dayFactor, int bonus);

struct Work {
  int target = 0;
  bool isCommon = false;  // creatures that are easy to find
  bool isRare = false;
};
// Returns the reward in gems. `effort` is random, from 2 to 4.
int reward(const Work& work, int effort, float dayFactor);

}  // namespace quest_rules
