#pragma once

#include "game/foundation/keys/key.h"

// How far the tutorials of the menus have come: 0 not yet, 1 done. Of the arsenal, 1 is due and 2
// done.
namespace keys {

STORE_KEY(dialogue_arsenal);
STORE_KEY(onBuild_base);
STORE_KEY(tut_arsenal);
STORE_KEY(tut_base);
STORE_KEY(tut_charScreen);
STORE_KEY(tut_skillPoints);  // the hero was given his first points
STORE_KEY(tut_worldMap);
STORE_KEY(tutorialComplete);  // the first dungeon was left by its stairs

}  // namespace keys
