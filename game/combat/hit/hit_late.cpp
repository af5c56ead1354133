// The last stages of a hit: traps, luck, staggering and reflected damage.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/dungeon/run/scores.h"
#include "game/dungeon/traps/trap.h"
#include "game/foundation/percent.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"
#include "game/net/custom_network.h"

using engine::as;
using engine::Ref;
using engine::Vec2;
using Assets = AssetsContainerManager;
using Perks = PerkEffectTypes;

// --- Ghosts and traps ---

namespace {

bool isGhost(const Ref<Controller>& attacker) {
  return engine::is<AIController>(attacker) &&
         attacker->object().layer == engine::layers::number("MonNoBody");
}

// Some companions avoid traps while there is no battle.
bool ignoresTraps(const Ref<MobPet>& companion) {
  const auto ai = as<AIController>(companion->ctrl);
  return ai && !ai->HasTarget() && valueOf(companion, PetBonusTypes::IgnoreTrapsOutOfBattle) != 0 &&
         !(GameManager::Instance && GameManager::Instance->InBattle(companion));
}

}  // namespace

HitStep ghostsAndTraps(Creature& victim, Hit& hit) {
  if (hit.hero && hit.hero->armor_defGhost >= 1 && isGhost(hit.attacker))
    hit.damage.Multiply(1 - shareOf(hit.hero->armor_defGhost));
  if (!engine::is<TrapObject>(hit.source)) return HitStep::Go;
  if (hit.hero && victim.reduceTrapsDmg >= 1)
    hit.damage.Multiply(1 - shareOf(victim.reduceTrapsDmg));
  if (!hit.companion) return HitStep::Go;
  if (ignoresTraps(hit.companion)) return HitStep::Ended;
  hit.damage.Multiply(1 - 0.01f * valueOf(hit.companion, Perks::stats_DefTraps));
  return HitStep::Go;
}

// --- Reactions of the victim's side ---

namespace {

// Other monsters nearby may join the fight.
void alertFriends(const Creature& victim, AIController& ai, const Controller& attacker) {
  if (ai.HasTarget() && !ai.firstTarget) return;
  const engine::Vec3 at = victim.object().position();
  for (const auto& collider : engine::physics::inCircle(at, 4, ai.targets)) {
    if (!collider || !engine::random().shareChance(0.3f)) continue;
    const auto other = collider->get<AIController>();
    if (!other || other->HasTarget() || other->ObstacleToTarget(at, true, false)) continue;
    other->_target = &attacker.object();
    other->OnFirstTargetFounded();
  }
}

// A burning monster answers a projectile with one of its own.
void shootBack(const Creature& victim, const AIController& ai, const Hit& hit) {
  if (!ai.fireEffect || !hit.arrowSource || !ai.arrowGo) return;
  const auto copy = CustomNetwork::Instantiate(ai.arrowGo->name, victim.object().position(),
                                               victim.object().angle());
  if (const auto arrow = copy ? copy->get<ArrowController>() : Ref<ArrowController>())
    arrow->Init(victim.Damage() * 0.5f,
                {.parent = victim.faction, .direction = directionToShooter(victim, hit)});
}

void leaveStealth(const Creature& victim, const Hit& hit) {
  const auto player = as<PlayerController>(victim.ctrl);
  if (hit.hero && player && player->stealth && victim.OwnsHealth()) player->StopSkills();
}

}  // namespace

HitStep alertAndCounterShot(Creature& victim, Hit& hit) {
  if (const auto ai = as<AIController>(victim.ctrl)) {
    if (hit.attacker) alertFriends(victim, *ai, *hit.attacker);
    shootBack(victim, *ai, hit);
  }
  leaveStealth(victim, hit);
  return HitStep::Go;
}

HitStep fullDefence(Creature& victim, Hit& hit) {
  if (victim.maxDefence) hit.damage.Multiply(0.02f);
  const auto ai = as<AIController>(victim.ctrl);
  const auto plates =
      ai ? ai->TryGetAiComponent(BEHAVIORS_INVOKABLE::DESTROYABLE_ARMOR) : Ref<AI_Tag>();
  if (plates && plates->IsActive()) {
    hit.damage.Multiply(shareOf(plates->value));
    plates->Invoke();
  }
  return HitStep::Go;
}

// --- A hero's luck ---

namespace {

void surviveByMiracle(Character& hero, Hit& hit) {
  const float damage = totalOf(hit.damage);
  if (engine::time::nowSeconds() <= hero.nextAliveMiracle) return;
  const float chance = hero.charClass == CharacterClasses::WARRIOR ? 0.7f : 0.5f;
  if (hero.HP > 10 && damage >= hero.HP && engine::random().shareChance(chance)) {
    hit.damage.SetDamage_MainType(hero.HP - engine::random().range(1.f, 4.f));
    hero.nextAliveMiracle = engine::time::nowSeconds() + 20;
  } else if (hero.HP - damage <= 6 && engine::random().shareChance(0.1f)) {
    hit.damage.Multiply(engine::random().range(0.3f, 0.6f));
    hero.nextAliveMiracle = engine::time::nowSeconds() + 30;
  }
}

void releaseFireAura(Character& hero, const Hit& hit) {
  if (hero.ring_mirrorFireDamage <= 0 || engine::time::nowSeconds() <= hero.nextFireAura) return;
  hero.nextFireAura = engine::time::nowSeconds() + 0.1f;
  const engine::Vec3 at = hero.object().position();
  show::effect(hero.ringEff_fireAuraMirrorGo, at, 1.5);
  show::menuSound(hero.ringEff_fireAuraMirrorSound);
  const float damage = 0.01f * hero.ring_mirrorFireDamage * totalOf(hit.damage);
  for (const auto& monster : hero.NearestMobs(3)) {
    if (!monster || monster->faction == hero.faction ||
        hero.ctrl->ObstacleToTarget(monster->object().position(), true, false))
      continue;
    harm::hurt(*monster, damage, {.source = Assets::shared(&Assets::eff_d_damageMirror)});
    if (monster) harm::push(*monster, at, 1.5f);
  }
}

}  // namespace

