#pragma once

#include <string>

#include "game/foundation/keys/key.h"

// What outlasts a run: a hero's raid that waits at home, and the saved floor that waits to be gone
// on with. Ask KeptRaid and WaitingFloor; only snapshots need the keys themselves.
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

// place: the entry's position on the world map.
inline std::string placeKey(const char* what, int heroClass, int place) {
  return what + std::to_string(heroClass) + "_location_" + std::to_string(place);
}
