#pragma once

#include "game/foundation/keys/key.h"

// Daily quests. Each quest also has keys that begin with its id.
namespace keys {

STORE_KEY(consecutive);                 // days in a row with two completed quests
STORE_KEY(questInList);                 // plus 0 to 2: ids of the quests being followed
STORE_KEY(radiantQuest_DAY);            // day of the year when the quests were created
STORE_KEY(radiantQuest_DAY_COMPLETED);  // day of the year when the second one was completed
STORE_KEY(radiantToday);                // ids with outstanding rewards, separated by "*"
STORE_KEY(todayCompleted);              // number of completed quests

}  // namespace keys
