// Stages of a hit: mirrors, dodging, and how much armour counts.
#include "engine/core/random.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/hero_values.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/companion.h"

using engine::Ref;
using Assets = AssetsContainerManager;
using Perks = PerkEffectTypes;

HitStep boneCloakNotice(Creature& victim, Hit& hit) {
  if (hit.hero && hit.hero->perk_bonusHP_bonesCloak > 0 && hit.hero->effectManager)
    hit.hero->effectManager->OnGetHit(PassiveSkillTypes::Necr_BoneCloak);
  return HitStep::Go;
}

// Perks return damage to the attacker. The victim still takes the full hit.
HitStep mirrorPassives(Creature& victim, Hit& hit) {
  const auto mirrored = [&](const auto& owner) {
    return valueOf(owner, Perks::stats_MirrorDamage) +
           (hit.arrowSource ? 0 : valueOf(owner, Perks::stats_MirrorDamage_OnlyMelee));
  };
  const float percent = mirrored(hit.hero) + mirrored(hit.companion);
  if (percent > 0)
    harm::reflect(victim, hit.attackerCreature, 0.01f * percent * totalOf(hit.damage));
  return HitStep::Go;
}

// --- Dodging and armour ---

namespace {

bool isStandingStill(const Creature& creature) {
  return creature.ctrl && creature.ctrl->Direction().squaredLength() < 0.1f;
}

float heroDodge(const Character& hero, const Ref<Character>& self) {
  float percent = valueOf(self, Perks::stats_dodgeChance);
  if (isStandingStill(hero))
    percent += 0.1f * static_cast<float>(hero.Att_Endurance()) *
               valueOf(self, Perks::special_onStay_dodgeChance_END);
  return percent;
}

void tryIgnoreHit(Character& hero, Hit& hit) {
  const float chance = valueOf(hit.hero, Perks::skills_ignoreDmgChance);
  if (chance <= 0 || !engine::random().percentChance(chance)) return;
  hit.damage.Multiply(0);
  hit.blocked = true;
  hero.lastHitNegatedForEffects = true;
}

ArmorStruct heroArmour(const Character& hero, const Ref<Character>& self) {
  const ArmorStruct armor = armourAgainstHits(hero);
  const float luck = valueOf(self, Perks::special_doubleArmorChance);
  return luck > 0 && engine::random().percentChance(luck) ? armor * 2 : armor;
}

// Some perks make hits cost mana too.
void payMana(Character& hero, const Hit& hit) {
  const float percent = valueOf(hit.hero, Perks::stats_getDamageReduceMP);
  if (hit.attacker && percent > 0)
    hero.ST_cur(hero.ST - std::max(0.01f * percent * totalOf(hit.damage), 2.f));
}

float prepareHeroDefence(Character& hero, Hit& hit) {
  const float dodge = heroDodge(hero, hit.hero);
  tryIgnoreHit(hero, hit);
  hit.armor = heroArmour(hero, hit.hero);
  payMana(hero, hit);
  const auto rest = [&](Perks type) {
    return 1 - 0.01f * std::min(valueOf(hit.hero, type), 100.f);
  };
  multiply(hit.damage, {rest(Perks::stats_DefPhys_IgnoreDmgPercent),
                        rest(Perks::stats_DefMagic_IgnoreDmgPercent),
                        rest(Perks::stats_DefElem_IgnoreDmgPercent)});
  return dodge;
}

void strikeBackWithCompanion(const Hit& hit) {
  if (harm::isRemote(*hit.companion)) return;
  const float chance = valueOf(hit.companion, PetBonusTypes::ChanceDebuffOnGetDmg_HunterSign);
  if (harm::rollChance(*hit.companion, chance))
    addTimedEffect(*hit.attackerCreature, Assets::shared(&Assets::eff_d_hunterSign),
                   valueOf(hit.companion, PetBonusTypes::DebuffTime_HunterSign), 20);
  const float push = valueOf(hit.companion, PetBonusTypes::PushOnAttackMe);
  if (push >= 1 && !hit.arrowSource) harm::throwBack(*hit.attackerCreature, push);
}

float prepareMonsterDefence(Mob& monster, Hit& hit) {
  const auto* ai = dynamic_cast<const AIController*>(monster.ctrl.get());
  float dodge = ai && ai->HasBehavior(BEHAVIORS::DODGE_CHANCE) ? 15 : 0;
  dodge += valueOf(hit.companion, Perks::stats_dodgeChance);
  if (hit.companion && hit.attackerCreature) strikeBackWithCompanion(hit);

  hit.armor.SetArmorType(monster.ArmorType, static_cast<float>(monster.Armor));
  hit.armor.armor_phys_light +=
      monster.armorMod_phys + static_cast<float>(monster.defenceMod_companion);
  hit.armor.armor_magic += monster.armorMod_magic;
  hit.armor.armor_elemental += monster.armorMod_elem;
  return dodge;
}

}  // namespace

