/*
 * Declares the store keys for buildings as character arrays that contain their own names. Renaming
 * a constant therefore changes the key, and values stored under the old name are no longer found.
 */
#pragma once

#include "game/foundation/keys/key.h"

// The levels of the fortress's buildings.
namespace keys {

STORE_KEY(bld_animals);
STORE_KEY(bld_arts);
STORE_KEY(bld_attributes);
STORE_KEY(bld_base);
STORE_KEY(bld_bestiary);
STORE_KEY(bld_blacksmith);
STORE_KEY(bld_campChance);
STORE_KEY(bld_campForge);
STORE_KEY(bld_campForgeAlchemist);
STORE_KEY(bld_campForgeEnchanter);
STORE_KEY(bld_campLevel);
STORE_KEY(bld_jeweler);
STORE_KEY(bld_landfill);
STORE_KEY(bld_map);
STORE_KEY(bld_perkLvls);
STORE_KEY(bld_perkSlots);
STORE_KEY(bld_petTrapper);
STORE_KEY(bld_pockets);
STORE_KEY(bld_shopUnlocks);
STORE_KEY(bld_stacks);
STORE_KEY(bld_tavern);
STORE_KEY(bld_trader);
STORE_KEY(bld_veterans);
// A prefix; onBuild_base in tutorials.h is such a key.
STORE_KEY(onBuild_);
STORE_KEY(showBuildForced);

}  // namespace keys
