// AIController: movements during a fight.
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/physics/path.h"
#include "engine/scene/scene_object.h"
#include "game/combat/creature/creature.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/ai/ai_controller.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/bosses/boss_ai.h"

using engine::Vec2;

// --- Careful fighters dance between their blows ---

namespace {

Vec2 tacticalDirection(const AIController& ai) {
  using enum AIController::MOVE_DIRECTIONS;
  const Vec2 front = ai.object().forward(), left = brain::left(ai);
  switch (ai.lastTackticsDirection) {
    case FORWARD:
      return front;
    case BACKWARD:
      return -front;
    case LEFT:
      return left;
    case RIGHT:
      return -left;
    default:
      return {};
  }
}

}  // namespace

bool AIController::CheckWarriorTacktics(Vec2 /*target*/, float distance, float /*angle*/) {
  battleTacticsActive = false;
  if (!HasBehavior(BEHAVIORS::CAREFUL) || speed_move == 0 || !HasTarget() || !trigger ||
      dynamic_cast<BossAI*>(this))
    return false;
  const float now = engine::time::nowSeconds();
  if (now >= changeDirTimer && (distance >= 8 || now >= nextAttack)) return false;
  if (now > changeDirTimer) {
    lastTackticsDirection = MOVE_DIRECTIONS(engine::random().range(2, 5));
    changeDirTimer = now + engine::random().range(0.8f, 2.f);
  }
  battleTacticsActive = true;
  if (const Vec2 step = tacticalDirection(*this); step != Vec2{})
    MoveTo(Vec2(object().position()) + step);
  return true;
}

// --- Archers keep their distance ---

namespace {

bool isArcher(const AIController& ai) {
  const bool empty = ai.HasBehavior(BEHAVIORS::COMBAT_DISTANCE_LIMIT) && ai.arrowsLimit < 1;
  return ai.NeedsWallsForRangedLos() && !empty && !ai.HasBehavior(BEHAVIORS::COMBAT_MELEE) &&
         !ai.HasBehavior(BEHAVIORS::COMBAT_PIKEMAN) &&
         !ai.HasBehavior(BEHAVIORS::ATTACK_ANY_DIRECTION) && !dynamic_cast<const BossAI*>(&ai);
}

// Returns the squared distance within which it stops and shoots.
float shootingZone(const AIController& ai) {
  const float sight = ai.trigger->radius();
  return 0.7f * sight * sight;
}

void forgetStep(AIController& ai) {
  ai.lastArcherTacticsDirection = {};
  ai.archerTacticsSideMove = false;
}

// Reacts when the target enters or leaves the zone.
void watchZone(AIController& ai, float distance, float zone) {
  const bool inside = distance < zone;
  if (inside && !ai.wasInArcherTacticsZone) {
    ai.lastArcherTacticsTime = engine::time::nowSeconds();
    forgetStep(ai);
    brain::halt(ai);  // it stops to shoot
  } else if (distance > zone && ai.wasInArcherTacticsZone) {
    forgetStep(ai);
  }
  ai.wasInArcherTacticsZone = inside;
}

bool isFree(AIController& ai, Vec2 step) {
  return brain::sees(ai, Vec2(ai.object().position()) + step);
}

// Returns a direction: back, or sometimes sideways. Zero if it is cornered.
Vec2 chooseStep(AIController& ai, Vec2 toTarget, float length) {
  const bool aside =
      engine::random().shareChance(ai.archerTacticsSideMoveChance) && !ai.archerTacticsSideMove;
  ai.archerTacticsSideMove = aside;
  if (aside) {
    Vec2 side{toTarget.y, -toTarget.x};
    if (engine::random().shareChance(0.5f)) side = -side;
    if (isFree(ai, side * length)) return side;
    if (isFree(ai, side * -length)) return -side;
    ai.archerTacticsSideMove = false;
  }
  return isFree(ai, toTarget * -length) ? -toTarget : Vec2{};
}

}  // namespace

bool brain::standsTooFar(const AIController& ai, float distance) {
  if (!ai.HasBehavior(BEHAVIORS::COMBAT_DISTANCE)) return distance > 3;
  return !isArcher(ai) && distance > shootingZone(ai);
}

bool AIController::CheckArcherTactics(Vec2 target, float distance, float angle) {
  if (speed_move == 0 || !_target || !trigger || !isArcher(*this)) return false;
  if (anyAddOn(*this, &AI_Tag::leadsPastEnemies)) return false;
  const float zone = shootingZone(*this);
  watchZone(*this, distance, zone);
  const bool possible = (battleTactics || forcedBattleTactics) && _ai && !_ai->canTurn;
  if (distance >= zone || !possible) {
    if (distance > zone) {
      lastArcherTacticsDirection = {};
      MoveTo(target);
    }
    return false;
  }

  const float length = GetArcherTacticsStep();
  Vec2 step = lastArcherTacticsDirection;
  if (engine::time::nowSeconds() - lastArcherTacticsTime < archerTacticsCooldown) {
    if (step == Vec2{} || !isFree(*this, step * length)) return false;
  } else {
    step = chooseStep(*this, (target - Vec2(object().position())).unit(), length);
    if (step == Vec2{}) return false;
    lastArcherTacticsDirection = step;
    lastArcherTacticsTime = engine::time::nowSeconds();
  }
  BeginArcherTacticsMovement(distance, angle);
  MoveTo(Vec2(object().position()) + step * length);
  return true;
}

float AIController::GetArcherTacticsStep() {
  if (!_ai) return 1;
  return std::max((strikeReach > 0 ? strikeReach : _ai->endDistance) + 0.35f, 1.f);
}

// Archers are slow while facing their target, and fast when turned away from a near one.
void AIController::BeginArcherTacticsMovement(float distance, float angle) {
  runSpeed = 1;
  if (run) {
    run = false;
    if (speed_mod > 1.1f) speed_mod = 1;
  }
  speed_battleTactics = angle <= 4     ? 0.55f
                        : angle <= 65  ? 0.6f
                        : distance < 4 ? 1.5f
                        : angle < 85   ? 0.8f
                                       : 1.f;
}

void AIController::UpdateDistanceSprint(float distSqr) {
  if (runAttack || (run && speed_mod > 1.1f)) return;
  if (distSqr > DistanceSprintEngageSqr && _creature->ST > SprintMinStamina)
    runSpeed = DistanceSprintSpeed;
  else if (distSqr < DistanceSprintDisengageSqr || _creature->ST <= SprintMinStamina)
    runSpeed = 1;
}
