// BossAI_H_GiantRat: the leap with a turn.
#include "engine/core/time.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/monsters/champions/boss_giant_rat.h"

using engine::Vec2;

// Fills the start, the landing point and the two angles that Jump180Routine() reads. Without a
// landing point it returns false and jump180End keeps its old value. It will face the target as
// seen from the landing point, or keep its angle if there is no target or it lands within 0.01 of
// it.
bool BossAI_H_GiantRat::PrepareJump180() {
  jump180Start = object().position();
  jump180StartRot = jump180EndRot = object().angle();
  const auto landing = FindJump180LandingPoint(jump180Start);
  if (!landing) return false;
  jump180End = *landing;
  const Vec2 way = _target ? Vec2(_target->position()) - jump180End : Vec2{};
  if (way.length() > 0.01f) jump180EndRot = way.angle();
  return true;
}

// Returns the farthest point, preferring straight leaps.
std::optional<Vec2> BossAI_H_GiantRat::FindJump180LandingPoint(Vec2 from) {
  std::optional<Vec2> landing;
  float best = -engine::infinity;
  const auto look = [&](float degrees) {
    const Vec2 way = object().forward().turned(degrees);
    for (float length = jump180TravelDistance; length >= jump180TravelDistance / 2;
         length -= 0.25f) {
      // A turn of 15 degrees costs 0.3, more than one step of 0.25. It therefore wins over a
      // straight leap only if it goes at least 0.5 farther.
      const float score = length - 0.02f * std::abs(degrees);
      // The score is compared first, which spares the physics queries for points that cannot win.
      if (score <= best || !isLanding(from, from + way * length)) continue;
      best = score;
      landing = from + way * length;
    }
  };
  look(0);
  for (float degrees = 15; degrees <= jump180LandingAngleSpread; degrees += 15) {
    look(-degrees);
    look(degrees);
  }
  return landing;
}

engine::LayerMask BossAI_H_GiantRat::Jump180ObstacleMask() const {
  return {obstaclesLayer.bits | destrObstaclesLayer.bits};
}

// The landing place must be free, and so must the way there for the whole width of the body. The
// minimum length also rules out a leap without a direction.
bool BossAI_H_GiantRat::isLanding(Vec2 from, Vec2 to) {
  const Vec2 way = to - from;
  const auto obstacles = Jump180ObstacleMask();
  return way.length() >= 0.15f &&
         engine::physics::inCircle(to, jump180BodyRadius, obstacles).empty() &&
         !ObstacleToTarget(to, true) &&
         !engine::physics::castCircle(from, jump180BodyRadius, way.unit(), way.length(), obstacles);
}

// Limits one step of the leap. An obstacle 0.3 away allows a move of 0.25, and one 0.05 away
// allows none, which gives an empty result, as does an occupied destination.
std::optional<Vec2> BossAI_H_GiantRat::sweep(Vec2 from, Vec2 to) const {
  const Vec2 way = to - from;
  const auto obstacles = Jump180ObstacleMask();
  if (way.length() < 0.001f) return to;
  if (!engine::physics::inCircle(to, jump180BodyRadius, obstacles).empty()) return {};
  const auto hit =
      engine::physics::castCircle(from, jump180BodyRadius, way.unit(), way.length(), obstacles);
  if (!hit) return to;
  const float safe = hit.distance - 0.05f;
  return safe > 0.01f ? std::optional(from + way.unit() * safe) : std::nullopt;
}

void BossAI_H_GiantRat::Jump180_Start() {
  if (!NetConfirm()) return;
  // Two routines at once would both move the body.
  stop(jump180Routine);
  jump180Routine = start(Jump180Routine());
}

namespace {

float curveValueOr(const engine::Curve& curve, float t, float without) {
  return curve.keys.empty() ? without : curve.at(t);
}

// Eases in and out. From 0.2 to 0.8, a t of 0.35 gives a = 0.25 and a result of about 0.16.
float smooth(float from, float to, float t) {
  const float a = engine::inverseLerp(from, to, t);
  return a * a * (3 - 2 * a);
}

}  // namespace

engine::Routine BossAI_H_GiantRat::Jump180Routine() {
  jump180Active = true;
  ResetVelocity();
  const int steps = std::max(jump180Frames, 2);
  for (int step = 0; step <= steps; ++step) {
    const float t = float(step) / float(steps);
    const float moved = curveValueOr(jump180MoveCurve, t, 0.5f - 0.5f * std::cos(engine::pi * t));
    const float turned =
        curveValueOr(jump180RotationCurve, t, smooth(jump180RotationStart, jump180RotationEnd, t));
    // The sine is 0 at both ends, so the arc changes neither the start nor the landing point.
    const Vec2 rise{0, std::sin(engine::pi * t) * jump180ArcHeight};
    // Starts from where the body really is, because an earlier step may have been cut short.
    const auto place = sweep(object().position(), lerp(jump180Start, jump180End, moved) + rise);
    if (!place) break;
    object().position(*place);
    object().angle(engine::lerpAngle(jump180StartRot, jump180EndRot, turned));
    co_await engine::nextPhysicsStep();
  }
  land();
}

// Also ends a leap that was blocked halfway, so the final angle is set here. If the leap belonged
// to the opening of the fight, the call follows now. The waiting flag is cleared even if no call
// is left, or the opening would go on waiting.
void BossAI_H_GiantRat::land() {
  object().angle(jump180EndRot);
  jump180Active = false;
  jump180Routine = {};
  if (IsRatLairLocation() && !ratLairOpeningDone && ratLairOpeningWaitingForJump) {
    ratLairOpeningWaitingForJump = false;
    if (TriggerCallRats()) {
      ratLairOpeningDone = true;
      ratLairOpeningScreamAt = -1;
    }
  }
  ShakeScene(1.5f);
  SpawnDust(0);
}
