#pragma once

#include "engine/core/ref.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// Eats, drinks or reads one piece. Perks make potions stronger and last longer.
void useUp(Character& hero, const engine::Ref<SO_ItemUsable>& item);
