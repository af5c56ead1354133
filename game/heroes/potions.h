#pragma once

#include "engine/core/ref.h"
#include "game/combat/forward.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// A copy of what the item gives. A potion is as strong and as lasting as the hero's perks make it.
engine::Ref<Buff> effectOfUsing(const SO_ItemUsable& item, const Character& hero);
