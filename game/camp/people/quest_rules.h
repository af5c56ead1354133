#pragma once

#include "game/camp/kinds.h"
#include "game/foundation/constants.h"

// The numbers of daily quests.
namespace questRules {

// Long streaks ask and pay more. Days count from 0.
float dayFactor(int day);
// What deep runs of a place add to the floor that is asked for.
int floorBonus(int endlessRecord);

int killTarget(int drawn, float dayFactor, bool isRare);
int floorTarget(int drawn, float dayFactor, int bonus);

struct Work {
  int target = 0;
  bool isCommon = false;  // the creatures are easy to find
  bool isRare = false;
};
// In gems. `effort` is drawn: 2 to 4.
int reward(const Work& work, int effort, float dayFactor);

}  // namespace questRules
