#pragma once

#include "game/foundation/keys/key.h"

// For the bestiary, besides the numbers in progress.h.
namespace keys {

STORE_KEY(bestyLocationsSelected_);
STORE_KEY(besty_upper_);

}  // namespace keys
