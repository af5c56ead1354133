#include "game/heroes/control/state_behaviours.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/foundation/in_editor.h"
#include "game/heroes/control/player_controller.h"
#include "game/ui/kit/window.h"

RECORD(HyperArmor, useOnEnter, useOnExit)
RECORD(ImmortalFrames, normalizedEnd, duration)
RECORD(LockMove, changeBodyType, damageOnCollisionEnter, freezeConstraints, lockRotation,
       disableOnExit, autoCheckObstaclesTeleport, stopOnObstacles, overlapRange)
RECORD(LockMoveDisable, changeBodyType)
RECORD(MovementSlowdown, speedModOnEnter)
RECORD(DisableOnExit)
RECORD(Skill_OnExit)

using engine::Animator;
using engine::Body;
using engine::LayerMask;
using engine::Ref;
using engine::Vec2;
using engine::physics::Triggers;

namespace {

constexpr LayerMask walls{1u << 8 | 1u << 21};
constexpr LayerMask wallsAndDoors{walls.bits | 1u << 25};
constexpr float SkinWidth = 0.01f;  // minimum distance to walls

bool isFixed(const Ref<Body>& body) { return !body || body->kind() == Body::Kind::Static; }

void stopBody(const Ref<Body>& body) {
  if (isFixed(body)) return;
  body->velocity({});
  body->spin(0);
}

void letWalk(Animator& anim, bool on) {
  if (const auto agent = anim.get<engine::PathAgent>()) agent->canMove = agent->canTurn = on;
}

// Returns the layers that collide with the object or count as obstacles for its controller.
LayerMask obstaclesOf(engine::SceneObject& object) {
  LayerMask mask = engine::layers::collisionMask(object.layer);
  const auto c = object.get<Controller>();
  if (c && c->obstaclesLayer.bits)
    mask.bits |=
        c->obstaclesLayer.bits | c->destrObstaclesLayer.bits | c->movementObstaclesLayer.bits;
  return mask;
}

}  // namespace

// --- Armour and immortality ---

void HyperArmor::entered(Animator& anim) {
  if (const auto c = anim.get<Controller>(); c && useOnEnter) c->AnimHyperArmorState(1);
}

void HyperArmor::left(Animator& anim) {
  if (const auto c = anim.get<Controller>(); c && useOnExit) c->AnimHyperArmorState(0);
}

void ImmortalFrames::entered(Animator& anim) {
  _creature = anim.get<Creature>();
  if (!_creature) return;
  _creature->Immortal = _active = true;
  if (duration > 0) _endTime = engine::time::nowSeconds() + duration;
}

void ImmortalFrames::frame(Animator& anim) {
  const bool isOver = duration > 0 ? engine::time::nowSeconds() >= _endTime
                                   : anim.stateTime(layer) >= normalizedEnd;
  if (isOver) end();
}

void ImmortalFrames::left(Animator&) { end(); }

void ImmortalFrames::end() {
  if (std::exchange(_active, false) && _creature) _creature->Immortal = false;
}

// --- Movement by clips ---

void LockMove::entered(Animator& anim) {
  engine::SceneObject& object = anim.object();
  const Vec2 here = object.position();
  if (engine::physics::inCircle(here, 0.2f, walls).empty()) oldPosition = here;

  const auto body = anim.get<Body>();
  if (changeBodyType && body) body->kind(Body::Kind::Static);
  letWalk(anim, false);
  stopBody(body);
  // Nothing may push the body meanwhile.
  const bool isCarried = stopOnObstacles && body && body->kind() == Body::Kind::Dynamic;
  if (body && (freezeConstraints || isCarried)) freeze(*body);

  if (const auto hero = anim.get<PlayerController>()) hero->StopAllSkills(false, true);
  if (const auto c = anim.get<Controller>()) {
    if (lockRotation) c->canRotate = false;
    c->canMove = false;
    if (damageOnCollisionEnter) c->damageOnColliderEnter = true;
  }
  touched.clear();
  carried = 0;
  if (damageOnCollisionEnter) touchNeighbours(object, false);  // the hero may roll away from these
  anim.timing = Animator::Timing::Physics;
}

bool LockMove::takeMovement(Animator& anim, Vec2 step) {
  if (!stopOnObstacles) return false;
  if (changeBodyType) return true;
  engine::SceneObject& object = anim.object();
  stopBody(anim.get<Body>());
  if (step.squaredLength() >= 0.000001f) {
    const Vec2 from = object.position();
    const Way way = ClampMovement(object, from, step);
    object.position(way.end);
    carried += (way.end - from).length();
    if (damageOnCollisionEnter) meetWall(object, way);
  }
  if (damageOnCollisionEnter) touchNeighbours(object, true);
  return true;
}

