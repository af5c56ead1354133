// AIController: sets the parameters of its animator.
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/combat/hit/hit_stop_service.h"
#include "game/dungeon/usables/usable_object.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/mob.h"

using engine::as, engine::is;
using engine::Ref;
using engine::Vec2;

namespace {

// Returns the degrees between its front and the direction to the point, positive clockwise.
float signedAngle(const AIController& ai, Vec2 point) {
  const Vec2 way = point - Vec2(ai.object().position());
  // A point at its own position has no direction, so it counts as straight ahead. The minus makes
  // clockwise positive: a point directly to the left gives -90.
  return way == Vec2{} ? 0 : -engine::turnBetween(ai.object().angle(), way.angle());
}

void ease(AIController& ai, const char* name, float value, float damping) {
  ai.anim->ease(name, value, damping, engine::time::delta());
}

Ref<Creature> currentUser(const AIController& ai) {
  // The first usable part with a user decides; with none, the result is null.
  for (const Ref<IUO>& use : ai.object().getAllInChildren<IUO>())
    if (const auto hero = use->target()) return hero;
  return {};
}

// Idle people occasionally change their pose, and look at whoever talks to them. Returns whether
// the person is idle.
bool animatePerson(AIController& ai, NPC& npc, bool moves) {
  ai.anim->set("RelaxState", !npc.atFight);
  const float now = engine::time::nowSeconds();
  // The search through the children is skipped while the person moves or fights, and the head then
  // eases back to 0.
  const auto hero = moves || npc.atFight ? Ref<Creature>() : currentUser(ai);
  if (moves || npc.atFight || hero) {
    ease(ai, "RelaxRotate", hero ? signedAngle(ai, hero->object().position()) : 0, 0.12f);
    npc.currentRelaxIndex = 0;
    ease(ai, "RelaxIndex", 0, 0.1f);
    // Pushed forward on every update, so the first new pose comes over 4 seconds after moving or
    // fighting, or 2 after a talk.
    npc.npcRelaxTimer = now + (hero ? 2 : 4);
    return false;
  }
  if (npc.maxNpcRelaxState > 0 && now > npc.npcRelaxTimer) {
    npc.npcRelaxTimer = now + engine::random().range(npc.npcRelaxChangeStateTime_min,
                                                     npc.npcRelaxChangeStateTime_max);
    // Half the time the pose stays. The upper bound is exclusive: with 3 poses, the draw gives 0,
    // 1 or 2.
    if (engine::random().shareChance(0.5f))
      npc.currentRelaxIndex = engine::random().range(0, npc.maxNpcRelaxState);
  }
  ease(ai, "RelaxIndex", float(npc.currentRelaxIndex), 0.4f);
  ease(ai, "RelaxRotate", 0, 0.1f);
  return true;
}

bool isOnItsWay(const AIController& ai) {
  return brain::usesAgent(ai) && ai._ai->hasPath() && !ai._ai->reachedEnd();
}

bool walks(const AIController& ai) {
  if (brain::usesAgent(ai)) return isOnItsWay(ai);
  // The squared speed must reach 0.001, a speed of about 0.03, so tiny drifts of the body do not
  // count as walking.
  return ai.rigid && ai.rigid->velocity().squaredLength() * 1000 >= 1 && ai.staing != 0;
}

}  // namespace

void AIController::setAnimationSpeed(float animationSpeed) {
  animSpeed = defaultAnimSpeed = animationSpeed;
}

void AIController::applyAnimationSpeed() {
  // During a hit stop the frozen speed is left alone. Otherwise the factors multiply: 1.2 and 0.5
  // give 0.6.
  if (EnsureAnim() && !HitStopService::IsFreezing(anim)) anim->speed = animSpeed * animSpeedSlowly;
}

// Only for its owner, because the animator's parameters are sent to the other games.
void AIController::UpdateAnimator() {
  if (!EnsureAnim() || (_creature && !_creature->NetConfirm())) return;
  if (anim_directionalMove) {
    const bool moves = UpdateAnimatorDirection();
    const auto npc = as<NPC>(_creature);
    const bool idles = npc && animatePerson(*this, *npc, moves);
    // Skipped for an idle person, so the RelaxState set by animatePerson stands.
    if (!idles && hasRelaxState && is<Mob>(_creature)) anim->set("RelaxState", !HasTarget());
  } else {
    anim->set("Move", walks(*this));
  }
  if (anim_rotatable && _target)
    ease(*this, "RotateAngle", signedAngle(*this, _target->position()), 0.12f);
}

bool AIController::UpdateAnimatorDirection() {
  Vec2 velocity = isOnItsWay(*this) ? _ai->velocity() : rigid->velocity();
  // Only faster movement is cut to length 1; a speed of 0.5 stays 0.5 and gives a slower walk.
  if (velocity.squaredLength() > 1) velocity = velocity.unit();
  _prevAnimRotationZ = object().angle();
  // Swapping x and y mirrors the vector, so turning it by the angle gives y as forward and x as
  // left. Facing 90 degrees and moving (0, 1): swapped (1, 0), turned (0, 1), straight ahead.
  const Vec2 local = Vec2{velocity.y, velocity.x}.turned(object().angle());
  const bool fast = run || IsDistanceSprinting();
  ease(*this, "Move_H", -local.x, 0.1f);
  // Walking reaches at most 1 and running 1.5; a running attack holds 1.5 whatever the velocity.
  ease(*this, "Move_F", runAttack ? 1.5f : fast ? local.y * 1.5f : local.y, 0.25f);
  const bool moves = std::abs(local.x) + std::abs(local.y) > 0.1f;
  anim->set("Move", moves);
  return moves;
}
