#pragma once

#include <string>

#include "game/foundation/keys/key.h"

// A raid that waits for its hero, who is back in the fortress.
namespace keys {
STORE_KEY(CurClearedChar_);
STORE_KEY(CurDeepChar_);
STORE_KEY(sharedRaid_);  // 1: played with others, with whom it can go on too
}  // namespace keys

// place: the entry's position on the world map.
inline std::string placeKey(const char* what, int heroClass, int place) {
  return what + std::to_string(heroClass) + "_location_" + std::to_string(place);
}
