#pragma once

#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"

// On a map, anybody can be anybody's enemy.
void takeSide(Creature& creature, c::Factions faction);
void countAsEnemy(Mob& mob, bool isEnemy);  // whom the map wants defeated
