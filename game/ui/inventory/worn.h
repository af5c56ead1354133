#pragma once

#include <optional>

#include "engine/core/component.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// The items that a hero wears. The bag selects them by these numbers.
namespace worn {

enum Place {
  Ring1 = -1,
  Head = -2,
  Ring2 = -3,
  OffHand = -4,  // may be a second weapon
  Body = -5,
  Weapon = -6,
  Art1 = -7,
  Art2 = -8,
  Art3 = -9
};

engine::Ref<SO_Item> at(const Character& hero, int place);
std::optional<int> placeOf(const Character& hero, const engine::Ref<SO_Item>& item);
void remove(Character& hero, int place);  // also ends its effects; the item is not moved to the bag
// That hand must be empty.
void holdSecond(Character& hero, const engine::Ref<SO_ItemWeapon>& weapon);
bool isTwoHanded(const engine::Ref<SO_ItemWeapon>& weapon);

}  // namespace worn
