/*
 * Checks whether a blow fits, keeps a boss circling, and feeds its gait to the animator. Nothing
 * is stored here: the point and time of circling belong to the caller and are changed through the
 * references in Circling. The result of pace has the form that showPace takes.
 */
#include "game/monsters/masters/boss_duel.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/scene/scene_object.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/bosses/boss_ai.h"

using engine::Vec2;
using engine::time::nowSeconds;

// Both limits are exclusive, so a target exactly on the border of two adjoining ranges fits
// neither blow.
bool duel::fits(const Blow& blow, float distance, float degrees, int lastKind) {
  return distance > blow.from && distance < blow.to && degrees < blow.degrees &&
         (blow.mayRepeat || lastKind != blow.kind);
}

void duel::standStill(BossAI& boss) {
  if (boss._ai) boss._ai->destination({engine::infinity, engine::infinity});
  if (boss.rigid && boss.rigid->kind() != engine::Body::Kind::Static) boss.ResetVelocity();
  showPace(boss, 0, 0);
}

static Vec2 pointToCircle(BossAI& boss, float least) {
  constexpr int tries = 10;
  const Vec2 here = boss.object().position(), prey = boss._target->position();
  // At most nine points are tried before the target's own position has to do.
  for (int i = 1; i < tries; ++i) {
    const Vec2 centre = engine::random().shareChance(0.5f) ? prey : here;
    const Vec2 point = centre + engine::random().inDisc() * 3;
    if (brain::squaredDistanceTo(boss, point) >= least && !boss.ObstacleToTarget(point, true))
      return point;
  }
  return prey;
}

void duel::circle(BossAI& boss, const Circling& circling) {
  if (nowSeconds() > circling.until || brain::squaredDistanceTo(boss, circling.point) < 1) {
    circling.point = pointToCircle(boss, circling.least);
    circling.until = nowSeconds() + 1;
  }
  boss.MoveMain(circling.point, 10, false);
}

Vec2 duel::pace(const BossAI& boss) {
  Vec2 pace = boss._ai ? boss._ai->velocity() : Vec2{};
  if (pace.squaredLength() > 1) pace = pace.unit();
  pace = pace.turned(-boss.object().angle());
  // Removes what rounding leaves after the turn, since showPace compares with exactly 0. A
  // velocity of (0, 2) while facing 90 degrees becomes (1, 0).
  return {std::abs(pace.x) < 0.02f ? 0 : pace.x, std::abs(pace.y) < 0.02f ? 0 : pace.y};
}

void duel::showPace(BossAI& boss, float moveF, float moveH) {
  if (!boss.EnsureAnim()) return;
  boss.anim->ease("Move_F", moveF, 0.1f, engine::time::step());
  boss.anim->ease("Move_H", moveH, 0.1f, engine::time::step());
  boss.anim->set("Move", moveF != 0 || moveH != 0);
}
