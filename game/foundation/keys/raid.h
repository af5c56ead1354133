#pragma once

#include <string>

#include "game/foundation/keys/key.h"

// What remains after a run: a hero's raid that can be continued from home, and a saved floor. Use
// KeptRaid and WaitingFloor; only snapshots need these keys.
namespace keys {

STORE_KEY(CurClearedChar_);
STORE_KEY(CurDeepChar_);
STORE_KEY(CurInventory_);
STORE_KEY(CurLocation_);
STORE_KEY(CurScoreChar_);
STORE_KEY(NeedLoading);
STORE_KEY(NeedLoadingAutosave);
STORE_KEY(NeedLoadingAutosaveReserve);
STORE_KEY(NeedLoading_ReturnToTheFortress_);
STORE_KEY(locReserve);
STORE_KEY(newPlace);
STORE_KEY(sharedRaid_);

}  // namespace keys

// place: position on the world map.
inline std::string placeKey(const char* what, int heroClass, int place) {
  return what + std::to_string(heroClass) + "_location_" + std::to_string(place);
}
