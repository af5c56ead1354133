#include "game/monsters/champions/boss_guardian.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/net/session.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/foundation/in_editor.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/mob.h"
#include "game/net/looks_net_controller.h"

COMPONENT(BossAI_H_ZombieGuardian, realSpearTransform, throwSpearTemplate, throwAxeTemplate,
          realAxeTransform, chain, ThrowAxe, BuffFriends)

using engine::Collider;
using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using engine::time::nowSeconds;

BossAI_H_ZombieGuardian::BossAI_H_ZombieGuardian() = default;

BossAI_H_ZombieGuardian::~BossAI_H_ZombieGuardian() = default;

void BossAI_H_ZombieGuardian::started() {
  if (isInEditor()) return;
  beginAsHero();
  BossAI::StartFight();
  chain->object().setActive(false);
}

void BossAI_H_ZombieGuardian::frame() {
  BossAI::frame();
  if (!chain) return;
  if (!NetConfirm()) followSpear();
  if (!chained) return;
  if (throwedSpear)
    chain->points = {chain->object().position(), throwedSpear->position()};
  else
    chain->object().setActive(false);
}

// Each game moves its own heroes, so the one with the victim pulls it in. Only once for each spear.
void BossAI_H_ZombieGuardian::followSpear() {
  findSpear();
  const auto victim = throwedSpear ? throwedSpear->parent() : nullptr;
  if (anim->getInt("throwState") != 1 || !victim || !engine::net::decides(*victim) ||
      std::exchange(pulledWith_, throwedSpear) == throwedSpear)
    return;
  follow(GetThrowedSpearRoutine());
}

// In other players' games, the spear arrives separately, and the chain shortly before.
void BossAI_H_ZombieGuardian::findSpear() {
  if (throwedSpear || !chain->object().isActive()) return;
  const auto guardians = engine::findAll<BossAI_H_ZombieGuardian>();
  float nearest = engine::infinity;
  for (const Ref<ArrowForTrap>& thrown : engine::findAll<ArrowForTrap>()) {
    const Ref<SceneObject> spear = &thrown->object();
    const float away = brain::squaredDistanceTo(*this, spear->position());
    if (spear->templateName() != throwSpearTemplate->templateName() || away >= nearest ||
        std::ranges::find(guardians, spear, &BossAI_H_ZombieGuardian::throwedSpear) !=
            guardians.end())
      continue;
    throwedSpear = spear;
    nearest = away;
  }
  chained = bool(throwedSpear);
  if (!chained) chain->points.clear();
}

// --- The fight ---

void BossAI_H_ZombieGuardian::physicsStep() {
  if (!tickCreature()) return;
  CheckOtherTargets();
  if (tryFollowing()) return;
  if (_target && staing != 0) return fight();
  brain::halt(*this);
  anim->ease("MoveSpeed", 0, 0.1f, engine::time::step());
  anim->ease("StrafeSpeed", 0, 0.1f, engine::time::step());
  anim->set("Move", false);
}

void BossAI_H_ZombieGuardian::fight() {
  if (chained) ResetThrowSpear();  // in case a stun has interrupted the animation that would do it
  if (canMove) RotateToTarget(GlobalDirection::Right, 1);
  if (nowSeconds() > spawnTimeOffset && HasFriends()) {
    spawnTimeOffset = nowSeconds() + 12;
    return anim->trigger("FriendsBuff");
  }
  if (nowSeconds() > obstDestTimer && ObstacleDestroyed()) return anim->trigger("AttackRange");
  const Vec2 prey = _target->position();
  const bool blocked = ObstacleToTarget(prey, true);
  const float distance = brain::squaredDistanceTo(*this, prey);
  if (distance > 5 && nowSeconds() > nextChangeTargetPosition)
    comeCloser(distance, blocked);
  else
    fightClose(distance, blocked);
}

