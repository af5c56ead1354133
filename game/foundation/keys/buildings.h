#pragma once

#include "game/foundation/keys/key.h"

// The levels of the fortress's buildings.
namespace keys {

STORE_KEY(bld_arts);
STORE_KEY(bld_base);
STORE_KEY(bld_bestiary);
STORE_KEY(bld_jeweler);
STORE_KEY(bld_landfill);
STORE_KEY(bld_map);
STORE_KEY(bld_perkLvls);
STORE_KEY(bld_perkSlots);
STORE_KEY(bld_pockets);
STORE_KEY(bld_shopUnlocks);
STORE_KEY(bld_stacks);
STORE_KEY(bld_tavern);
STORE_KEY(bld_trader);
STORE_KEY(bld_veterans);

}  // namespace keys
