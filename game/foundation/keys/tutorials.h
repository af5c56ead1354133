#pragma once

#include "game/foundation/keys/key.h"

// Progress of the tutorials for menus: 0 pending, 1 done. For the arsenal, 1 is pending and 2 done.
namespace keys {

STORE_KEY(dialogue_arsenal);
STORE_KEY(onBuild_base);
STORE_KEY(tut_arsenal);
STORE_KEY(tut_base);
STORE_KEY(tut_charScreen);
STORE_KEY(tut_skillPoints);  // the hero has received the first points
STORE_KEY(tut_worldMap);
STORE_KEY(tutorialComplete);  // the player has left the first dungeon by its stairs

}  // namespace keys
