// Controller: being pushed.
#include "engine/core/time.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/layers.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/combat/creature/creature.h"
#include "game/flow/tower/tower_mods.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/mob.h"

using engine::Vec2;

namespace {

bool isPushable(const Controller& c) {
  return c.rigid && c.rigid->kind() == engine::Body::Kind::Dynamic && c._creature &&
         c._creature->alive;
}

// With this rule of the tower, monsters cannot be pushed.
bool monstersStandFirm() { return TowerMod::isActive(TowerMod::ModTypes::DisableMonstersPush); }
bool isMonster(const engine::Ref<Creature>& creature) {
  return is<Mob>(creature) && creature->faction != c::Factions::Human;
}

// Stops movement, and allows it again however the push ends.
struct Held {
  Controller& controller;
  explicit Held(Controller& c) : controller(c) { c.canMove = false; }
  Held(const Held&) = delete;
  ~Held() { controller.canMove = true; }
};

// Returns how far the body fits when pushed, sliding along obstacles. Farther pushes would press it
// into gaps from which it cannot walk out again.
Vec2 roomFor(const Controller& c, Vec2 push) {
  constexpr float margin = 0.02f;  // bodies also get stuck in gaps of exactly their own width
  constexpr float lean = 0.001f;   // away from an obstacle; otherwise, rounding could end the slide
  const auto circle = c.get<engine::CircleCollider>();
  if (!circle) return push;
  const float radius = circle->bounds().width / 2 + margin;
  const engine::LayerMask obstacles{
      engine::layers::collisionMask(c.object().layer).bits &
      (c.obstaclesLayer.bits | c.destrObstaclesLayer.bits | c.movementObstaclesLayer.bits)};
  const Vec2 from = circle->bounds().centre();
  Vec2 moved;
  for (int obstacle = 0; obstacle < 4; ++obstacle) {
    const auto hit = engine::physics::castCircle(from + moved, radius, push, push.length(),
                                                 obstacles, engine::physics::Triggers::Skip);
    if (!hit) return moved + push;
    const Vec2 free = push.unit() * hit.distance;
    moved += free;
    push -= free;
    push += hit.normal * (lean * push.length() - dot(push, hit.normal));
  }
  return moved;
}

}  // namespace

void Controller::PushMe(float str) {
  if (isPushable(*this)) PushMeRPC(str);
}

void Controller::PushMeRPC(float str) {
  if (!object().isActiveInHierarchy() || (isMonster(_creature) && monstersStandFirm())) return;
  stop(PushCoroutineTemp);
  PushCoroutineTemp = start(PushCoroutine(str));
}

engine::Routine Controller::PushCoroutine(float) {
  Held held(*this);
  for (float elapsed = 0; elapsed < 0.12f;) {
    const float ahead = std::max(engine::time::delta(), engine::time::step());
    rigid->velocity(roomFor(*this, object().forward() * (-5 * ahead)) / ahead);
    elapsed += engine::time::delta();
    co_await engine::frameEnd();
  }
  ResetVelocity();  // otherwise, a creature that stands and fights would slide on
}

void Controller::PushMeFromPoint(Vec2 point, float str) {
  if (isPushable(*this) && object().isActiveInHierarchy() && _creature->HP > 0 &&
      !dynamic_cast<BossAI*>(this))
    PushMeFromPointRPC(point, str);
}

void Controller::PushMeFromPointRPC(Vec2 point, float str) {
  if (monstersStandFirm()) {
    if (isMonster(_creature)) return;
    str *= 2;
  }
  stop(PushCoroutineTemp);
  PushCoroutineTemp = start(PushPointCoroutine(point, str));
}

engine::Routine Controller::PushPointCoroutine(Vec2 point, float str) {
  Held held(*this);
  const Vec2 push = (Vec2(object().position()) - point).unit() * std::min(str, 5.f);
  for (float left = 0.15f; left > 0;) {
    float passed = std::min(engine::time::delta(), left);
    const Vec2 step = push * passed;
    if (ObstacleToTarget(object().position() + engine::Vec3(step), true)) co_return;
    object().position(object().position() + engine::Vec3(roomFor(*this, step)));
    left -= passed;
    co_await engine::nextPhysicsStep();
  }
}
