// Stages of a hit: the attacker's powers, the victim's percentages and resistances.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/foundation/asset_holder.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/perks/perk_visuals.h"
#include "game/heroes/prey.h"
#include "game/monsters/masters/boss_wizard.h"
#include "game/monsters/mob.h"

namespace {

using engine::as;
using engine::Ref;
using Assets = AssetsContainerManager;
using Perks = PerkEffectTypes;

// Perks against one class of monsters.
struct ClassPerks {
  MobClassess kind;
  Perks attack, defence;
};
constexpr ClassPerks classPerks[] = {
    {MobClassess::animal, Perks::dmg_mType_animal, Perks::def_mType_animal},
    {MobClassess::undead, Perks::dmg_mType_undead, Perks::def_mType_undead},
    {MobClassess::humanoid, Perks::dmg_mType_humanoid, Perks::def_mType_humanoid},
    {MobClassess::mutant, Perks::dmg_mType_mutant, Perks::def_mType_mutant},
    {MobClassess::elemental, Perks::dmg_mType_elemental, Perks::def_mType_elemental},
    {MobClassess::demon, Perks::dmg_mType_demon, Perks::def_mType_demon},
    {MobClassess::mechanism, Perks::dmg_mType_mechanism, Perks::def_mType_mechanism},
};

// Returns the perk's share of the damage; can be above 1.
float classShare(const Ref<Character>& hero, const Mob& monster, Perks ClassPerks::*side) {
  for (const ClassPerks& perks : classPerks)
    if (perks.kind == monster.mobClass) return 0.01f * valueOf(hero, perks.*side);
  return 0;
}

// --- The attacking hero ---

// The hero pays for the extra damage with health.
void applyMurdererWeapon(Creature& victim, Hit& hit) {
  Character& hero = *hit.attackerHero;
  if (hero.eff_murderer < 1 || static_cast<float>(hit.damage) <= 0 || hit.attacker == victim.ctrl)
    return;
  hit.damage.Multiply(1 + 0.01f * static_cast<float>(hero.eff_murderer));
  hero.SetDamage(0.01f * hero.HP_max(), {.source = Assets::shared(&Assets::eff_d_weaponMurderer)});
}

// Not for bosses: with two attacks per second, they could never strike back.
void paralyse(Creature& victim, const Character& hero) {
  if (hero.eff_paralysis < 1 || engine::is<BossAI>(victim.ctrl) || !harm::rollChance(hero, 40))
    return;
  if (const auto effect = Assets::shared(&Assets::eff_d_weaponParalisys))
    victim.AddEffect(effect, {.pop = false});
}

}  // namespace

HitStep heroAttackerPowers(Creature& victim, Hit& hit) {
  if (!hit.player || !hit.attackerHero) return HitStep::Go;
  applyMurdererWeapon(victim, hit);
  paralyse(victim, *hit.attackerHero);
  if (!hit.monster) return HitStep::Go;
  float factor = 1 + classShare(hit.attackerHero, *hit.monster, &ClassPerks::attack);
  if (isPrey(*hit.monster, *hit.attackerHero))
    factor += 0.01f * valueOf(hit.attackerHero, Perks::perk_hunter_preyBonusDmg);
  hit.damage.Multiply(factor);
  return HitStep::Go;
}

// --- A hero as the victim ---

HitStep heroPercentages(Creature& victim, Hit& hit) {
  if (!hit.hero) return HitStep::Go;
  if (const auto monster = as<Mob>(hit.attackerCreature))
    hit.damage.Multiply(std::max(1 - classShare(hit.hero, *monster, &ClassPerks::defence), 0.1f));

  const auto rest = [&](Perks type) { return 1 - 0.01f * std::max(valueOf(hit.hero, type), 0.f); };
  hit.damage.Multiply(rest(Perks::stats_DefPercent_dmg_AllTypes));
  multiply(hit.damage,
           {rest(Perks::stats_DefPercent_dmg_PhysALL), rest(Perks::stats_DefPercent_dmg_MagicALL),
            rest(Perks::stats_DefPercent_dmg_ElementalALL)});
  hit.damage.dmg_magic_main *= rest(Perks::stats_DefPercent_dmg_MagicMain);
  hit.damage.dmg_magic_dark *= rest(Perks::stats_DefPercent_dmg_MagicDark);
  hit.damage.dmg_magic_light *= rest(Perks::stats_DefPercent_dmg_MagicLight);
  hit.damage.dmg_element_fire *= rest(Perks::stats_DefPercent_dmg_ElemFire);
  hit.damage.dmg_element_ice *= rest(Perks::stats_DefPercent_dmg_ElemIce);
  hit.damage.dmg_element_electricity *= rest(Perks::stats_DefPercent_dmg_ElemElectro);
  return HitStep::Go;
}

// --- Other victims ---

HitStep darkWizardShield(Creature& victim, Hit& hit) {
  if (const auto wizard = as<BossAI_M_DarkWizard>(victim.ctrl);
      wizard && wizard->wizShield && wizard->wizShield->isActive()) {
    wizard->SetDamageShield(hit.strAttack ? 2 : 1);
    hit.damage.Multiply(0.3f);
  }
  if (hit.attackerHero && hit.attackerHero->HasPassiveParam(Perks::special_afterDelay_bonusDmg)) {
    hit.attackerHero->perk_dmgDelayTimer = engine::time::nowSeconds() + 4;
    if (const auto& visuals = hit.attackerHero->effectManager) {
      visuals->SetHitPoint(victim.object().position());
      visuals->OnPerkUsed(PassiveSkillTypes::DamageAfterDelay);
    }
  }
  return HitStep::Go;
}

HitStep monsterResistances(Creature& victim, Hit& hit) {
  if (!hit.monster) return HitStep::Go;
  ResistStruct resist = victim.ResistStruct;
  const float ignored = 0.01f * valueOf(hit.attackerHero, Perks::special_dmgMagic_ignoreDef);
  for (int* each : {&resist.magic, &resist.light, &resist.dark})
    if (*each >= 1) *each = engine::toIntTowardZero((1 - ignored) * static_cast<float>(*each));
  hit.damage.UseResist(resist);
  return HitStep::Go;
}
