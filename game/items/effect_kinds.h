// Which effects count as the same. An item never has two of a kind.
#pragma once

#include "game/items/item_effect.h"

enum class PerkEffects : int {
  Differ,
  CountAsOne
};  // whether effects with different perk parameters are different kinds

bool isSameKind(const ItemEffectWeapon& a, const ItemEffectWeapon& b);
bool isSameKind(const ItemEffectArmor& a, const ItemEffectArmor& b,
                PerkEffects perkEffects = PerkEffects::Differ);
inline bool isSameKind(const ItemEffectArtifact& a, const ItemEffectArtifact& b) {
  return a.effect == b.effect;
}

// Whether the effect has levels on an item.
inline bool hasLevels(const ItemEffect& effect) {
  return !effect.customLvlValues.empty() && effect.customLvlValues[0] != 0;
}
