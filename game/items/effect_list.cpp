#include "game/items/equipment.h"

#include "engine/core/unbuilt.h"

void SO_ItemEquip::NormalizeEffects() { UNBUILT(); }

void SO_ItemEquip::AddEffectLevels() { UNBUILT(); }

int SO_ItemEquip::GenerateEffectLevelWithDecreasingProbability(int maxLevel) { return UNBUILT(); }

void SO_ItemWeapon::NormalizeEffects() { UNBUILT(); }

void SO_ItemBody::NormalizeEffects() { UNBUILT(); }

void SO_ItemHead::NormalizeEffects() { UNBUILT(); }

void SO_ItemShield::NormalizeEffects() { UNBUILT(); }

void SO_ItemRing::NormalizeEffects() { UNBUILT(); }
