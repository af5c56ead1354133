// Controller: animation events of swings, blasts, rolls and stealth.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/control/skill_trace.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/ui/hud/minimap.h"
#include "game/ui/settings/settings_manager.h"

using blow::payStamina;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Triggers = CharacterSkill::AnimationTriggers;

namespace {

// --- Blows that reach everybody around ---

void maybeStun(const Creature& attacker, Creature& victim, float chance) {
  // The chance is a share, so 0.25 means one in four. Bosses and attackers without a stuning
  // effect are ruled out before the dice are rolled.
  if (attacker.stuning && !blow::isBoss(victim) && engine::random().shareChance(chance))
    victim.AddEffect(attacker.stuning);
}

void shieldBash(Controller& c) {
  Creature& own = *c._creature;
  const Vec2 here = c.object().position();
  show::sound(here, own.BowSound);
  payStamina(own, 2);
  show::effect(c.ExplClouds, here, 1);
  const float level = c.warStrAtck2;
  for (const Ref<engine::Collider>& coll :
       engine::physics::inCircle(here, c.explRadius * 1.5f, engine::LayerMask::all())) {
    if (!coll) continue;
    const engine::Vec3 there = coll->object().position();
    if (Ref<Creature> other = coll->get<Creature>()) {
      if (other->faction == own.faction || !other->lockAsTarget || c.ObstacleToTarget(there, true))
        continue;
      // Damage is a share of the victim's own maximum, not of the attacker's strength: at level 50
      // it is 0.05 + 0.05, so a creature with 200 HP_max gets 20.
      other->SetDamage((level / 1000 + 0.05f) * other->HP_max(), {.source = &c, .strAttack = true});
      maybeStun(own, *other, level * 0.01f + 0.2f);
      if (other->ctrl) other->ctrl->PushMe(70);
    } else if (Ref<Container> container = coll->get<Container>()) {
      if (container->canBeDestroyedByTrap && !c.ObstacleToTarget(there))
        blow::damageContainer(own, *container, own.attackDamageContainers * 0.5f);
    } else if (Ref<ActivateOnAttack> lever = coll->get<ActivateOnAttack>()) {
      if (!c.ObstacleToTarget(there, true)) lever->SetDamage(&own);
    }
  }
}

void blast(Controller& c, bool full) {
  Creature& own = *c._creature;
  const Vec2 here = c.object().position();
  // The full blast costs stamina and shows the clouds; the other form does the same damage without
  // either.
  if (full) {
    payStamina(own, 2);
    if (c.ExplClouds) engine::spawn(c.ExplClouds, engine::Place{here});
  }
  const float level = c.archSpec2;
  const float push = blow::pushBonus(own);
  // The level widens the circle: at level 10 it is 1.5 times explRadius.
  for (const Ref<engine::Collider>& coll : engine::physics::inCircle(
           here, c.explRadius * (level * 0.05f + 1), engine::LayerMask::all())) {
    Ref<Creature> other = coll ? coll->get<Creature>() : nullptr;
    if (!other || other->faction == own.faction) continue;
    // Set ahead of SetDamage, so that the hit already finds the new value.
    other->stunningMod = full ? 0.35f : 1;
    other->SetDamage(level * 0.05f + 0.5f, {.source = &c, .strAttack = true});
    maybeStun(own, *other, level / 40);
    // The push bonus counts twice, as a factor and as an addend: without it the push is 0.8, with
    // 0.5 it is 1.5 * 0.8 + 0.5 = 1.7.
    if (other->ctrl) other->ctrl->PushMeFromPoint(here, (push + 1) * 0.8f + push);
  }
}

// FrontRollEvent calls this after moving the object, so the circle lies around the landing place.
// Calling it before the move would strike at the start of the roll.
void strikeOnLanding(Controller& c) {
  Creature& own = *c._creature;
  const Vec2 here = c.object().position();
  // At level 10 the radius is 1.5 and the damage 1.5, but containers are hit within a distance of
  // 1 however high the level.
  const float level = c.huntSpec1;
  for (const Ref<engine::Collider>& coll :
       engine::physics::inCircle(here, level * 0.05f + 1, engine::LayerMask::all())) {
    if (!coll) continue;
    const engine::Vec3 there = coll->object().position();
    if (Ref<Creature> other = coll->get<Creature>(); other && other->faction != own.faction) {
      other->SetDamage(level * 0.1f + 0.5f, {.source = &c});
    } else if (Ref<Container> container = coll->get<Container>();
               container && container->canBeDestroyedByTrap && distance(Vec2(there), here) < 1) {
      blow::damageContainer(own, *container, own.attackDamageContainers);
    } else if (Ref<ActivateOnAttack> lever = coll->get<ActivateOnAttack>();
               lever && !c.ObstacleToTarget(there, true)) {
      lever->SetDamage(&own);
    }
  }
}

// Inactive children are included, since a part that is hidden now would otherwise show its old
// colour later. Sprites are spared by the exact name of their object; minimap markers keep their
// colours too.
void resetSpriteColours(SceneObject& object, std::initializer_list<std::string_view> spared) {
  for (const Ref<engine::Sprite>& sprite :
       object.getAllInChildren<engine::Sprite>(SceneObject::Inactive::Include))
    if (std::find(spared.begin(), spared.end(), sprite->object().name) == spared.end() &&
        !MinimapTarget::isMarker(*sprite))
      sprite->colour = {1, 1, 1, 1};
}

void showLegs(const Character& hero) {
  for (const Ref<engine::Line>& leg : {hero.LegLine_R, hero.LegLine_L})
    if (leg) leg->setEnabled(true);
}

}  // namespace

