#pragma once

#include "game/combat/forward.h"
#include "game/foundation/constants.h"

// On a map, anybody can be anybody's enemy.
void takeSide(Creature& creature, c::Factions faction);