HitStep lastChance(Creature& victim, Hit& hit) {
  if (!hit.hero || !engine::is<PlayerController>(victim.ctrl)) return HitStep::Go;
  surviveByMiracle(*hit.hero, hit);
  releaseFireAura(*hit.hero, hit);
  return HitStep::Go;
}

// Makes hits on heroes that deal almost no damage or nearly kill rare.
HitStep damageSpread(Creature& victim, Hit& hit) {
  if (!hit.hero || !engine::random().shareChance(0.8f)) return HitStep::Go;
  const float least = 0.01f * victim.HP_max(), most = 0.85f * victim.HP_max();
  const bool tooWeak = !hit.blocked && hit.damage < least;
  if (!tooWeak && !(hit.damage > most)) return HitStep::Go;
  hit.damage.SetDamage_MainType(std::clamp(totalOf(hit.damage), least, most));
  hit.damage.Multiply(engine::random().range(0.8f, 1.2f));
  return HitStep::Go;
}

// --- Staggering ---

namespace {

float staggerChance(MobPriority rank) {
  switch (rank) {
    case MobPriority::normal:
      return 0.65f;
    case MobPriority::upper:
      return 0.35f;
    case MobPriority::elite:
      return 0.14f;
    case MobPriority::hero:
      return 0.08f;
    default:
      return 0;
  }
}

void interruptBreath(const Creature& victim) {
  const auto ai = as<AIController>(victim.ctrl);
  if (ai && ai->continusAttack && engine::random().shareChance(0.3f)) ai->UseContinusAttack(0, 0);
}

void staggerBoss(Creature& victim) {
  const auto ai = as<AIController>(victim.ctrl);
  if (!ai) return;
  if (engine::random().shareChance(0.03f) && ai->staing == 1 && !ai->hyperArmor)
    victim.GetDamageState();
}

// The hero leans away from the attacker.
void flinch(const Controller& hero, const Hit& hit) {
  Vec2 way;
  if (hit.attacker) {
    const Vec2 from = hit.attacker->myTransform->position(), to = hero.myTransform->position();
    way = (to - from).unit().turned(hero.myTransform->angle());
  }
  hero.anim->set("f_damageSourceX", way.x);
  hero.anim->set("f_damageSourceY", way.y);
  hero.anim->trigger("t_getDamageLight");
}

void staggerHero(Creature& victim, const Hit& hit) {
  const auto& controller = victim.ctrl;
  if (!controller || !hit.source || engine::is<IEffect>(hit.source) || controller->hyperArmor ||
      (controller->necroFire && controller->necroFire->isActiveInHierarchy()))
    return;
  if (engine::random().shareChance(0.1f))
    victim.GetDamageState();
  else if (controller->anim)
    flinch(*controller, hit);
}

void staggerOther(Creature& victim, const Hit& hit) {
  if (victim.ctrl && victim.ctrl->hyperArmor) return;
  float chance = 0;
  if (hit.arrowSource)
    chance = 0.35f;
  else if (hit.player)
    chance = hit.monster ? staggerChance(hit.monster->mobPriority) : 0;
  const bool heavy = hit.player && !hit.arrowSource && hit.damage > 0.15f * victim.HP_max();
  if ((heavy && engine::random().shareChance(0.4f)) || engine::random().shareChance(chance))
    victim.GetDamageState();
}

}  // namespace

HitStep stagger(Creature& victim, Hit& hit) {
  interruptBreath(victim);
  const auto boss = as<BossAI>(victim.ctrl);
  if (boss && boss->getDamageAnimationDirected)
    boss->GetDamageAnimation(hit.source);
  else if (hit.hero)
    staggerHero(victim, hit);
  else if (hit.monster && hit.monster->mobPriority == MobPriority::boss)
    staggerBoss(victim);
  else
    staggerOther(victim, hit);
  return HitStep::Go;
}

// --- Reflected damage ---

HitStep reflections(Creature& victim, Hit& hit) {
  const auto reflect = [&](const Ref<Creature>& attacker, float share) {
    if (share > 0) harm::reflect(victim, attacker, share * totalOf(hit.damage));
  };
  if (hit.arrowSource) {
    const auto shooter = as<Controller>(hit.arrowSource->GetSource());
    reflect(shooter ? shooter->_creature : Ref<Creature>(), victim.mirrorDamageArrows);
    return HitStep::Go;
  }
  reflect(hit.attackerCreature, victim.mirrorDamageMod);
  if (hit.hero && hit.hero->perk_bonusHP_bonesCloak > 0)
    reflect(hit.attackerCreature, 0.01f * valueOf(hit.hero, Perks::perk_necr_bonesCloak_dmgMirror));
  return HitStep::Go;
}

HitStep heavyHitAchievement(Creature& victim, Hit& hit) {
  if (hit.player && hit.attackerCreature->NetConfirm() && totalOf(hit.damage) >= 200)
    AchievementsManager::SendAchievement("HeavyHit");
  return HitStep::Go;
}
