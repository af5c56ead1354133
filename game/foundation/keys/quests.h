#pragma once

#include "game/foundation/keys/key.h"

// The quests of the day. A quest's own keys begin with its id.
namespace keys {

STORE_KEY(consecutive);                 // days in a row with two quests done
STORE_KEY(questInList);                 // and 0 to 2: ids of the followed ones
STORE_KEY(radiantQuest_DAY);            // of the year, on which they were made
STORE_KEY(radiantQuest_DAY_COMPLETED);  // on which the second one was done
STORE_KEY(radiantToday);                // ids that are still to be paid, between "*"
STORE_KEY(todayCompleted);              // how many are done

}  // namespace keys
