#pragma once

#include "game/foundation/keys/key.h"

// What the bestiary notes, beside the counts in progress.h.
namespace keys {

STORE_KEY(bestyLocationsSelected_);
STORE_KEY(besty_upper_);

}  // namespace keys
