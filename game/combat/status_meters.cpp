#include "game/combat/creature.h"

#include "engine/core/unbuilt.h"
#include "game/combat/effect_asset.h"

bool Creature::AddBleed(engine::Ref<Debuff> effect, float scaleMod) {
  return AddBleed(effect->value(), scaleMod, effect);
}

bool Creature::AddBleed(float value, float scaleMod, engine::Ref<Debuff> bleed) {
  return UNBUILT();
}

bool Creature::AddPoison(engine::Ref<Debuff> effect, float scaleMod) {
  return AddPoison(effect->value(), scaleMod, effect);
}

bool Creature::AddPoison(float value, float scaleMod, engine::Ref<Debuff> poison) {
  return UNBUILT();
}

bool Creature::AddPetrification(engine::Ref<Debuff> effect, float scaleMod) {
  return AddPetrification(effect->value(), scaleMod, effect);
}

bool Creature::AddPetrification(float value, float scaleMod, engine::Ref<Debuff> pertification) {
  return UNBUILT();
}

float Creature::GetPoisonDungLvl() const { return UNBUILT(1.f); }

float Creature::ResolvePoisonStrengthTier(float applyValue, float scaleMod,
                                          engine::Ref<Debuff> poison) const {
  return UNBUILT();
}

float Creature::CalculatePoisonDoTDamage(float applyValue, float scaleMod,
                                         engine::Ref<Debuff> poison) const {
  return UNBUILT();
}

void Creature::AddFireEffect(float damage, float count) { UNBUILT(); }

void Creature::WeaponEffect_FireDamage(float damage, float count) { AddFireEffect(damage, count); }

engine::Routine Creature::WE_FireCoroutine(float damage, float count) {
  UNBUILT();
  co_return;
}

void Creature::ReduceFireTimer() { UNBUILT(); }

engine::Routine Creature::CoroutineDamageZone(engine::Vec2 position, DamageStruct damage,
                                              float range, float ignoreDefPersent,
                                              c::Factions ignoreFaction) {
  UNBUILT();
  co_return;
}