// --- Swings ---

Vec2 blow::centre(const Controller& attacker) {
  const Creature& own = *attacker._creature;
  const SceneObject& object = attacker.object();
  // The creature's own collider is preferred; without one, and without a CircleCollider on the
  // object, the radius counts as 0.
  const auto body = own.coll ? own.coll : attacker.get<engine::CircleCollider>();
  // Half the scaled radius plus the attack distance: a radius of 0.4 at scale 1 and an
  // attackDistance of 0.5 with a modifier of 1 put the centre 0.7 ahead.
  const float ahead = (body ? body->radius() : 0) * 0.5f * object.worldScale().x +
                      own.attackDistance * attacker.attackDistanceMod;
  return Vec2(object.position()) + object.forward() * ahead;
}

// mod decides between a power attack, above 1, and a quick one. It is no damage factor here: it
// selects the order of triggers, the stamina price and the flag handed to OverlapAttackEvent.
void Controller::AttackEvent(float mod) {
  const bool power = mod > 1;
  // Both lists hold the same five triggers; a power attack puts AttackStr first, a quick one puts
  // it third.
  if (auto player = dynamic_cast<PlayerController*>(this)) {
    skill_trace::struck(mod);
    if (power)
      return player->LastSkillAnimationEvent({Triggers::AttackStr, Triggers::Attack,
                                              Triggers::attackForward, Triggers::t_throwShield,
                                              Triggers::bersRotateLoop});
    return player->LastSkillAnimationEvent({Triggers::Attack, Triggers::attackForward,
                                            Triggers::AttackStr, Triggers::t_throwShield,
                                            Triggers::bersRotateLoop});
  }
  const Vec2 centre = blow::centre(*this);
  const auto struck = engine::physics::inCircle(centre, _creature->attackRange * rangeMod, targets);
  if (EnsureAnim() && anim->getBool("Block")) attackDamageMod *= 0.125f;
  show::soundInView(object().position(), _creature->HitSound);
  payStamina(*_creature, power ? 1.4f : 0.5f);
  OverlapAttackEvent(
      struck, is<Character>(_creature) ? _creature->DamageFull() : _creature->Damage(), power);
  CheckWallSparks();
}

void Controller::OverlapAttackEvent(const std::vector<Ref<engine::Collider>>& struck,
                                    const DamageStruct& damage, bool powerAttack) {
  start(OverlapAttackEventCoroutine(struck, damage, powerAttack));
}

void Controller::CheckWallSparks() {
  Ref<Character> hero = as<Character>(_creature);
  if (!dynamic_cast<PlayerController*>(this) || !hero || !hero->Weapon ||
      !SettingsManager::vid_otherEffects())
    return;
  auto wall = engine::physics::ray(object().position(), object().forward(),
                                   hero->attackRange * rangeMod, WallsLayerMask);
  if (!wall) return;
  show::pooled(&AssetsContainerManager::pool_fx_sparksOnHitWall, *this, wall.point, 0.8f);
  if (Ref<AssetsContainerManager> shared = AssetsContainerManager::Instance())
    show::sound(object().position(), shared->sfx_env_hitWallMelee);
}

