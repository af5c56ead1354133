#pragma once

#include "engine/core/component.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// The contents of a hero's bag.
namespace carried {

int pieces(const engine::Ref<SO_Item>& item);  // 1 if it cannot be stacked
int stackLimit();
// Returns the number of pieces that fit into the bag.
int roomFor(const Character& hero, const engine::Ref<SO_Item>& item);

// Takes pieces out of the bag and returns them. With the last piece, the item also leaves the quick
// slots, and its effect ends.
engine::Ref<SO_Item> take(Character& hero, engine::Ref<SO_Item> item, int count);
// Takes pieces for good. If they came from the fortress, they are removed from its shelf, too.
engine::Ref<SO_Item> giveAway(Character& hero, const engine::Ref<SO_Item>& item, int count);
// Like giveAway, but pieces from the shelf are marked, and return to it if the hero picks them up
// again.
engine::Ref<SO_Item> putDown(Character& hero, const engine::Ref<SO_Item>& item, int count);
// Only removes pieces from the shelf, after they have left the bag. Returns how many there were.
int takeFromShelf(const Character& hero, const engine::Ref<SO_Item>& item, int count);

}  // namespace carried
