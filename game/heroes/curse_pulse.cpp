#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"

int Character::GetCursePulseOnDebuffPercentFromEquipment() const { return UNBUILT(); }

void Character::SumCursePulseOnDebuff(engine::Ref<SO_ItemEquip> item, int& sum) { UNBUILT(); }

float Character::GetCursePulseOnDebuffRadiusFromEquipment() const { return UNBUILT(3.f); }

void Character::MaxCursePulseRadius(engine::Ref<SO_ItemEquip> item, float& radius) { UNBUILT(); }

void Character::RecalculateCursePulseOnDebuffFromEquipment() { UNBUILT(); }

void Character::TryProcCursePulseOnDebuffReceived() { UNBUILT(); }