void Controller::ExplosionEvent(int index) {
  if (auto player = dynamic_cast<PlayerController*>(this))
    return player->LastSkillAnimationEvent({Triggers::ArchExpl});
  if (_creature->ST < _creature->GetAttackPrice(1)) return NoMana();
  Ref<Character> hero = as<Character>(_creature);
  // The class picks the form: warriors bash, archers and creatures that are no heroes blast, and
  // other heroes do nothing.
  if (hero && hero->charClass == CharacterClasses::WARRIOR) return shieldBash(*this);
  if (!hero || hero->charClass == CharacterClasses::ARCHER) blast(*this, index == 0);
}

// --- Rolls ---

void Controller::BackRollEvent(float speed) {
  Ref<Character> hero = as<Character>(_creature);
  if (speed == 0 || !hero) return;
  // A hunter's roll goes forward on the same event. FrontRollEvent makes its own stamina check and
  // payment.
  if (hero->charClass == CharacterClasses::HUNTER) return FrontRollEvent(speed);
  if (hero->ST < hero->GetAttackPrice(1)) return NoMana();
  payStamina(*hero, 1);
  show::effect(rollParticles, object().position(), 2);
  float way = (archSpec3 * 0.06f + 1) * speed;
  const Vec2 back = -object().forward();
  // The move below is a jump to the new position, so this ray is what keeps the hero from passing
  // an obstacle. The roll stops 0.5 short: an obstacle at 2 leaves 1.5, one at 0.3 leaves 0, since
  // a negative way would carry the hero forward.
  if (auto wall = engine::physics::ray(object().position(), back, way, obstaclesLayer))
    way = std::max(0.f, wall.distance - 0.5f);
  object().position(object().position() + engine::Vec3(back * way));
  show::effect(rollParticles, object().position(), 0.5);
}

void Controller::FrontRollEvent(float speed) {
  if (speed == 0) return;
  if (_creature->ST < _creature->GetAttackPrice(1)) return NoMana();
  show::effect(rollParticles, object().position(), 2);
  float way = (huntSpec1 * 0.06f + 1) * speed;
  // Keeps the roll from overshooting the target, with a minimum of 0.5: a way of 3 becomes 2 for a
  // target 2 away, and 0.5 for one 0.2 away.
  if (target)
    way = std::max(0.5f,
                   std::min(way, distance(Vec2(target->position()), Vec2(object().position()))));
  // An obstacle anywhere on the way cancels the movement and its price, but the strike still
  // happens on the spot.
  if (engine::physics::ray(object().position(), object().forward(), way, obstaclesLayer))
    way = 0;
  else
    payStamina(*_creature, 1);
  object().position(object().position() + engine::Vec3(object().forward() * way));
  show::effect(rollParticles, object().position(), 0.5);
  strikeOnLanding(*this);
}

// --- Stealth ---

void Controller::ChangeAlpha() {
  if (auto player = dynamic_cast<PlayerController*>(this))
    return player->LastSkillAnimationEvent(
        {Triggers::DarkOn, Triggers::t_berserkSpec, Triggers::bersJump});
  Ref<Character> hero = as<Character>(_creature);
  // Nothing is undone without stealth; AlphaOff, in contrast, resets colours and legs in either
  // case.
  if (!hero || !stealth) return;
  resetSpriteColours(object(), {"ShieldEffect", "Light"});
  showLegs(*hero);
  speed_mod = 1;
  stealth = false;
}

void Controller::AlphaOff() {
  resetSpriteColours(object(), {"Light"});
  if (Ref<Character> hero = as<Character>(_creature)) showLegs(*hero);
  // speed_mod is reset only on leaving stealth, so that a slowdown set elsewhere, such as the 0.4
  // of the necromancer's breath, survives.
  if (!stealth) return;
  speed_mod = 1;
  stealth = false;
}

// Drops just the flag, and not before 0.15 seconds have passed; colours, legs and speed_mod are
// left as they are.
engine::Routine Controller::StealthTimeOut() {
  co_await engine::seconds(0.15);
  stealth = false;
}
