#pragma once

#include "game/foundation/keys/key.h"

// The text of the player's map that is played next.
namespace keys {

STORE_KEY(customMapDATA);

}  // namespace keys
