// Controller: turning, and the target locked by a hero.
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/controller/controller.h"
#include "game/dungeon/run/game_manager.h"
#include "game/heroes/control/player_controller.h"
#include "game/heroes/control/skill_slots.h"
#include "game/input/player_input_manager.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::Vec2;
using engine::Vec3;

namespace {

int playerOf(const Controller& controller) {
  const auto hero = dynamic_cast<const PlayerController*>(&controller);
  return hero ? hero->playerID() : 0;
}

// Returns the auto-lock setting, inverted while the player holds the button for that.
bool locksOn(const Controller& controller) {
  const int player = playerOf(controller);
  return PlayerInputManager::autoLockOn(player) != PlayerInputManager::inversesLockOn(player);
}

bool isPaused() { return engine::time::scale() == 0; }

// Turns along the straight line between both directions instead of the circle, so that wide turns
// start and end slowly.
float turnStraight(float from, float to, float share) {
  float half = engine::turnBetween(from, to) / 2 * engine::degreesToRadians;
  share = std::clamp(share, 0.f, 1.f);
  float turned = std::atan2(share * std::sin(half), 1 - share + share * std::cos(half));
  return from + 2 * turned * engine::radiansToDegrees;
}

void unmark(const Ref<Creature>& target) {
  if (Ref<Mob> mob = as<Mob>(target)) mob->UpdateTargetProperties(false, 0);
}

}  // namespace

void Controller::Rotate(Vec2 direction) {
  if (direction == Vec2{} || !canRotate) return;
  auto ai = dynamic_cast<AIController*>(this);
  if (ai && ai->_ai && ai->_ai->canTurn) return;
  if (isPaused() || !canMove) return;
  requiredRotateAngle = direction.angle();
  RotateActivate(1);
}

void Controller::RotateTo(Vec3 position) {
  if (isPaused() || !canMove) return;
  direction = (position - object().position()).unit();
  requiredRotateAngle = Vec2(direction).angle();
  RotateActivate(1);
}

void Controller::RotateToForced(Vec3 position) {
  direction = (position - object().position()).unit();
  requiredRotateAngle = Vec2(direction).angle();
  object().angle(requiredRotateAngle);
}

void Controller::RotateActivate(float speedMod) {
  if (!canRotate) return;
  float share = engine::time::delta() * staing * speed_rotate * speedMod;
  object().angle(turnStraight(object().angle(), requiredRotateAngle, share));
}

void Controller::RotateToTarget(bool rotate) {
  if (isPaused() || !canMove) return;
  if (dynamic_cast<PlayerController*>(this) && locksOn(*this)) SetTarget({});
  if (rotate && target) RotateTo(target->position());
}

void Controller::SetTarget(Vec2 offset) {
  if (!_creature->alive) {
    playerTarget = nullptr;
    target = nullptr;
    return;
  }
  float radius = slots::lockRange(*this) * 1.2f;
  if (Ref<GameManager> run = GameManager::Instance;
      run && run->BossArena && run->location != Locations::tutorial)
    radius *= 2;

  Vec3 from = object().position() + Vec3(offset);
  colls = engine::physics::inCircle(from, radius, targets);
  minRange = 9999;
  target = nullptr;
  for (const Ref<engine::Collider>& coll : colls) {
    Ref<Creature> other = coll->get<Creature>();
    if (!other || !other->lockAsTarget || other->faction == _creature->faction) continue;
    Vec3 place = other->object().position();
    float range = (place - from).squaredLength();
    if (range >= minRange || ObstacleToTarget(place, true)) continue;
    minRange = range;
    target = &other->object();
  }

  unmark(playerTarget);
  if (!locksOn(*this) && !PlayerInputManager::autoLockOn(playerOf(*this))) target = nullptr;
  if (object().tag != "Player") return;
  playerTarget = target ? target->get<Creature>() : nullptr;
  if (Ref<Mob> mob = as<Mob>(playerTarget))
    mob->UpdateTargetProperties(
        true, Creature::CanReceiveTorchSuppress(playerTarget) ? _creature->torch : 0);
}

void Controller::UpdTarget(Vec2 offset) {
  if (playerTarget && locksOn(*this)) {
    unmark(playerTarget);
    playerTarget = nullptr;
  }
  SetTarget(offset);
}
