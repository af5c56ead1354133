/*
 * Moves a spider between waypoints and hand-to-hand fighting, with leaps that take it out of both.
 * Each physics step first finishes a leap or a hiding in progress, then picks a target and acts by
 * curState, which ChangeState() redraws when nextStateTimer runs out. Blows are animation triggers
 * that share nextAttack as their pause, while jumps, dashes and hiding have timers of their own.
 * Below 65 percent health it enters a harder second phase that begins with a long spell of close
 * fighting.
 */
#include "game/monsters/masters/boss_spider.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/masters/masters.h"
#include "game/monsters/mob.h"

COMPONENT(Waypoints, neighbours)
COMPONENT(BossAI_M_GiantSpider, waypoints, prevWaypoint, currentWaypoint, archPoint, legs,
          jumpCurve, attackTriggers, webPositions, webPositionsMini, webTemplate,
          sfx_hitGroundSound, sfx_fallSound, sfx_webArrow, sfx_spawnWeb, sfx_secondPhaseScream,
          curState, prevState, nextStateTimer, secondPhase, jumpHideState, AttackEvent_Dist,
          JumpToWaypoint_Start, SpawnWeb, SpawnWebMini, SpawnDust, SpawnDustAll,
          PlaySFX_SecondPhaseScream, PlaySFX_SpawnWeb, TurnAbout)

using brain::byChance, brain::randomTimeFromNow;
using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

Ref<Waypoints> Waypoints::GetNextWaypoint() const {
  // An empty result is allowed: physicsStep() then draws a new point from the whole lair.
  return neighbours.empty() ? Ref<Waypoints>() : engine::random().pick(neighbours);
}

BossAI_M_GiantSpider::BossAI_M_GiantSpider() = default;

BossAI_M_GiantSpider::~BossAI_M_GiantSpider() = default;

void BossAI_M_GiantSpider::started() {
  Start();
  staing = 1;
  FightStarted = true;
  Initialize();
  mob = get<Mob>();
  masters::engageHero(*this);
  nextAttack = nowSeconds() + 3;
  nextJumpTimer = nowSeconds() + 10;
  // Collected once, since a leap switches all of these off and on again.
  allColliders = object().getAllInChildren<engine::Collider>();
  anim->set("SecondPhase", false);
  show::menuSound(mob->SeeTargetSound);
}

// --- What it does next ---

float BossAI_M_GiantSpider::degreesTo(Vec2 point) const {
  const Vec2 way = point - Vec2(object().position());
  // The arguments are in this order to make the left side positive, as Sight expects.
  return way == Vec2{} ? 0 : engine::turnBetween(object().angle(), way.angle());
}

void BossAI_M_GiantSpider::physicsStep() {
  if (!NetConfirm()) return;
  const float facing = object().angle();
  FixedUpdateTick();
  object().angle(facing);  // it turns by its own rules, otherwise nobody could get behind it
  if (!tickCreature()) return;
  // A leap owns the position until it ends, so neither targets nor states are looked at meanwhile.
  if (jumpToWaypoint && currentWaypoint) return fly();
  if (jumpHideState) {
    if (nowSeconds() > jumpHideTimer) JumpAndHideFinish();
    return;
  }
  CheckOtherTargets();
  if (tryFollowing()) return;
  if (!_target) return ResetVelocity();
  const Vec2 prey = _target->position();
  Sight sight{prey, brain::squaredDistanceTo(*this, prey), degreesTo(prey)};
  if (!currentWaypoint && !waypoints.empty()) currentWaypoint = engine::random().pick(waypoints);
  if (nowSeconds() > nextStateTimer) ChangeState();
  // MoveToWaypoint() uses currentWaypoint unchecked, so without one the spider may only fight hand
  // to hand.
  if (!currentWaypoint) curState = States::AttackMelee;

  if (!canMove || staing <= 0) {
    showTurn(0);
    // JumpAndHideFinish() leaves the body static, and a static body has no velocity to reset.
    if (rigid->kind() != engine::Body::Kind::Static) ResetVelocity();
  } else if (curState == States::AttackMelee) {
    if (fightHandToHand(sight)) return;
    showTurn(sight.degrees);
  } else if (curState == States::_end) {
    showTurn(0);
  } else {
    MoveToWaypoint(sight);
    if (curState != States::MoveArena_lookWaypoint) {
      // MoveToWaypoint() has already chosen its blow by the angle to the target. Only now may the
      // angle be replaced by the one to the waypoint, for the turning animation. The waypoint is
      // checked again because the spider may just have reached one without neighbours.
      RotateToTarget(forwardDirection, 1);
    } else if (currentWaypoint) {
      const Vec2 point = currentWaypoint->object().position();
      RotateToPoint(point, forwardDirection, true, false);
      sight.degrees = degreesTo(point);
    }
    showTurn(sight.degrees);
  }
  // A speed of 2.5 or more shows as a full run, 1.25 as half.
  const float pace = _ai ? std::min(_ai->velocity().length() / 2.5f, 1.f) : 0;
  anim->ease("Move_F", pace, 0.05f, engine::time::step());
  anim->set("Move", pace > 0.05f);
}

