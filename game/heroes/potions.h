#pragma once

#include "engine/core/ref.h"
#include "game/combat/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// False: it only restores what he has in full.
bool isOfUse(const SO_ItemUsable& item, const Character& hero);

// Eats, drinks or reads one piece. Perks make potions stronger and last longer.
void useUp(Character& hero, const engine::Ref<SO_ItemUsable>& item);