void BossAI_H_ZombieGuardian::comeCloser(float distance, bool isBlocked) {
  const Vec2 prey = _target->position();
  if (!isBlocked && brain::angleTo(*this, prey) < 30 && nowSeconds() > nextAttack) {
    nextAttack = nowSeconds() + 4;
    return anim->trigger(engine::random().shareChance(0.4f) ? "AttackThrowSpear"
                                                            : "AttackThrowAxe");
  }
  MoveMain(prey, distance, isBlocked);
  showPace();
}

void BossAI_H_ZombieGuardian::fightClose(float distance, bool isBlocked) {
  const float degrees = brain::angleTo(*this, _target->position());
  if (distance < 3 && !isBlocked && degrees < 60 && nowSeconds() > nextAttack) {
    const auto half = [] { return engine::random().shareChance(0.5f); };
    if (distance > 2 && degrees < 20 && half())
      anim->trigger("AttackLunge");
    else
      anim->trigger(half() ? "AttackRange" : "AttackRange2");
    show::soundInView(object().position(), _creature->HitSound);
    nextAttack = nowSeconds() + 4.5f;
  } else {
    strafe(isBlocked);
  }
  showPace();
}

void BossAI_H_ZombieGuardian::strafe(bool isBlocked) {
  constexpr int tries = 20;
  auto& dice = engine::random();
  if (nowSeconds() > nextChangeTargetPosition ||
      brain::squaredDistanceTo(*this, tempTargetPosition) < 0.2f) {
    for (int i = 0; i < tries; ++i) {
      const Vec2 point =
          Vec2(_target->position()) + Vec2{dice.range(-2.f, 2.f), dice.range(-2.f, 2.f)};
      if (ObstacleToTarget(point, true)) continue;
      tempTargetPosition = point;
      break;
    }
    nextChangeTargetPosition = nowSeconds() + 1.5f;
  }
  const float distance = brain::squaredDistanceTo(*this, tempTargetPosition);
  MoveMain(tempTargetPosition, distance, isBlocked);
  if (distance < 2) nextChangeTargetPosition = nowSeconds() - 1;
}

void BossAI_H_ZombieGuardian::showPace() {
  const Vec2 pace = (_ai ? _ai->velocity() : Vec2{}).turned(-object().angle()).unit();
  anim->ease("MoveSpeed", pace.x, 0.1f, engine::time::step());
  anim->ease("StrafeSpeed", pace.y, 0.1f, engine::time::step());
  anim->set("Move", pace != Vec2{});
}

// --- His allies ---

bool BossAI_H_ZombieGuardian::isFriend(const Ref<Collider>& other) {
  if (!other || !other->isActiveAndEnabled()) return false;
  const auto creature = other->get<Creature>();
  return creature && creature != _creature && creature->faction == _creature->faction &&
         !ObstacleToTarget(other->object().position(), true);
}

bool BossAI_H_ZombieGuardian::HasFriends() {
  friendsColls = engine::physics::inCircle(object().position(), 6, targets);
  std::erase_if(friendsColls, [this](const Ref<Collider>& one) { return !isFriend(one); });
  return !friendsColls.empty();
}

void BossAI_H_ZombieGuardian::BuffFriends() {
  if (MagicBuffsList.empty() || !NetConfirm()) return;
  const auto& buff = engine::random().pick(MagicBuffsList);
  for (const Ref<Collider>& one : friendsColls) {
    const auto creature = one && one->isActiveAndEnabled() ? one->get<Creature>() : nullptr;
    if (!creature) continue;
    creature->AddEffect(buff);
    if (const auto ai = one->get<AIController>()) ai->_target = _target;
  }
}

// --- What he throws ---

void BossAI_H_ZombieGuardian::ThrowAxe() {
  if (!NetConfirm()) return;
  const auto axe =
      engine::spawn(throwAxeTemplate, {realAxeTransform->position(), realAxeTransform->angle()})
          ->get<ArrowForTrap>();
  axe->InitDontRotate(object().forward());
  axe->setThrower(*this, 5 * float(_creature->Damage()));
}

