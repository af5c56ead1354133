/*
 * Compares two effect icons by `ID` alone, so icons that differ in picture, count or remaining
 * time are still equal when their IDs match.
 */
#include "game/ui/effect_icon.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(EffectIcon, icon, CD, timeCD, count, ID)

void EffectIcon::Init(engine::Ref<IEffect> effect) { UNBUILT(); }

void EffectIcon::Init(engine::Ref<IEffect> effect, bool showTime) { UNBUILT(); }

void EffectIcon::Init(engine::Ref<ItemEffectArtifact> itemEffect) { UNBUILT(); }

void EffectIcon::Init(engine::Ref<ItemEffectArmor> itemEffect) { UNBUILT(); }

void EffectIcon::Init(engine::Ref<ItemEffectWeapon> itemEffect) { UNBUILT(); }

void EffectIcon::FixedUpdateMethod() { UNBUILT(); }

bool EffectIcon::Equals(const EffectIcon& other) const { return ID == other.ID; }