void BossAI_M_GiantSpider::showTurn(float degrees) {
  // 45 degrees already give the full turning animation. 20 degrees give 0.44, and 3 degrees give
  // 0.07, which is shown as 0 to keep the legs from twitching.
  const float turn = std::clamp(degrees / 45, -1.f, 1.f);
  anim->ease("Rotation", std::abs(turn) < 0.1f ? 0 : turn, 0.1f, engine::time::step());
}

void BossAI_M_GiantSpider::ChangeState() {
  // Checked only when a state runs out, so the second phase can start some seconds after health
  // has dropped below the limit.
  if (_creature->HP_persent() < 65 && !secondPhase) return enterSecondPhase();
  States drawn;
  // Neither the current state nor the one before it is drawn. After MoveArena_lookWaypoint and
  // then AttackMelee, one of the other two follows.
  do drawn = States(engine::random().range(0, 4));
  while (drawn == curState || drawn == prevState);
  prevState = std::exchange(curState, drawn);
  nextStateTimer = randomTimeFromNow(4, 7);
}

void BossAI_M_GiantSpider::enterSecondPhase() {
  // At a depth of 10, the body and each leg trigger deal 5 more damage.
  const float harder = 0.5f * float(FileBasedPrefs::GetInt(keys::curDeep, 1));
  _creature->attackDamage += harder;
  mob->Armor += 125;
  for (const Ref<TrapSpikesTrigger>& leg : attackTriggers)
    if (leg) leg->damage += harder;
  speed_mod = 1.65f;
  speed_rotate += 7;
  secondPhase = true;
  anim->set("SecondPhase", true);
  nextJumpAndHide = randomTimeFromNow(10, 14);
  curState = States::AttackMelee;
  // Holds it in close fighting for 100 seconds. After that, states are drawn as before.
  nextStateTimer = nowSeconds() + 100;
  anim->trigger("StartSecondPhase");
}

// --- Close to its prey ---

bool BossAI_M_GiantSpider::fightHandToHand(const Sight& sight) {
  if (secondPhase && nowSeconds() > nextJumpAndHide) {
    JumpAndHide();
    return true;
  }
  const float distance = sight.distance, off = std::abs(sight.degrees);
  const bool isReady = nowSeconds() > nextAttack;
  // Needs no isReady, so a target behind its back cannot use the pause between blows to stay
  // there. The turn itself then starts a new pause of 3 seconds.
  if (distance < 8 && off > 150) {
    Rotate180();
  } else if (distance < 6 && off > 80 && off < 150 && isReady) {
    // The limits here are squared distances: 6 is about 2.4 units.
    Attack360();
  } else if (distance > 4 && distance < 12 && off < 55 && isReady && byChance(0.2f)) {
    Attack_Melee_F_TwoLegs();
  } else if (distance < 4 && off < 45 && isReady) {
    Attack_Melee_F();
  } else {
    // Near its prey it steps sideways while turning towards it, which together makes it circle.
    distance > 6 ? MoveTo(sight.prey) : walkAside();
    RotateToTarget(forwardDirection, 1);
  }
  return false;
}

// The spider looks down, so left and right are swapped.
Vec2 BossAI_M_GiantSpider::directionTo(GlobalDirection side) const {
  const Vec2 right = brain::left(*this);
  switch (side) {
    case GlobalDirection::Right:
      return right;
    case GlobalDirection::Left:
      return -right;
    case GlobalDirection::Down:
      return -object().forward();
    case GlobalDirection::Up:
      break;
  }
  return {};
}