// Starts a new routine for the spear and ends the previous one.
void BossAI_H_ZombieGuardian::follow(engine::Routine routine) {
  const auto before = tempRoutine;
  tempRoutine = start(std::move(routine));
  stop(before);
}

void BossAI_H_ZombieGuardian::ThrowSpear() {
  if (!NetConfirm()) return follow(WaitForOwner());
  anim->set("throwState", 0);
  if (throwedSpear) engine::destroy(throwedSpear);
  throwedSpear = engine::spawn(throwSpearTemplate,
                               {realSpearTransform->position(), realSpearTransform->angle()});
  const auto spear = throwedSpear->get<ArrowForTrap>();
  spear->InitDontRotate(_target);
  spear->setThrower(*this, float(_creature->Damage()));
  realSpearTransform->setActive(false);
  const Vec2 top = Vec2::fromAngle(throwedSpear->angle() + 90);
  chain->points = {chain->object().position(), Vec2(throwedSpear->position()) - top};
  chain->object().setActive(true);
  chained = true;
  follow(WaitWhileSpearFoundTarget());
}

// In other games, the signal to continue may come before the throw, so it is not awaited.
engine::Routine BossAI_H_ZombieGuardian::WaitForOwner() {
  do co_await engine::seconds(0.5f);
  while (chain && chain->object().isActive());
  anim->set("throwState", 2);
}

engine::Routine BossAI_H_ZombieGuardian::WaitWhileSpearFoundTarget() {
  const float since = nowSeconds();
  const auto flies = [this] { return throwedSpear && throwedSpear->get<ArrowForTrap>()->rigid; };
  while (nowSeconds() - since < 5 && flies()) co_await engine::nextPhysicsStep();
  if (throwedSpear &&
      (throwedSpear->position() - realSpearTransform->position()).squaredLength() > 4)
    co_await engine::seconds(0.5f);
  setThrowState(1);
  GetThrowedSpear();
}

void BossAI_H_ZombieGuardian::GetThrowedSpear() {
  if (NetConfirm()) follow(GetThrowedSpearRoutine());
}

// Pulls the victim along. Only the victim's own game moves it, with a delay, and may stop slightly
// farther away. Therefore, other games are content with a greater distance.
engine::Routine BossAI_H_ZombieGuardian::GetThrowedSpearRoutine() {
  constexpr int steps = 40;
  for (int left = steps; throwedSpear && left > -steps; --left) {
    const Ref<SceneObject> victim = throwedSpear->parent();
    const Vec2 here = object().position();
    const bool isOurs = victim && engine::net::decides(*victim);
    if (!victim || !victim->isActive() || victim == &object() ||
        distance(here, Vec2(victim->position())) <= (isOurs ? 1.9f : 2.1f) ||
        ObstacleToTarget(victim->position(), true))  // the victim is behind a corner
      break;
    if (isOurs) victim->position(lerp(here, Vec2(victim->position()), float(left) / steps));
    co_await engine::nextPhysicsStep();
  }
  if (NetConfirm()) setThrowState(2);
}

// Sent at once, because the state may last for a single frame, and the other games wait for it.
void BossAI_H_ZombieGuardian::setThrowState(int state) {
  anim->set("throwState", state);
  if (const auto looks = get<LooksNetController>()) looks->tell();
}

void BossAI_H_ZombieGuardian::ResetThrowSpear() {
  if (!NetConfirm()) stop(tempRoutine);
  anim->set("throwState", 0);
  realSpearTransform->setActive(true);
  chain->object().setActive(false);
  chained = false;
  if (!throwedSpear) return;
  if (throwedSpear->parent() && NetConfirm()) follow(AttackRoutine());
  engine::destroy(throwedSpear);
}

engine::Routine BossAI_H_ZombieGuardian::AttackRoutine() {
  nextAttack = nowSeconds() + 3;
  co_await engine::seconds(0.15f);
  anim->trigger("AttackRange");
}
