#pragma once

#include <optional>

#include "engine/core/component.h"
#include "game/heroes/forward.h"
#include "game/items/forward.h"

// What a hero wears, by the numbers with which the bag selects it.
namespace worn {

enum Place {
  Ring1 = -1,
  Head = -2,
  Ring2 = -3,
  OffHand = -4,  // a second weapon, when he has one
  Body = -5,
  Weapon = -6,
  Art1 = -7,
  Art2 = -8,
  Art3 = -9
};

engine::Ref<SO_Item> at(const Character& hero, int place);
std::optional<int> placeOf(const Character& hero, const engine::Ref<SO_Item>& item);
void remove(Character& hero, int place);  // with all that it gave him; it is nowhere then
void holdSecond(Character& hero, const engine::Ref<SO_ItemWeapon>& weapon);  // in an empty hand
bool isTwoHanded(const engine::Ref<SO_ItemWeapon>& weapon);

}  // namespace worn
