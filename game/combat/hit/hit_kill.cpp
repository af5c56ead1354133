// What happens after a deadly hit, such as rewards.
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/render/particles.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/creature/explosion.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/followers.h"
#include "game/foundation/percent.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/items/drop.h"
#include "game/items/item_effect.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"
#include "game/net/creature_net_controller.h"

namespace {

using engine::as;
using engine::Ref;
using Perks = PerkEffectTypes;

// --- Effects of the hero's weapons and rings on the dying creature ---

void markForShadow(Mob& victim, const Character& killer) {
  if (victim.mobPriority != MobPriority::normal || killer.ring_chanceToRessurectShadow <= 0 ||
      !engine::random().percentChance(killer.ring_chanceToRessurectShadow))
    return;
  victim.hpDamagePerSecond_temp = killer.ring_chanceToRessurectShadowLive;
  victim.necroRessurection = true;
}

// Returns true if the explosion hurts the victim's friends, but other players' games do not know.
bool makeExplode(Creature& victim, const DamageStruct& damage, int percent) {
  if (percent < 1) return false;
  victim.explDamage = damage * shareOf(percent);
  const auto ai = as<AIController>(victim.ctrl);
  if (!ai) return false;
  const bool hurtsFriendsAnyway =
      victim.explOnDie || ai->HasBehavior(BEHAVIORS::EXPLORATION_ON_DIE_DAMAGE_FRIENDS) ||
      (ai->explorateAll && ai->HasBehavior(BEHAVIORS::EXPLORATION_ON_DIE));
  ai->explorateAll = false;
  ai->AddBehavior(BEHAVIORS::EXPLORATION_ON_DIE_DAMAGE_FRIENDS);
  if (const auto assets = AssetsContainerManager::Instance())
    ai->explorationGo = assets->particles_explosion;
  return !hurtsFriendsAnyway && GameManager::isOnline();
}

// Removes half of a rich monster's loot. The loot belongs to the owner, whoever killed the monster.
void eatLoot(Mob& victim) {
  if (victim.dropedGo.size() < 5) return;
  std::erase_if(victim.dropedGo, [](const Ref<engine::SceneObject>& object) {
    const auto drop = object ? object->get<ItemDrop>() : nullptr;
    return !(drop && drop->isPlayerDrop) && engine::random().percentChance(50);
  });
}

void payOnePunch(Mob& victim, const Hit& hit) {
  const auto damage = static_cast<float>(hit.damage);
  if (damage < victim.HP || damage < victim.hpMax_GetReal()) return;
  for (const auto& effect : hit.effects)
    if (effect && effect->effect == WeaponEffects::addXpOnepunchman)
      victim.XP_price = engine::toIntTowardZero(static_cast<float>(victim.XP_price) * 1.4f);
}

void raiseSkeleton(Mob& victim, const Hit& hit) {
  if (!hit.player || !victim.ressurectedSekeltonOnDie || victim.mobClass == MobClassess::undead ||
      victim.mobClass == MobClassess::elemental || victim.mobClass == MobClassess::mechanism)
    return;
  const float percent =
      Creature::WeaponEffects_Contains(*hit.attackerHero, WeaponEffects::ressurectSkeleton);
  if (percent > 0 && engine::random().percentChance(percent))
    hit.player->AddPetResSkeleton(victim.ressurectedSekeltonOnDie, &victim);
}

void takeDarkEnergy(Creature& victim, const Hit& hit, Character& killer) {
  int energy = 0;
  if (!victim.IsAlivedCreature() || hit.damage.dmg_magic_dark <= 0 ||
      killer.specialClassPoins >= killer.specialClassPoinsMax ||
      !killer.HasPassiveParam(Perks::perk_necr_darkEnergy, energy))
    return;
  killer.SpecialClassPoinsAdd(energy);
  const auto flight = show::pooled(&AssetsContainerManager::pool_fx_vampire_darkEnergy, killer,
                                   victim.object().position(), 0.6f);
  if (!flight) return;
  if (const auto particles = flight->get<engine::Particles>())
    particles->rate = std::clamp(8 * static_cast<float>(energy), 10.f, 50.f);
  if (const auto follower = flight->get<ParticleToTarget>()) follower->Target = &killer.object();
}

// Returns true if the victim's explosion must be sent to the other players.
bool applyHeroKill(Creature& victim, Hit& hit, Character& killer) {
  if (const auto ai = as<AIController>(victim.ctrl)) ai->wasAttackedFromPlayer = true;
  if (hit.monster && killer.eff_devouring > 0) eatLoot(*hit.monster);
  if (!killer.NetConfirm()) return false;  // the rest happens in the game of the hero's player
  if (hit.monster) markForShadow(*hit.monster, killer);
  const bool othersMissExplosion = makeExplode(victim, hit.damage, killer.eff_bum);
  victim.SetAsKilledByPlayer(&killer);
  if (hit.monster) {
    hit.monster->XP_price = engine::toIntTowardZero(static_cast<float>(hit.monster->XP_price) *
                                                    (1 + shareOf(killer.eff_devouring)));
    payOnePunch(*hit.monster, hit);
    raiseSkeleton(*hit.monster, hit);
  }
  takeDarkEnergy(victim, hit, killer);
  return othersMissExplosion;
}

// --- Monsters that eat the dead ---

void feast(Creature& eater, const Creature& victim) {
  const float appetite = 1 - shareOf(std::clamp(eater.regenSuppressPercent, 0, 100));
  if (appetite <= 0.02f) return;
  if (eater.regenSuppressPercent == 0 && eater.antiRegen <= 0) {
    eater.object().localScale(eater.object().localScale().x + 0.04f);
    eater.damageMod += 0.1f;
    ++eater.lvl;
    eater.RefreshStatusResistLevelBonuses();
    eater.HP_max(eater.HP_max() * 1.05f);
  }
  engine::log::info("feastFactor: " + engine::texts::plainNumber(appetite), &eater);
  const engine::Vec3 at = victim.object().position();
  eater.VampireHP(eater.HP_max() * 0.3f * appetite, at);
  show::blood(eater, at, 2);
}

// Kills by companions, fire, poison or traps count for the raid too, but only for one player.
void credit(Creature& victim, const Hit& hit) {
  if (hit.reporter) return harm::creditKill(victim, hit.reporter);
  const auto& killer = hit.attackerCreature;
  const bool isOurs =
      killer ? killer->faction == c::Factions::Human && killer->NetConfirm() : victim.OwnsHealth();
  if (isOurs && GameManager::Instance)
    victim.SetAsKilledByPlayer(GameManager::localHero());  // the result adds up all players' kills
}

}  // namespace

