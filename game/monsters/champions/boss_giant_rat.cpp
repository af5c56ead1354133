#include "game/monsters/champions/boss_giant_rat.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/masters/boss_duel.h"
#include "game/monsters/mob.h"

COMPONENT(BossAI_H_GiantRat, orbitRadiusMin, orbitRadiusMax, meleeAttackDistance, meleeAttackAngle,
          meleeAttackCooldown, jumpAttackMinDistance, jumpAttackMaxDistance, jumpAttackAngle,
          jumpAttackCooldown, jumpAttackChance, tailAttackMinDistance, tailAttackMaxDistance,
          tailAttackBackAngle, tailAttackCooldown, jump180MinDistance, jump180MaxDistance,
          jump180Cooldown, jump180TravelDistance, jump180LandingAngleSpread, jump180BodyRadius,
          jump180Frames, jump180ArcHeight, jump180RotationStart, jump180RotationEnd,
          jump180MoveCurve, jump180RotationCurve, callRatsScream_SFX, summonedRatTemplate,
          callRatsWarningEffectTemplate, callRatsDig_SFX, callRatsDugGroundTemplate,
          callRatsDugEffectTemplate, callRatsSpawn_SFX, callRatsCountPerCast,
          callRatsSpawnMinRadius, callRatsSpawnMaxRadius, callRatsSpawnMinSeparation,
          callRatsSpawnAttempts, callRatsMinDelay, callRatsMaxDelay, callRatsCooldown,
          callRatsMaxUsesPerFight, callRatsMaxSummoned, callRatsMinDistance, callRatsMaxDistance,
          ratLairOpeningMaxDistance, ratLairOpeningDelay, roomSpawners, AttackHit, Jump180_Start,
          CallRats)

using engine::Vec2;
using engine::time::nowSeconds;

namespace {

constexpr float square(float x) { return x * x; }

// Compares a squared distance with two that are not squared.
bool isWithin(float distance, float least, float most) {
  return distance >= square(least) && distance <= square(most);
}

}  // namespace

BossAI_H_GiantRat::BossAI_H_GiantRat() = default;

BossAI_H_GiantRat::~BossAI_H_GiantRat() = default;

void BossAI_H_GiantRat::started() {
  beginAsHero();
  FightStarted = true;
  nextAttack = nowSeconds() + 1.5f;
  nextTailAttack = nowSeconds() + 1;
  nextJump180 = nowSeconds() + 2;
  nextCallRats = nowSeconds() + 8;
}

void BossAI_H_GiantRat::physicsStep() {
  if (!tickCreature() || jump180Active) return;
  CheckOtherTargets();
  if (tryFollowing()) return;
  if (!_target || !canAct()) return duel::standStill(*this);
  fight();
}

void BossAI_H_GiantRat::fight() {
  const Vec2 prey = _target->position();
  const float distance = brain::squaredDistanceTo(*this, prey);
  angle = brain::angleTo(*this, prey);
  const bool blocked = ObstacleToTarget(prey, true);
  if (IsRatLairLocation() && !ratLairOpeningDone && tryOpenFight(distance, blocked))
    return UpdateAnimator();
  if (nowSeconds() > obstDestTimer && ObstacleDestroyed()) {
    PlayHitSFX();
    return anim->trigger("AttackMelee");
  }
  if (blocked) {
    MoveMain(prey, distance, true);
    return UpdateAnimator();
  }
  if (!IsTargetBehind() || !CanUseRearFacingAttack(distance))
    RotateToTarget(GlobalDirection::Right, 1);
  if (TryTailAttack(distance) || TryJump180Attack(distance) || TryCallRatsAttack(distance)) return;
  if (nowSeconds() > nextAttack && (TryJumpAttack(distance) || TryMeleeAttack(distance))) return;
  orbit();
  UpdateAnimator();
}

