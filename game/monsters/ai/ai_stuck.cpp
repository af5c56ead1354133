// AIController: getting free when it is stuck.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/mob.h"

using engine::Vec2;

namespace {

engine::LayerMask obstacles(const AIController& ai) {
  return {ai.obstaclesLayer.bits | ai.destrObstaclesLayer.bits};
}

float squareOf(float x) { return x * x; }

// Measures progress from the current place and time.
void restartStuckTimer(AIController& ai) {
  ai.stuckProgressPos = ai.object().position();
  ai.stuckProgressTime = engine::time::nowSeconds();
}

engine::physics::Hit probeAhead(AIController& ai) {
  const Vec2 here = ai.object().position();
  const Vec2 way = ai._target ? Vec2(ai._target->position()) - here : ai.object().forward();
  if (way.squaredLength() < 0.0001f) return {};
  const float radius = 0.75f * ai.GetStuckBodyRadius();
  return engine::physics::castCircle(here, radius, way.unit(),
                                     std::max(ai.staticBlockCheckDistance, radius + 0.35f),
                                     obstacles(ai));
}

bool isRelocationDone(AIController& ai, float distance) {
  const float passed = engine::time::nowSeconds() - ai.stuckRelocationStartedTime;
  if (passed >= ai.relocationTimeout) return true;
  if (passed < ai.relocationMinDuration) return false;
  if (distance <= squareOf(ai.relocationArriveDistance)) return true;
  return ai.stuckRelocationReason == AIController::StuckRelocationReason::PathStuck && ai._target &&
         !ai.LosBlocksCurrentTarget() &&
         brain::squaredDistanceTo(ai, ai._target->position()) <=
             squareOf(ai.pathStuckMinTargetDistance);
}

}  // namespace

bool AIController::TryApplyStuckRelocation(Vec2& target, float& distance) {
  if (!_enableStuckRelocation || HasBehavior(BEHAVIORS::NO_BODY) || staing <= 0 || !canMove)
    return false;
  UpdateStuckChaseState();
  UpdateStuckProgress();
  if (stuckRelocating) {
    target = stuckRelocationTarget;
    distance = brain::squaredDistanceTo(*this, target);
    if (isRelocationDone(*this, distance)) FinishStuckRelocation();
    return true;
  }
  const float now = engine::time::nowSeconds(), idle = now - stuckProgressTime;
  if (now < stuckNextRelocationTime || now < stuckCombatReadyTime) return false;
  const bool hit = enableUnderFireRelocation && idle >= underFireIdleDuration &&
                   now - stuckLastDamageTime <= underFireDamageWindow;
  const bool lost =
      idle >= pathStuckDuration && HasTarget() &&
      brain::squaredDistanceTo(*this, _target->position()) >= squareOf(pathStuckMinTargetDistance);
  if ((!hit && !lost) || !IsBlockedByStaticObstacleTowardTarget()) return false;
  return (hit && TryBeginStuckRelocation(StuckRelocationReason::UnderFire, target, distance)) ||
         (lost && TryBeginStuckRelocation(StuckRelocationReason::PathStuck, target, distance));
}

void AIController::NotifyStuckRelocationDamage() {
  if (!_enableStuckRelocation) return;
  stuckLastDamageTime = engine::time::nowSeconds();
  const auto* mob = dynamic_cast<const Mob*>(_creature.get());
  const auto source =
      mob ? as<engine::Component>(mob->damageSourceTemp) : engine::Ref<engine::Component>();
  if (source || _target) stuckHasDamageOrigin = true;
  if (source)
    stuckLastDamageOrigin = source->object().position();
  else if (_target)
    stuckLastDamageOrigin = _target->position();
}

void AIController::UpdateStuckChaseState() {
  const bool chases = HasTarget();
  if (chases != stuckHadTargetLastFrame) {
    if (stuckRelocating) FinishStuckRelocation();
    restartStuckTimer(*this);
    if (chases) {
      stuckHasDamageOrigin = false;
      stuckCombatReadyTime = engine::time::nowSeconds() + combatGraceDuration;
      stuckLastDamageTime = -999;
    }
  }
  stuckHadTargetLastFrame = chases;
}