HitStep dodgeAndArmour(Creature& victim, Hit& hit) {
  float dodge = 0;  // percent
  if (hit.hero) dodge = prepareHeroDefence(*hit.hero, hit);
  if (hit.monster) dodge = prepareMonsterDefence(*hit.monster, hit);
  const bool dodges = hit.outcome == HitOutcome::Unknown
                          ? dodge > 0 && engine::random().percentChance(dodge)
                          : hit.outcome == HitOutcome::Dodged;
  if (!dodges) return HitStep::Go;
  hit.outcome = HitOutcome::Dodged;
  victim.DodgePopup();
  return HitStep::Negated;
}

// --- Ignored armour ---

HitStep defenceIgnored(Creature& victim, Hit& hit) {
  const auto rest = [](float ignored) { return 1 - 0.01f * std::clamp(ignored, 0.f, 100.f); };
  const float physical = rest(victim.ignoreDefence_phys);
  hit.armor.armor_phys_light *= physical;
  hit.armor.armor_phys_medium *= physical;
  hit.armor.armor_phys_heavy *= physical;
  if (victim.ignoreDefence_magic > 0)
    hit.armor.armor_magic *= rest(victim.ignoreDefence_magic +
                                  valueOf(hit.attackerHero, Perks::special_dmgMagic_ignoreDef));
  hit.armor.armor_elemental *= rest(victim.ignoreDefence_elemental);
  return HitStep::Go;
}

HitStep companionPiercing(Creature& victim, Hit& hit) {
  if (!engine::is<AIController>(hit.attacker) || hit.outcome != HitOutcome::Unknown)
    return HitStep::Go;
  const float pierced = valueOf(hit.attackerCompanion, PetBonusTypes::AttackIgnoreArmor);
  hit.ignoreDefencePersent += (100 - hit.ignoreDefencePersent) * 0.01f * pierced;
  return HitStep::Go;
}

// --- The empty bowl ---

namespace {

void spillBowl(Creature& victim) {
  const auto size = static_cast<float>(victim.emptyBowl_mod);
  const engine::Vec3 at = victim.object().position();
  victim.start(
      victim.CoroutineDamageZone(at, 2 * static_cast<float>(victim.emptyBowl_dmgCounter) * size,
                                 size + 1, 100, c::Factions::Human));
  if (const auto model = Assets::shared(&Assets::particles_dmgEff_emptyBowlBlood))
    if (const auto splash = show::effect(model, at, 2, model->angle()))
      splash->localScale(size + 1.25f);
  show::soundInView(at, {Assets::shared(&Assets::sfx_dmgEff_emptyBowlBlood)});
}

}  // namespace

// Stores the damage of several hits, then deals it to all monsters nearby.
HitStep emptyBowl(Creature& victim, Hit& hit) {
  if (victim.emptyBowl_max < 1) return HitStep::Go;
  victim.emptyBowl_dmgCounter += engine::toIntFloor(totalOf(hit.damage));
  if (++victim.emptyBowl_count < victim.emptyBowl_max) return HitStep::Go;
  victim.emptyBowl_count = 0;
  if (victim.emptyBowl_dmgCounter >= 1) spillBowl(victim);
  victim.emptyBowl_dmgCounter = 0;
  return HitStep::Go;
}
