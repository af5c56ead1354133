#pragma once

#include "game/foundation/keys/key.h"

// What this device knows of the player's account, and of the copies of his progress.
namespace keys {

STORE_KEY(accountSave);      // a number for the save there that the progress here continues
STORE_KEY(accountSaveKept);  // the same for another one, which he was asked about
STORE_KEY(BackendID);
STORE_KEY(eml);       // of the account that it was linked to last
STORE_KEY(fileSave);  // as accountSave, for the save file
STORE_KEY(fileSaveKept);
STORE_KEY(lastAutoSaveDay);  // of the year; of the save file
STORE_KEY(lastAutoSaveHour);
STORE_KEY(lastConnectChest_cloud);
STORE_KEY(platformSave);  // as accountSave, for the platform's saved game
STORE_KEY(platformSaveKept);
STORE_KEY(playerName);
STORE_KEY(showSettingsAccount);  // 1: the next scene opens there

}  // namespace keys