void BossAI_H_GiantRat::orbit() {
  constexpr int tries = 9;
  if (nowSeconds() > nextAltPointTimer || brain::squaredDistanceTo(*this, altPoint) < 1) {
    const Vec2 prey = _target->position();
    altPoint = prey;
    for (int i = 0; i < tries; ++i) {
      const Vec2 point = prey + Vec2::fromAngle(engine::random().range(0.f, 360.f)) *
                                    engine::random().range(orbitRadiusMin, orbitRadiusMax);
      if (ObstacleToTarget(point, true)) continue;
      altPoint = point;
      break;
    }
    nextAltPointTimer = nowSeconds() + 1.5f;
  }
  MoveMain(altPoint, 10, false);
}

// --- Its attacks ---

bool BossAI_H_GiantRat::CanUseRearFacingAttack(float distance) {
  if (nowSeconds() > nextTailAttack)
    return isWithin(distance, tailAttackMinDistance, tailAttackMaxDistance);
  return nowSeconds() > nextJump180 && isWithin(distance, jump180MinDistance, jump180MaxDistance) &&
         FindJump180LandingPoint(object().position());
}

void BossAI_H_GiantRat::strike(AttackType kind, const char* trigger) {
  lastAttack = kind;
  anim->trigger(trigger);
}

bool BossAI_H_GiantRat::TryTailAttack(float distance) {
  if (nowSeconds() <= nextTailAttack || !IsTargetBehind() ||
      !isWithin(distance, tailAttackMinDistance, tailAttackMaxDistance))
    return false;
  PlayHitSFX();
  strike(AttackType::Tail, "AttackTail");
  nextTailAttack = nowSeconds() + tailAttackCooldown;
  return true;
}

bool BossAI_H_GiantRat::TryJump180Attack(float distance) {
  return nowSeconds() > nextJump180 && nowSeconds() <= nextTailAttack &&
         TryJump180OpeningAttack(distance);
}

bool BossAI_H_GiantRat::TryJump180OpeningAttack(float distance) {
  if (!IsTargetBehind() || !isWithin(distance, jump180MinDistance, jump180MaxDistance) ||
      !PrepareJump180())
    return false;
  strike(AttackType::Jump180, "Jump_180");
  nextJump180 = nowSeconds() + jump180Cooldown;
  return true;
}

bool BossAI_H_GiantRat::TryCallRatsAttack(float distance) {
  return nowSeconds() > nextCallRats && callRatsUsesCount < callRatsMaxUsesPerFight &&
         freePlaces() > 0 && isWithin(distance, callRatsMinDistance, callRatsMaxDistance) &&
         CanPerformCallRatsAttack() && TriggerCallRats();
}

bool BossAI_H_GiantRat::TryJumpAttack(float distance) {
  if (!isWithin(distance, jumpAttackMinDistance, jumpAttackMaxDistance) ||
      angle > jumpAttackAngle ||
      (lastAttack == AttackType::Jump && !engine::random().shareChance(jumpAttackChance)))
    return false;
  PlayHitSFX();
  strike(AttackType::Jump, "AttackJump");
  nextAttack = nowSeconds() + jumpAttackCooldown;
  return true;
}

bool BossAI_H_GiantRat::TryMeleeAttack(float distance) {
  if (distance > square(meleeAttackDistance) || angle > meleeAttackAngle) return false;
  PlayHitSFX();
  strike(AttackType::Melee, "AttackMelee");
  nextAttack = nowSeconds() + meleeAttackCooldown;
  return true;
}

void BossAI_H_GiantRat::AttackHit() { DamageFront(1); }

void BossAI_H_GiantRat::UpdateAnimator() {
  const Vec2 pace = duel::pace(*this);
  const bool facesAside =
      forwardDirection == GlobalDirection::Right || forwardDirection == GlobalDirection::Left;
  const bool isReversed =
      forwardDirection == GlobalDirection::Down || forwardDirection == GlobalDirection::Left;
  const Vec2 byBody = (facesAside ? pace : Vec2{pace.y, pace.x}) * (isReversed ? -1.f : 1.f);
  duel::showPace(*this, byBody.x, byBody.y);
}
