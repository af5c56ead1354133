// Stages of a hit: additional effects, critical hits, and armour.
#include "engine/core/random.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/foundation/asset_holder.h"
#include "game/foundation/prefs.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/heroes/prey.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"

namespace {

using engine::as;
using engine::Ref;
using Assets = AssetsContainerManager;
using Perks = PerkEffectTypes;

// Returns the level of a building in the camp.
float buildingLevel(const char* key) { return static_cast<float>(FileBasedPrefs::GetInt(key, 0)); }

}  // namespace

// --- Additional effects of a monster's attack ---

namespace {

// Returns the share of the damage that vampires get as health.
float vampireShare(const Creature& victim, const Hit& hit) {
  if (const float power = valueOf(hit.attackerCompanion, PetBonusTypes::VampirePower); power >= 1)
    return 0.01f * power;
  if (hit.attackerCreature->faction != c::Factions::Human) return 0.5f;
  return engine::is<BossAI>(victim.ctrl) ? 0.1f : 0.25f;
}

}  // namespace

HitStep vampireAttackers(Creature& victim, Hit& hit) {
  const auto ai = as<AIController>(hit.attacker);
  if (!ai || !hit.attackerCreature || hit.blocking || !ai->HasBehavior(BEHAVIORS::VAMPIRE) ||
      hit.attackerCreature->HP >= hit.attackerCreature->HP_max())
    return HitStep::Go;
  if (hit.monster && (hit.monster->mobClass == MobClassess::undead ||
                      hit.monster->mobClass == MobClassess::mechanism))
    return HitStep::Go;  // these have no blood
  const float heal = vampireShare(victim, hit) * totalOf(hit.damage);
  if (heal > 0.1f) hit.attackerCreature->AddHP(heal);
  return HitStep::Go;
}

HitStep stunningAttackers(Creature& victim, Hit& hit) {
  const auto ai = as<AIController>(hit.attacker);
  if (!ai || (hit.monster && hit.monster->mobPriority >= MobPriority::hero) ||
      !ai->HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::STUN_CHANCE))
    return HitStep::Go;
  const bool companion = static_cast<bool>(hit.attackerCompanion);
  const float percent =
      companion ? valueOf(hit.attackerCompanion, PetBonusTypes::StunAttack_Chance) : 6.5f;
  if (harm::rollChance(harm::decidingCreature(victim, hit.attackerCreature), percent))
    addTimedEffect(victim, Assets::shared(&Assets::eff_d_stun),
                   companion ? valueOf(hit.attackerCompanion, PetBonusTypes::StunAttack_Time) : 3);
  return HitStep::Go;
}

// --- Additional effects on a hero ---

HitStep heroOnHit(Creature& victim, Hit& hit) {
  if (!hit.hero) return HitStep::Go;
  Character& hero = *hit.hero;
  engine::Random& random = engine::random();
  if (harm::rollChance(hero, static_cast<float>(hero.debuff_stunChanceOnDmg)))
    addTimedEffect(hero, Assets::shared(&Assets::eff_d_stun), 2);
  const auto bleeding = Assets::shared(&Assets::eff_d_damageBleeding);
  const bool fromBleeding = bleeding && hit.source == Ref<engine::Object>(bleeding);
  if (hero.debuff_bleedOnDamage >= 1 && !fromBleeding)
    hero.AddBleed(static_cast<float>(random.range(2, 5 * hero.debuff_bleedOnDamage)));
  if (const float luck = valueOf(hit.hero, Perks::special_onHit_XpBuffChance);
      luck != 0 && random.percentChance(5) && !hero.BuffsContainsType(BuffTypes::XP_mod))
    addTimedEffect(hero, Assets::shared(&Assets::eff_b_addXP), 10, luck);
  return HitStep::Go;
}

HitStep flatFactors(Creature& victim, Hit& hit) {
  constexpr int mostRage = 15;
  if (victim.rageDamageMod && victim.rageKilledCount < mostRage) {
    ++victim.rageKilledCount;
    victim.damageMod += 0.01f;
  }
  hit.damage.Multiply((1 - victim.defenceMod) * (1 + 0.01f * victim.debuffGetDamageMod) *
                      (1 + 0.01f * valueOf(hit.hero, Perks::penalties_getDamagePercent)));
  return HitStep::Go;
}

// --- Critical hits ---

