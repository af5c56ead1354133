#pragma once

#include "game/foundation/keys/key.h"

// The lobby for shared runs.
namespace keys {

STORE_KEY(HelloMultiplayerBeta);  // 1: the greeting was shown
STORE_KEY(badWordsCounter);       // number of the player's own chat messages with swear words
STORE_KEY(newRoomUsePassword);    // 1: the last new room had a password
STORE_KEY(sharedRun);             // 1: in a shared run, 2: as host; after a start: interrupted
STORE_KEY(sharedBag);             // gold for the bag if the run is interrupted
STORE_KEY(sharedGear);            // "hood;bread;": gear to be returned to the shelves in that case
STORE_KEY(version);               // last version of the game seen by the fortress

}  // namespace keys