// Reports contacts with creatures beside the hero if `counts` is set. Physics does not report
// these, because the hero stops just before touching them.
void LockMove::touchNeighbours(engine::SceneObject& object, bool counts) {
  const auto c = object.get<Controller>();
  const auto body = object.get<engine::CircleCollider>();
  if (!c || !c->controlled || !body) return;
  const float reach = body->bounds().width / 2 + 3 * SkinWidth;
  // Ghosts pass through monsters.
  const LayerMask solid{c->targets.bits & engine::layers::collisionMask(object.layer).bits};
  for (const Ref<engine::Collider>& other : engine::physics::inCircle(
           object.pointToWorld(body->offset()), reach, solid, Triggers::Skip)) {
    if (!other || &other->object() == &object) continue;
    const Ref<engine::SceneObject> whom = &other->object();
    if (std::ranges::count(touched, whom) > 0) continue;
    touched.push_back(whom);
    if (counts) c->contactBegan(*other);
  }
}

// Ignores walls that the hero was already next to, so that rolling there is still possible.
void LockMove::meetWall(engine::SceneObject& object, const Way& way) {
  constexpr float aStep = 0.1f;
  if (!way.obstacle || !(walls.bits >> way.obstacle->object().layer & 1)) return;
  const Ref<engine::SceneObject> wall = &way.obstacle->object();
  const auto c = object.get<Controller>();
  if (!c || !c->controlled || carried < aStep || std::ranges::count(touched, wall) > 0) return;
  touched.push_back(wall);
  c->contactBegan(*way.obstacle);
}

LockMove::Way LockMove::ClampMovement(engine::SceneObject& object, Vec2 from, Vec2 step) {
  const float length = step.length();
  const Vec2 way = step / length;
  const LayerMask mask = obstaclesOf(object);
  const auto circle = object.get<engine::CircleCollider>();
  if (!circle) {
    const engine::physics::Hit hit = engine::physics::ray(from, way, length, mask, Triggers::Skip);
    return {hit ? from : from + step, hit.collider};
  }
  const engine::physics::Hit hit =
      engine::physics::castSelf(*circle, way, length, mask, Triggers::Skip);
  return {hit ? from + way * std::max(0.f, hit.distance - SkinWidth) : from + step, hit.collider};
}

void LockMove::left(Animator& anim) {
  const auto body = anim.get<Body>();
  if (body && !freezeConstraints) thaw(*body);
  if (!disableOnExit) return;
  if (changeBodyType && body) body->kind(Body::Kind::Dynamic);
  letWalk(anim, true);
  if (body) thaw(*body);
  anim.timing = Animator::Timing::Game;
  const auto c = anim.get<Controller>();
  if (!c) return;
  if (lockRotation) c->canRotate = true;
  c->canMove = true;
  if (damageOnCollisionEnter) c->damageOnColliderEnter = false;
  if (c->obstaclesLayer.bits) returnFromBehindWalls(anim.object());
}

void LockMove::freeze(Body& body) {
  defConst = {body.freezePosition(), body.freezeRotation()};
  body.freezePosition(true);
  body.freezeRotation(true);
}

void LockMove::thaw(Body& body) {
  if (!defConst) return;
  body.freezePosition(defConst->position);
  body.freezeRotation(defConst->rotation);
  defConst.reset();
}

void LockMove::returnFromBehindWalls(engine::SceneObject& object) {
  constexpr float MaxRootMotionCorrectionDistanceSqr = 25, nearestSqr = 0.01f;
  const Vec2 way = Vec2(object.position()) - oldPosition;
  const float distance = way.squaredLength();
  if (!autoCheckObstaclesTeleport || overlapRange > 0) return;
  if (oldPosition.x < 1 && oldPosition.y < 1) return;  // not set: no floor has ground there
  if (distance > MaxRootMotionCorrectionDistanceSqr || distance <= nearestSqr) return;
  if (engine::physics::ray(oldPosition, way, way.length(), wallsAndDoors))
    object.position(oldPosition);
}

void LockMoveDisable::entered(Animator& anim) {
  if (isInEditor()) return;
  if (changeBodyType) {
    if (const auto body = anim.get<Body>()) body->kind(Body::Kind::Dynamic);
    letWalk(anim, true);
  }
  if (const auto c = anim.get<Controller>()) c->canMove = true;
  anim.timing = Animator::Timing::Game;
}

void MovementSlowdown::entered(Animator& anim) {
  if (const auto c = anim.get<Controller>()) c->UpdateSpeedModifier(speedModOnEnter);
}

void MovementSlowdown::left(Animator& anim) {
  if (const auto c = anim.get<Controller>()) c->UpdateSpeedModifier(1);
}

void DisableOnExit::left(Animator& anim) {
  const auto window = anim.get<QDUI_Controller>();
  if (!window || !window->show) anim.object().setActive(false);
}

void Skill_OnExit::entered(Animator& anim) {
  const auto hero = anim.get<PlayerController>();
  CharacterSkillHolder* skill = needReset && hero ? hero->GetLastActiveSkill() : nullptr;
  if (!skill) return;
  skill->OnExit(hero);
  needReset = false;
}
