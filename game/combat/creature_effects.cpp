#include "game/combat/creature.h"

#include "engine/core/unbuilt.h"
#include "game/combat/effect_asset.h"

void Creature::AddEffect(engine::Ref<IEffect> effect, const EffectTerms& terms) { UNBUILT(); }

void Creature::UseEffect(engine::Ref<IEffect> effect, bool pop, float popSizeModifier) {
  UNBUILT();
}

void Creature::ModifyEffect(BuffTypes originalEffect, BuffTypes effectType) { UNBUILT(); }

void Creature::ActivateEffectVisuals(engine::Ref<IEffect> effect) { UNBUILT(); }

void Creature::ResetWeaponEffectVisual() { UNBUILT(); }

engine::Ref<Buff> Creature::InventoryGetBuffs(BuffTypes type) const { return UNBUILT(); }

void Creature::RemoveEffect(engine::Ref<IEffect> effect, float customValue) { UNBUILT(); }

void Creature::RemoveEffect(BuffTypes buffType) { UNBUILT(); }

void Creature::RemoveEffect(DebuffTypes debuffType) { UNBUILT(); }

void Creature::RemoveEffectType(engine::Ref<IEffect> effect) { UNBUILT(); }

void Creature::NormalizeEffects(engine::Ref<IEffect> effect) { UNBUILT(); }

void Creature::UpdateBuffs() { UNBUILT(); }

engine::Routine Creature::BuffCoroutine(engine::Ref<IEffect> effect) {
  UNBUILT();
  co_return;
}

void Creature::DeactivateEffectVisuals(engine::Ref<IEffect> effect) { UNBUILT(); }

void Creature::DeactivateEffectVisuals(BuffTypes type) { UNBUILT(); }

void Creature::DeactivateEffectVisuals(DebuffTypes type) { UNBUILT(); }

void Creature::ResetOnEventBuffModifier(BuffTypes type) { UNBUILT(); }

void Creature::UseAnitdote() { UNBUILT(); }

void Creature::CheckBerserkerSpecials(float hp_Max) { UNBUILT(); }

bool Creature::BuffsContainsType(BuffTypes type) const { return UNBUILT(); }

bool Creature::BuffsContainsType(DebuffTypes type) const { return UNBUILT(); }

bool Creature::BuffsContainsType(DebuffTypes type1, DebuffTypes type2, DebuffTypes type3,
                                 DebuffTypes type4) const {
  return UNBUILT();
}

bool Creature::BuffsContains(engine::Ref<IEffect> effect, bool checkPassive) const {
  return UNBUILT();
}

engine::Ref<IEffect> Creature::BuffsGet(engine::Ref<IEffect> effect) const { return UNBUILT(); }

engine::Ref<Buff> Creature::BuffsGet(BuffTypes type) const { return UNBUILT(); }

engine::Ref<Debuff> Creature::BuffsGet(DebuffTypes type) const { return UNBUILT(); }

std::vector<engine::Ref<IEffect>> Creature::ContainsEffects(engine::Ref<IEffect> effect) const {
  return UNBUILT();
}

bool Creature::ContainsEffectAndValue(engine::Ref<IEffect> effect) const { return UNBUILT(); }

bool Creature::HasDebuffDamage() const { return debuffDamagePoison > 0; }
