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
// The fortress counts what it has handed out. From 1 on its shop knows the item. Only the first of
// two players brings anything along.
void countOff(const Character& hero, const SO_Item& item, int count);

}  // namespace carried
