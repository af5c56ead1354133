#pragma once

#include "engine/core/component.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// What lies in a hero's bag.
namespace carried {

int pieces(const engine::Ref<SO_Item>& item);  // 1 of what is no stack
int stackLimit();
// How many pieces of it he has room for.
int roomFor(const Character& hero, const engine::Ref<SO_Item>& item);

// Takes pieces out of the bag and returns them. With its last piece an entry leaves the quick
// slots, and its effect ends.
engine::Ref<SO_Item> take(Character& hero, engine::Ref<SO_Item> item, int count);
// Takes them for good: what he has brought from home leaves its shelf there, too.
engine::Ref<SO_Item> giveAway(Character& hero, const engine::Ref<SO_Item>& item, int count);
// The same, but what came from a shelf is marked, and goes back there if he takes it again.
engine::Ref<SO_Item> putDown(Character& hero, const engine::Ref<SO_Item>& item, int count);
// Only the shelf, for what has left the bag already. How many came from there.
int countOff(const Character& hero, const engine::Ref<SO_Item>& item, int count);

}  // namespace carried