namespace {

bool hasAdrenaline(const Ref<Character>& hero) {
  return hero && hero->charClass == CharacterClasses::BERSERKER &&
         hero->HasPassiveParam(Perks::perk_bers_adrenalineSpecial);
}

void addAdrenaline(Character& hero) {
  hero.SpecialClassPoinsAdd(1);
  hero.specialClassPointsTimer = 0;
}

float victimsChance(const Creature& victim, const Hit& hit, float chance) {
  if (hit.hero) {
    chance += static_cast<float>(hit.hero->debuff_getCritChance) +
              valueOf(hit.hero, Perks::penalties_getCritChance);
    if (hasAdrenaline(hit.hero)) addAdrenaline(*hit.hero);
  }
  return victim.critChanceDefenceMod >= 1
             ? chance * (1 - 0.01f * static_cast<float>(victim.critChanceDefenceMod))
             : chance;
}

float attackersChance(const Creature& victim, const Hit& hit) {
  const auto& hero = hit.attackerHero;
  float chance = valueOf(hit.attackerCompanion, Perks::stats_critChance) +
                 valueOf(hero, Perks::stats_critChance);
  if (victim.HP_persent() == 100) chance += valueOf(hero, Perks::special_firstPucnh_critChance);
  if (hasAdrenaline(hero)) {
    if (hero->specialClassPoins >= 1) chance += static_cast<float>(hero->specialClassPoins / 2);
    addAdrenaline(*hero);
  }
  return chance;
}

// Returns a percentage.
float criticalChance(const Creature& victim, const Hit& hit) {
  const float camp = hit.player ? 0.5f * buildingLevel("bld_critChance") : 0;
  float chance = victimsChance(victim, hit, camp + hit.critical) + attackersChance(victim, hit);
  if (hit.damage.GetElemental() > 1)
    chance *= 1 + 0.01f * valueOf(hit.attackerHero, Perks::special_dmgElemental_critChance);
  const bool hunts = hit.player && hit.attackerHero && hit.monster;
  return hunts && isPrey(*hit.monster, *hit.attackerHero) ? 2 * chance : chance;
}

float criticalFactor(const Hit& hit) {
  return 1.5f + hit.critDamageMod +
         0.01f * (valueOf(hit.attackerCompanion, Perks::stats_critDamageMod) +
                  valueOf(hit.attackerHero, Perks::stats_critDamageMod)) +
         (hit.player ? 0.015f * buildingLevel("bld_critDmg") : 0);
}

void rewardHero(const Creature& victim, const Hit& hit) {
  Character& hero = *hit.attackerHero;
  const engine::Vec2 at = victim.object().position();
  if (const float percent = valueOf(hit.attackerHero, Perks::special_critRestoreHP_percent);
      percent != 0)
    hero.VampireHP(0.01f * percent * hero.HP_max(), at);
  if (!hasAdrenaline(hit.attackerHero) || hero.specialClassPoins < 1) return;
  hero.SpecialClassPoinsAdd(-5);
  if (hero.effectManager) hero.effectManager->SetHitPoint(at);
  if (const auto perk = hero.PassiveSkills().GetSkill(PassiveSkillTypes::Berserk_Adrenaline))
    perk->TriggerVisualEffect(VisualEffectTrigger::OnManual, hero);
}

}  // namespace

HitStep criticalHit(Creature& victim, Hit& hit) {
  hit.isCritical = hit.outcome == HitOutcome::Unknown
                       ? engine::random().percentChance(criticalChance(victim, hit))
                       : hit.outcome == HitOutcome::Critical;
  if (!hit.isCritical) return HitStep::Go;
  const float magic = 1 + 0.01f * valueOf(hit.attackerHero, Perks::special_dmgMagic_critBonus);
  multiply(hit.damage, {.magical = magic});
  hit.damage.Multiply(criticalFactor(hit));
  if (hit.attackerHero) rewardHero(victim, hit);
  victim.OnGetCritEvent();
  return HitStep::Go;
}

// --- Armour ---

HitStep armour(Creature& victim, Hit& hit) {
  if (hit.outcome == HitOutcome::Unknown) {
    hit.outcome = hit.isCritical ? HitOutcome::Critical : HitOutcome::Plain;
    hit.beforeArmour = hit.damage;
  } else {
    hit.damage = hit.beforeArmour;
  }
  if (hit.hero || hit.monster) {
    if (victim.reduceDefenceOnHitPersent > 0) {  // terror reduces it with every hit
      const float lost =
          victim.reduceDefenceOnHitPersent * static_cast<float>(++victim.terrorHitsCount);
      hit.armor = hit.armor * (1 - std::min(lost, 1.f));
    }
    hit.armor = hit.armor * (1 - 0.01f * hit.ignoreDefencePersent);
    victim.ArmorEffect_CheckEffects(hit);
    hit.damage.Multiply(1 - victim.damageResist / 100);
  }
  hit.damage.UseArmor(hit.armor, victim.armorDamage);
  return HitStep::Go;
}