void BossAI_M_GiantSpider::walkAside() {
  using D = GlobalDirection;
  const Vec2 here = object().position();
  if (nowSeconds() > changeDirectionTimer) {
    changeDirectionTimer = nowSeconds() + 5;
    D side = D::Right;
    if (ObstacleToTarget(here + directionTo(D::Right) * 3.5f, true))
      side = ObstacleToTarget(here + directionTo(D::Left) * 3.5f, true) ? D::Down : D::Left;
    // A dash takes the place of the new direction. Afterwards it walks on in the old one until the
    // next choice, five seconds later.
    if (!TryDush(side)) moveDirection = side;
  }
  if (moveDirection != D::Up) MoveTo(here + directionTo(moveDirection));
}

bool BossAI_M_GiantSpider::TryDush(GlobalDirection side) {
  using D = GlobalDirection;
  if (nowSeconds() < nextDushTimer) return false;
  const Vec2 landing = Vec2(object().position()) + directionTo(side) * 4.2f;
  // Both the way and a circle around the landing must be free, or the large body would end up in a
  // wall.
  if (ObstacleToTarget(landing, true) ||
      !engine::physics::inCircle(landing, 2, obstaclesLayer).empty())
    return false;
  anim->trigger(side == D::Left ? "dush_left" : side == D::Down ? "dush_back" : "dush_right");
  nextDushTimer = nowSeconds() + 3.5f;
  return true;
}

// --- On its way ---

void BossAI_M_GiantSpider::MoveToWaypoint(const Sight& sight) {
  if (byChance(0.05f) && nowSeconds() > nextJumpTimer) {
    JumpToWaypoint();
    nextJumpTimer = nowSeconds() + 15;
    return;
  }
  if (!secondPhase) {
    constexpr float pace[] = {1.8f, 1.5f, 0.8f, 1.3f};
    // curState serves as the index, so it must not be _end here. physicsStep() sees to that. In
    // the second phase the faster speed_mod from enterSecondPhase() stays.
    speed_mod = pace[int(curState)];
    anim->set("moveSpeed", speed_mod);
  }
  const Vec2 point = currentWaypoint->object().position();
  MoveTo(point);
  if (brain::squaredDistanceTo(*this, point) < 4) {
    // From a first point A it goes to a neighbour B, then back to A because prevWaypoint is still
    // A, and from there to a neighbour drawn anew.
    if (prevWaypoint && prevWaypoint != currentWaypoint) {
      currentWaypoint = prevWaypoint;
    } else {
      prevWaypoint = currentWaypoint;
      currentWaypoint = currentWaypoint->GetNextWaypoint();
    }
  }
  // The blow is chosen by where the target was at the start of this step, and walking goes on
  // regardless. Exact border values such as 8 or 12 match no blow.
  const float distance = sight.distance, off = std::abs(sight.degrees);
  if (off >= 45 || nowSeconds() <= nextAttack) return;
  if (distance > 12 && off < 25)
    AttackDist_Web();
  else if (distance > 8 && distance < 12 && hasRoomToLeap())
    Attack_Jump();
  else if (distance > 5 && distance < 8)
    Attack_Melee_F_TwoLegs();
  else if (distance < 5)
    Attack_Melee_F();
}

// Otherwise, it would keep leaping on the spot at the edge of a wall.
bool BossAI_M_GiantSpider::hasRoomToLeap() const {
  // Its own collider is pushed one unit ahead to look for walls. Without a circle collider, the
  // way counts as free.
  const auto body = get<engine::CircleCollider>();
  return !body || !engine::physics::castSelf(*body, object().forward(), 1, obstaclesLayer,
                                             engine::physics::Triggers::Skip);
}

void BossAI_M_GiantSpider::JumpToWaypoint() {
  for (int tries = 0; tries < 30; ++tries) {
    currentWaypoint = engine::random().pick(waypoints);
    // Points nearer than about 5.5 units are not worth a leap. If 30 draws find none farther away,
    // it just walks to a random point.
    if (brain::squaredDistanceTo(*this, currentWaypoint->object().position()) < 30) continue;
    return strike("JumpToWaypoint", 6);
  }
  currentWaypoint = engine::random().pick(waypoints);
}

