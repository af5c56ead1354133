#pragma once

#include "game/foundation/keys/key.h"

// The player's account, as far as this device knows it, and the copies of the progress.
namespace keys {

STORE_KEY(accountSave);      // number of the save in the account from which this progress continues
STORE_KEY(accountSaveKept);  // like accountSave, for another save that the player was asked about
STORE_KEY(BackendID);
STORE_KEY(eml);       // email of the last account linked
STORE_KEY(fileSave);  // like accountSave, for the save file
STORE_KEY(fileSaveKept);
STORE_KEY(lastAutoSaveDay);  // day of the year of the save file
STORE_KEY(lastAutoSaveHour);
STORE_KEY(lastConnectChest_cloud);
STORE_KEY(platformSave);  // like accountSave, for the platform's saved game
STORE_KEY(platformSaveKept);
STORE_KEY(playerName);
STORE_KEY(showSettingsAccount);  // 1: the next scene opens the account settings

}  // namespace keys
