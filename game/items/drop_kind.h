/*
 * Separates the three item effects from all other drop effects.
 */
#pragma once

#include "game/items/kinds.h"

inline bool isItem(DropEffect effect) {
  return effect == DropEffect::ITEM_EQUIP || effect == DropEffect::ITEM_USABLE ||
         effect == DropEffect::ITEM_TRASH;
}
