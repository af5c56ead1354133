#pragma once

#include "game/foundation/keys/key.h"

// What the lobby of shared games asks and notes.
namespace keys {

STORE_KEY(HelloMultiplayerBeta);  // 1: it has greeted the player
STORE_KEY(badWordsCounter);       // the player's own lines in the chat that held some
STORE_KEY(newRoomUsePassword);    // 1: the last new room had a password
STORE_KEY(sharedRun);             // in a run with others, 2: as its host; after a start: torn out
STORE_KEY(sharedBag);             // what would be paid for it at home
STORE_KEY(sharedGear);            // "hood;bread;", which would go back onto its shelves
STORE_KEY(version);               // of the game, as the fortress last saw it

}  // namespace keys