void AIController::UpdateStuckProgress() {
  if (brain::squaredDistanceTo(*this, stuckProgressPos) >= stuckProgressMoveSqr)
    restartStuckTimer(*this);
}

bool AIController::IsBlockedByStaticObstacleTowardTarget() { return bool(probeAhead(*this)); }

bool AIController::TryGetStaticBlockNormal(Vec2& normal) {
  const auto hit = probeAhead(*this);
  if (!hit || hit.normal.squaredLength() <= 0.0001f) return false;
  normal = hit.normal;
  return true;
}

float AIController::GetStuckBodyRadius() {
  const auto circle = _creature->coll ? _creature->coll : get<engine::CircleCollider>();
  return circle ? std::max(circle->radius() * object().worldScale().x, 0.2f) : 0.35f;
}

bool AIController::TryBeginStuckRelocation(StuckRelocationReason reason, Vec2& target,
                                           float& distance) {
  Vec2 point;
  if (!TryFindStuckRelocationPoint(reason, point)) {
    stuckNextRelocationTime =
        engine::time::nowSeconds() + std::min(0.35f * relocationCooldown, 0.75f);
    return false;
  }
  stuckRelocating = true;
  stuckRelocationReason = reason;
  stuckRelocationTarget = target = point;
  stuckRelocationStartedTime = engine::time::nowSeconds();
  if (reason == StuckRelocationReason::UnderFire) stuckLastDamageTime = -999;
  distance = brain::squaredDistanceTo(*this, point);
  return true;
}

void AIController::FinishStuckRelocation() {
  stuckRelocating = false;
  stuckRelocationReason = StuckRelocationReason::None;
  stuckNextRelocationTime = engine::time::nowSeconds() + relocationCooldown;
  restartStuckTimer(*this);
  stuckHasDamageOrigin = false;
}

// --- Where to ---

// Returns the direction away from a wall, else from the last damage, else from the target.
static Vec2 escapeDirection(AIController& ai) {
  const Vec2 here = ai.object().position();
  Vec2 way;
  if (!ai.TryGetStaticBlockNormal(way)) {
    if (ai.stuckHasDamageOrigin)
      way = here - ai.stuckLastDamageOrigin;
    else if (ai._target)
      way = here - Vec2(ai._target->position());
    else
      way = -ai.object().forward();
  }
  if (way.squaredLength() < 0.0001f) way = engine::random().inDisc();
  return way.unit();
}

bool AIController::TryFindStuckRelocationPoint(StuckRelocationReason reason, Vec2& point) {
  if (reason == StuckRelocationReason::PathStuck && preferStartPositionOnPathStuck &&
      brain::squaredDistanceTo(*this, startPosition) >= squareOf(startPositionMinOffset) &&
      IsStuckRelocationCandidateValid(startPosition)) {
    point = startPosition;
    return true;
  }
  const Vec2 here = object().position(), way = escapeDirection(*this);
  for (int i = 0; i < sidestepAttempts; ++i) {
    point = here + way.turned(engine::random().range(-75.f, 75.f)) *
                       engine::random().range(sidestepMinRadius, sidestepMaxRadius);
    if (IsStuckRelocationCandidateValid(point)) return true;
  }
  point = here + way * sidestepMinRadius;
  return IsStuckRelocationCandidateValid(point);
}

bool AIController::IsStuckRelocationCandidateValid(Vec2 candidate) {
  const float radius = 0.85f * GetStuckBodyRadius();
  const Vec2 here = object().position(), way = candidate - here;
  return way.length() >= 0.35f &&
         engine::physics::inCircle(candidate, radius, obstacles(*this)).empty() &&
         !engine::physics::castCircle(here, radius, way.unit(), way.length(), obstacles(*this)) &&
         !ObstacleToTarget(candidate, true, true);
}
