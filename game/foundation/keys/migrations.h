#pragma once

#include "game/foundation/keys/key.h"

// Conversions of data from older versions; 1 means done.
namespace keys {

STORE_KEY(resetSkillPoints_137);

}  // namespace keys
