#pragma once

#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

// Any creature on a map can be on either side.
void takeSide(Creature& creature, c::Factions faction);
void countAsEnemy(Mob& mob, bool isEnemy);  // whether it must be defeated to clear the map
