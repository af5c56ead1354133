#pragma once

#include "engine/core/ref.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// Consumes one piece: food, a potion or a scroll. Perks can make potions stronger and longer.
void useUp(Character& hero, const engine::Ref<SO_ItemUsable>& item);
