#include "game/heroes/character.h"

#include "engine/core/unbuilt.h"

void Character::UseEffect(engine::Ref<IEffect> effect, bool pop) { UNBUILT(); }

void Character::RemoveEffect(engine::Ref<IEffect> effect, float customValue) { UNBUILT(); }

void Character::RemoveEffect(BuffTypes buffType) { UNBUILT(); }

int Character::GetActiveEffectsCount() const { return UNBUILT(); }

int Character::GetDebuffsCount() const { return UNBUILT(); }
