#pragma once

#include "game/foundation/keys/key.h"

// Changes to what older versions stored: 1 once they have been made.
namespace keys {

STORE_KEY(resetSkillPoints_137);

}  // namespace keys
