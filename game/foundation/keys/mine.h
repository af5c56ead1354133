#pragma once

#include "game/foundation/keys/key.h"

// When the gold mine was last emptied, in local time.
namespace keys {

STORE_KEY(day);
STORE_KEY(hour);
STORE_KEY(month);
STORE_KEY(year);

}  // namespace keys
