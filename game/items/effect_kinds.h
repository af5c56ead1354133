// Which effects an item counts as the same: it never gets two of a kind.
#pragma once

#include "game/items/item_effect.h"

enum class PerkEffects : int {
  Differ,
  CountAsOne
};  // effects that grant different perk parameters

bool isSameKind(const ItemEffectWeapon& a, const ItemEffectWeapon& b);
bool isSameKind(const ItemEffectArmor& a, const ItemEffectArmor& b,
                PerkEffects perkEffects = PerkEffects::Differ);
inline bool isSameKind(const ItemEffectArtifact& a, const ItemEffectArtifact& b) {
  return a.effect == b.effect;
}

// Others have no level on an item.
inline bool hasLevels(const ItemEffect& effect) {
  return !effect.customLvlValues.empty() && effect.customLvlValues[0] != 0;
}
