#include "game/combat/creature.h"

#include "engine/core/unbuilt.h"

void Creature::DamageReaction(Hit& hit) { UNBUILT(); }

void Creature::DamageReactionVisual(const HitTerms& terms, bool critDamage) { UNBUILT(); }

void Creature::DodgePopup() { UNBUILT(); }

void Creature::GetDamageState() { UNBUILT(); }

engine::Routine Creature::DefenceAfterDamageCoroutine() {
  UNBUILT();
  co_return;
}

engine::Routine Creature::GetDamageChangeColorCoroutine() {
  UNBUILT();
  co_return;
}

void Creature::StopGetDamageChangeColor() { UNBUILT(); }
