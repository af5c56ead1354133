#include "game/combat/hit.h"

#include "engine/core/unbuilt.h"
#include "game/combat/creature.h"

namespace {

// The order matters: a stage reads what the ones before it wrote.
constexpr HitStage hitStages[] = {afterHitDefence,
                                  damageTakenPercent,
                                  facing,
                                  projectileRange,
                                  weaponEffects,
                                  limitArmourBypass,
                                  firstReaction,
                                  towerPoison,
                                  announce,
                                  boneCloakNotice,
                                  mirrorPassives,
                                  dodgeAndArmour,
                                  defenceIgnored,
                                  companionPiercing,
                                  emptyBowl,
                                  heroAttackerPowers,
                                  heroPercentages,
                                  darkWizardShield,
                                  monsterResistances,
                                  shieldBlock,
                                  vampireAttackers,
                                  stunningAttackers,
                                  heroOnHit,
                                  flatFactors,
                                  criticalHit,
                                  armour,
                                  elementalEffects,
                                  ghostsAndTraps,
                                  alertAndCounterShot,
                                  fullDefence,
                                  lastChance,
                                  damageSpread,
                                  stagger,
                                  reflections,
                                  heavyHitAchievement};

}  // namespace

HitStep passStages(Creature& victim, Hit& hit) {
  for (HitStage stage : hitStages)
    if (HitStep step = stage(victim, hit); step != HitStep::Go) return step;
  return HitStep::Go;
}

void Creature::SetDamage(DamageStruct damage, const HitTerms& terms) { UNBUILT(); }

void Creature::SetDamageRPC(DamageStruct damage, const HitTerms& terms) { UNBUILT(); }

bool Creature::CanReceiveDamage(engine::Ref<engine::Object> source) const {
  return UNBUILT(alive && HP > 0);
}

bool Creature::DamageBypassesImmortal(engine::Ref<engine::Object> source) { return UNBUILT(); }
