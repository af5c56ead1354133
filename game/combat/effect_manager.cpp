/*
 * Defines the methods of EffectManager, each with a body that is nothing but UNBUILT(), so no
 * argument is read and no list of effects is touched here. The methods with a result return
 * whatever UNBUILT() yields, which has to convert to bool as well as to references to effects,
 * buffs and debuffs. The effects that a creature really carries are added, found, changed and
 * removed by the Creature methods of similar names, which work on the creature's own buffsList and
 * do not go through this class.
 */
#include "game/combat/effect_manager.h"

#include "engine/core/unbuilt.h"

void EffectManager::AddEffect(engine::Ref<IEffect> effect) { UNBUILT(); }

void EffectManager::UseEffect(engine::Ref<IEffect> effect) { UNBUILT(); }

void EffectManager::ApplyBuffEffect(engine::Ref<Buff> buff) { UNBUILT(); }

void EffectManager::ApplyDebuffEffect(engine::Ref<Debuff> debuff) { UNBUILT(); }

void EffectManager::ModifyEffect(BuffTypes baseType, BuffTypes effectType) { UNBUILT(); }

void EffectManager::RemoveEffect(engine::Ref<IEffect> effect) { UNBUILT(); }

void EffectManager::RemoveEffect(BuffTypes type) { UNBUILT(); }

void EffectManager::RemoveEffect(DebuffTypes type) { UNBUILT(); }

void EffectManager::RemoveEffectType(engine::Ref<IEffect> effect) { UNBUILT(); }

bool EffectManager::BuffsContains(engine::Ref<IEffect> effect) const { return UNBUILT(); }

bool EffectManager::BuffsContainsType(BuffTypes type) const { return UNBUILT(); }

bool EffectManager::BuffsContainsType(DebuffTypes type) const { return UNBUILT(); }

engine::Ref<IEffect> EffectManager::BuffsGet(engine::Ref<IEffect> effect) const {
  return UNBUILT();
}

engine::Ref<Buff> EffectManager::BuffsGet(BuffTypes type) const { return UNBUILT(); }

engine::Ref<Debuff> EffectManager::BuffsGet(DebuffTypes type) const { return UNBUILT(); }

void EffectManager::ActivateEffectVisuals(engine::Ref<IEffect> effect) { UNBUILT(); }

void EffectManager::DeactivateEffectVisuals(engine::Ref<IEffect> effect) { UNBUILT(); }

void EffectManager::DeactivateEffectVisuals(BuffTypes type) { UNBUILT(); }

void EffectManager::DeactivateEffectVisuals(DebuffTypes type) { UNBUILT(); }

void EffectManager::OnGetDamage_Rage() { UNBUILT(); }

void EffectManager::OnKillCreature_BersMad_AddDmg(engine::Ref<Creature> target) { UNBUILT(); }

void EffectManager::OnKillCreature_BersAuraVamp(engine::Ref<Creature> target) { UNBUILT(); }
