/*
 * Keeps a creature's effects in three forms: the list, the modifiers and the visuals. AddEffect
 * and RemoveEffect combine the narrower methods, which each handle one part when called directly.
 * Lookups and removals are overloaded for an effect or for either enum of kinds.
 */
#pragma once

#include <map>
#include <vector>

#include "game/combat/effects/effect_asset.h"
#include "game/combat/effects/effect_modifiers.h"
#include "game/combat/forward.h"

// A creature's effects as whole-number modifiers, apart from the creature's own list. Modifiers
// stay when their effect is removed. Replaced by combat/effects/effect_kinds.cpp.
class EffectManager {
 public:
  // Must be set before effects are added, since applying them uses it without a check.
  engine::Ref<Creature> owner;
  EffectModifiers modifiers;
  std::vector<engine::Ref<IEffect>> buffsList;  // oldest first
  // Buffs and debuffs have separate enums and so separate maps, with one visual for each kind.
  std::map<BuffTypes, engine::Ref<engine::SceneObject>> activeEffectsGo_Buffs;
  std::map<DebuffTypes, engine::Ref<engine::SceneObject>> activeEffectsGo_Debuffs;

  explicit EffectManager(engine::Ref<Creature> owner) : owner(owner) {}

  void AddEffect(engine::Ref<IEffect> effect);
  // Neither lists the effect nor looks for an earlier one, so calling it twice adds an additive
  // value twice.
  void UseEffect(engine::Ref<IEffect> effect);
  void ApplyBuffEffect(engine::Ref<Buff> buff);
  void ApplyDebuffEffect(engine::Ref<Debuff> debuff);
  void ModifyEffect(BuffTypes baseType, BuffTypes effectType);  // one step of a growing buff
  void RemoveEffect(engine::Ref<IEffect> effect);
  void RemoveEffect(BuffTypes type);
  void RemoveEffect(DebuffTypes type);
  void RemoveEffectType(engine::Ref<IEffect> effect);

  bool BuffsContains(engine::Ref<IEffect> effect) const;
  bool BuffsContainsType(BuffTypes type) const;
  bool BuffsContainsType(DebuffTypes type) const;
  engine::Ref<IEffect> BuffsGet(engine::Ref<IEffect> effect) const;
  engine::Ref<Buff> BuffsGet(BuffTypes type) const;
  engine::Ref<Debuff> BuffsGet(DebuffTypes type) const;

  void ActivateEffectVisuals(engine::Ref<IEffect> effect);
  void DeactivateEffectVisuals(engine::Ref<IEffect> effect);
  void DeactivateEffectVisuals(BuffTypes type);
  void DeactivateEffectVisuals(DebuffTypes type);

  void OnGetDamage_Rage();
  void OnKillCreature_BersMad_AddDmg(engine::Ref<Creature> target);
  void OnKillCreature_BersAuraVamp(engine::Ref<Creature> target);

 private:
  // Takes the increase of one step, not the buff's new total.
  void grow(BuffTypes type, float value);
  void slowDown(float factor);  // share of the normal speed
};