void onKilled(Creature& victim, Hit& hit) {
  if (hit.attackerCreature) {
    hit.attackerCreature->OnKillCreature(&victim);
    for (const auto& buff : hit.addBuffToSourceAfterKill) hit.attackerCreature->AddEffect(buff);
  }
  bool othersMissExplosion = false;
  if (!hit.hero && hit.attackerHero)
    othersMissExplosion = applyHeroKill(victim, hit, *hit.attackerHero);
  else if (!hit.hero && victim.faction != c::Factions::Human)
    credit(victim, hit);

  if (const auto ai = as<AIController>(hit.attacker);
      ai && hit.attackerCreature && ai->HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::DEAD_EATER) &&
      hit.attackerCreature->canRegen)
    feast(*hit.attackerCreature, victim);
  victim.CheckDamageEffects_OnKill(hit.damage, hit.armor, hit.attacker);
  const Ref<Creature> corpse(&victim);
  victim.OnDie(hit.source);
  if (othersMissExplosion && corpse && !corpse->alive && hit.attackerHero)
    sendExplosion(*corpse, *hit.attackerHero);
}

void Creature::SetAsKilledByPlayer(Ref<Character> character) {
  if (!character) return;
  const auto* monster = dynamic_cast<const Mob*>(this);
  switch (monster ? monster->mobPriority : MobPriority::normal) {
    case MobPriority::normal:
      ++character->killedMobs_normal;
      break;
    case MobPriority::upper:
      ++character->killedMobs_upper;
      break;
    case MobPriority::elite:
      ++character->killedMobs_elite;
      break;
    case MobPriority::hero:
      ++character->killedMobs_champions;
      break;
    case MobPriority::miniBoss:
    case MobPriority::boss:
      ++character->killedMobs_bosses;
      break;
  }
}

// --- Health and mana for kills with magic ---

namespace {

// Returns the health or mana gained; below 1 means none. Victims with more armour give less.
int randomGain(float armour, engine::Int2 strong, engine::Int2 medium, engine::Int2 weak) {
  const engine::Int2 range = armour > 70 ? strong : armour > 30 ? medium : weak;
  return engine::random().range(range.x, range.y);
}

}  // namespace

void Creature::CheckDamageEffects_OnKill(const DamageStruct& damage, const ArmorStruct& armor,
                                         Ref<Controller> source) {
  const auto* monster = dynamic_cast<const Mob*>(this);
  if (!monster || !source || !source->_creature || harm::isRemote(*source->_creature)) return;
  Creature& killer = *source->_creature;
  const engine::Vec2 at = object().position();
  const MobClassess kind = monster->mobClass;

  if (damage.dmg_magic_dark > 0 && (kind == MobClassess::animal || kind == MobClassess::humanoid))
    if (const int life = randomGain(armor.armor_magic, {-2, 2}, {-3, 3}, {-3, 4}); life >= 1)
      killer.VampireHP(static_cast<float>(life), at);
  if (damage.dmg_magic_light > 0 &&
      (kind == MobClassess::demon || kind == MobClassess::undead || isSummoned))
    if (const int mana = randomGain(armor.armor_magic, {-2, 3}, {-3, 4}, {-3, 5}); mana >= 1)
      killer.VampireST(static_cast<float>(mana), at);
  if (damage.dmg_magic_main <= 0) return;
  if (engine::random().percentChance(20)) bloodType = BloodType::plasma;
  int charges = 0;
  const auto wizard = as<Character>(source->_creature);
  if (wizard && engine::is<PlayerController>(source) &&
      wizard->charClass == CharacterClasses::WIZARD &&
      wizard->HasPassiveParam(Perks::perk_wiz_arcaneOverload_magicKill, charges))
    wizard->SpecialClassPoinsAdd(charges);
}
