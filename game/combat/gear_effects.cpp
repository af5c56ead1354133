#include "game/combat/creature.h"

#include "engine/core/unbuilt.h"

void Creature::UseWeaponEffects(Hit& hit) { UNBUILT(); }

void Creature::ArmorEffect_CheckEffects(Hit& hit) { UNBUILT(); }

void Creature::WeaponEffect_Reaper(Hit& hit) { UNBUILT(); }

void Creature::WeaponEffect_PoisonDamage(float damage) { UNBUILT(); }

void Creature::WeaponEffect_UndeadDamage(DamageStruct& damage) { UNBUILT(); }

void Creature::WeaponEffect_DemonDamage(DamageStruct& damage) { UNBUILT(); }

void Creature::WeaponEffect_BossDamage(DamageStruct& damage) { UNBUILT(); }

int Creature::WeaponEffects_Contains(const std::vector<engine::Ref<ItemEffectWeapon>>& effects,
                                     WeaponEffects eff) {
  return UNBUILT();
}

float Creature::WeaponEffects_Contains(const Character& character, WeaponEffects eff) {
  return UNBUILT();
}

void Creature::OnGetDamage_Rage() { UNBUILT(); }

void Creature::OnGetDamage_RageFightSpeed() { UNBUILT(); }

void Creature::OnKillCreature_BersAuraVamp(engine::Ref<Creature> target) { UNBUILT(); }

void Creature::OnKillCreature_BersAura_RegHP(engine::Ref<Creature> target) { UNBUILT(); }

void Creature::OnKillCreature_BersAura_OnFullHP_Crit(engine::Ref<Creature> target) { UNBUILT(); }

void Creature::OnKillCreature_BersMad_AddDmg(engine::Ref<Creature> target) { UNBUILT(); }

void Creature::OnKIllCreature_BersMad_AddDodgeChance(engine::Ref<Creature> target) { UNBUILT(); }

void Creature::OnKIllCreature_BersMad_AddRange(engine::Ref<Creature> target) { UNBUILT(); }