void BossAI_M_GiantSpider::JumpToWaypoint_Start() {
  if (!NetConfirm()) return;
  jumpToWaypoint = true;
  // Holds the time of the start, not a fraction. fly() measures from it.
  jumpToWaypointProgress = nowSeconds();
  // Without colliders it can pass over walls and creatures. fly() switches them on again after
  // landing.
  for (const Ref<engine::Collider>& collider : allColliders)
    if (collider) collider->setEnabled(false);
}

void BossAI_M_GiantSpider::fly() {
  const float time = nowSeconds() - jumpToWaypointProgress;
  const Vec2 here = object().position(), way = Vec2(currentWaypoint->object().position()) - here;
  // The curve's share is taken from the way still left, not from the whole way, so it arrives
  // early. Shares of 0.1 and then 0.2 bring it 0.28 of the way. At the end the share is 1, which
  // puts it exactly on the point.
  object().position(here + way * std::clamp(jumpCurve.at(time), 0.f, 1.f));
  RotateToTarget(forwardDirection, 1);
  if (time < jumpToWP_time) return;
  jumpToWaypoint = false;
  for (const Ref<engine::Collider>& collider : allColliders)
    if (collider) collider->setEnabled(true);
}

// --- From above ---

void BossAI_M_GiantSpider::JumpAndHide() {
  if (!_target) return;
  jumpHideTimer = nowSeconds() + 3;
  jumpHideState = true;
  // A landing trigger left over from last time would bring it down at once.
  anim->resetTrigger("jumpAndHideFinish");
  anim->trigger("jumpAndHide");
}

void BossAI_M_GiantSpider::JumpAndHideFinish() {
  // It comes down where the target is now, not where it was at the jump, so running in those three
  // seconds matters only at the end. If the target is gone, it lands where it is.
  if (_target) object().position(_target->position());
  rigid->kind(engine::Body::Kind::Static);
  if (_ai) _ai->canMove = false;
  anim->trigger("jumpAndHideFinish");
  jumpHideTimer = 0;
  jumpHideState = false;
  nextJumpAndHide =
      _creature->HP_persent() < 15 ? randomTimeFromNow(2, 6) : randomTimeFromNow(10, 14);
  RemoveArrowsFromBody();
}

// --- Its blows ---

void BossAI_M_GiantSpider::strike(const char* trigger, float pause) {
  anim->trigger(trigger);
  nextAttack = nowSeconds() + pause;
}

void BossAI_M_GiantSpider::AttackDist_Web() { strike("AttackDist_web_F", 4); }

void BossAI_M_GiantSpider::Attack_Jump() {
  strike("Attack_F_jump1", 1);
  // Keeps its eyes on the target for the next four seconds instead of turning to a waypoint after
  // the leap.
  curState = States::MoveArena_lookTarget;
  nextStateTimer = nowSeconds() + 4;
}

void BossAI_M_GiantSpider::Rotate180() { strike("Rotate180", 3); }

void BossAI_M_GiantSpider::Attack360() {
  // OnGetDamage() can call this at any moment, so the pause is checked here too.
  if (nowSeconds() > nextAttack) strike("Attack360", 6);
}

void BossAI_M_GiantSpider::OnGetDamage() {
  if (_target && brain::squaredDistanceTo(*this, _target->position()) < 6 && byChance(0.1f))
    Attack360();
}

void BossAI_M_GiantSpider::Attack_Melee_F_TwoLegs() {
  // This trigger starts no pause, so nextAttack stays as it was.
  if (secondPhase && byChance(0.4f)) return anim->trigger("Attack_SpawnWeb");
  // In the second phase, after the 40% for the web, this leaves 39% for TwoLegs2 and 21% for
  // TwoLegs. Before it, 20% and 80%.
  strike(byChance(secondPhase ? 0.65f : 0.2f) ? "Attack_F_TwoLegs2" : "Attack_F_TwoLegs", 4);
}

void BossAI_M_GiantSpider::Attack_Melee_F() {
  // The second phase gives 50% leg2 and 25% for each of the others. The first gives 20% and 40%
  // each.
  if (byChance(secondPhase ? 0.5f : 0.2f)) return strike("Attack_F_leg2", 2);
  strike(byChance(0.5f) ? "Attack_F_head" : "Attack_F_leg1", 2);
}
