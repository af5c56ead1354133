#include "game/monsters/bosses/boss_monk.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/show.h"
#include "game/heroes/character.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/masters/boss_duel.h"
#include "game/monsters/masters/masters.h"
#include "game/monsters/mob.h"
#include "game/monsters/wind_up.h"

COMPONENT(BossAI_M_SunMonk, secondPhase_projectileTemplate, secondPhase_headFlameGo,
          secondPhase_powerDamageZoneGo, secondPhase_flamePointTemplate,
          secondPhase_slowFireballTemplate, onStopHealTemplate, bodyPart_body, bodyPart_head,
          bodyPart_leftArm, bodyPart_rightArm, sprite_body_secondPhase, sprite_head_secondPhase,
          sprite_arms_secondPhase, SFX_AltHitSounds, SFX_DashSound, attackRangeClose,
          attackRangeLong, retreatDistance, dashMinDistance, dashMaxDistance, accelerationSpeed,
          directionChangeSpeed, healThresholds, AnnounceRush, MoveToTarget, SpawnProjectiles,
          SpawnProjectileSlowFireball, SpawnFlamePoints, SunMonkHeal, ActivateSecondPhase)

using brain::byChance, brain::randomTimeFromNow;
using engine::Vec2;
using engine::time::nowSeconds;

BossAI_M_SunMonk::BossAI_M_SunMonk() = default;

BossAI_M_SunMonk::~BossAI_M_SunMonk() = default;

void BossAI_M_SunMonk::started() {
  Start();
  lastFixedPosition = object().position();
  if (NetConfirm()) {
    Initialize();
    nextSpawn = nowSeconds() + 15;
  }
  if (EnsureAnim()) {
    anim->set("animSpeed", animSpeed);
    anim->layerWeight(1, 0);  // the layer for moving while he burns
  }
  staing = 1;
  mob = get<Mob>();
  if (!isHero) masters::engageHero(*this);
  StartFight();
  const float size = object().localScale().x;
  for (float* reach :
       {&attackRangeClose, &attackRangeLong, &retreatDistance, &dashMinDistance, &dashMaxDistance})
    *reach *= size;
  nextDash = randomTimeFromNow(2, 4);
}

// In other players' games, a stun can interrupt the animation that would set him on fire.
void BossAI_M_SunMonk::frame() {
  BossAI::frame();
  if (!burns_ && !NetConfirm() && secondPhase_headFlameGo && secondPhase_headFlameGo->isActive())
    ActivateSecondPhase();
}

// --- The fight ---

void BossAI_M_SunMonk::physicsStep() {
  if (!FightStarted || !tickCreature()) return;
  CheckOtherTargets();
  if (tryFollowing()) return;
  const Vec2 here = object().position();
  // Its speed, whatever moves it.
  const Vec2 moved = (here - std::exchange(lastFixedPosition, here)) / engine::time::step();
  if (!_target) {
    brain::halt(*this);
    return showMove({}, moved);
  }
  CheckHealThreshold();
  UpdateLineOfSight();
  const Vec2 prey = _target->position();
  angle = brain::angleTo(*this, prey);
  showMove(prey - here, moved);
  if (staing == 0) ResetVelocity();
  if (!canAct()) return;
  const float distance = brain::squaredDistanceTo(*this, prey);
  if (!hasDirectLineOfSight) return UseAIPathfinding(prey, distance);
  RotateToTarget(GlobalDirection::Right, 1);
  fight(distance);
}

void BossAI_M_SunMonk::fight(float distance) {
  if (tryChangePhase()) return;
  if (nowSeconds() > nextDash && distance > dashMinDistance * dashMinDistance &&
      distance < dashMaxDistance * dashMaxDistance)
    return PerformDash();
  if (tryStrike(distance)) return;
  if (nowSeconds() < nextAttack) {
    HandleTacticalMovement(distance);
  } else if (distance > attackRangeLong * attackRangeLong) {
    if (_ai) _ai->canMove = false;
    targetVelocity = Vec2(_target->position() - object().position()).unit() * 2.5f;
  } else {
    HandleCirclingMovement(distance);
  }
  ApplySmoothVelocity();
}

// Starts his second phase, some time after the last heal. Returns whether his turn is over.
bool BossAI_M_SunMonk::tryChangePhase() {
  if (secondPhaseActivated && !burns_ && nowSeconds() > kindlesAt_) ActivateSecondPhase();
  if (isHero || secondPhaseActivated || _creature->HP_persent() >= 70) return false;
  if (nowSeconds() < healCooldown) {
    healCooldown = std::min(healCooldown, nowSeconds() + 4);
    return true;
  }
  anim->trigger("t_SecondPhaseActivate");
  nextAttack = nowSeconds() + 6;
  secondPhaseActivated = true;
  kindlesAt_ = nowSeconds() + 0.5f;
  PushEnemies();
  show::menuSound(_creature->ShieldHit);
  return true;
}

bool BossAI_M_SunMonk::tryStrike(float distance) {
  if (nowSeconds() <= nextAttack || angle >= 40) return false;
  if (distance < attackRangeClose * attackRangeClose) {
    Attack(byChance(0.5f) ? "t_SunPower_1" : byChance(0.5f) ? "t_Attack_1" : "t_Attack_2");
  } else if (distance >= attackRangeLong * attackRangeLong) {
    return false;
  } else if (secondPhaseActivated && byChance(0.5f) && nowSeconds() > slowFireballTimer) {
    Attack("t_DistShootSlow");
    slowFireballTimer = randomTimeFromNow(4.5f, 10);
    PlayBowSFX();
  } else if (byChance(0.5f)) {
    Attack("t_DistShoot_1");
    if (secondPhaseActivated) show::sound(object().position(), _creature->MagicCastSounds);
  } else {
    Attack(byChance(0.5f) ? "t_Attack_Long_2" : "t_Attack_Long_1");
  }
  return true;
}

void BossAI_M_SunMonk::Attack(const char* trigger) {
  ResetParry();
  aimAt(_target->position());
  nextAttack = secondPhaseActivated && byChance(0.5f) ? randomTimeFromNow(1.4f, 2.6f)
                                                      : randomTimeFromNow(1.8f, 3.6f);
  anim->trigger(trigger);
  rest();
}

// --- His dashes ---

// Aims the next dash at the place, or as far towards it as he can get.
void BossAI_M_SunMonk::aimAt(Vec2 place) {
  const float most = engine::random().range(5.f, 8.f) * (secondPhaseActivated ? 1.5f : 1);
  const Vec2 here = object().position(), way = place - here;
  savedTargetPosition = here + way.unit() * std::min(way.length(), most);
}

void BossAI_M_SunMonk::PerformDash() {
  const Vec2 here = object().position(), way = Vec2(_target->position()) - here, ahead = way.unit();
  const float share = engine::random().range(0.5f, 0.7f), aside = engine::random().range(-4.f, 4.f);
  aimAt(here + way * share + Vec2{-ahead.y, ahead.x} * aside);
  anim->trigger("t_Dash");
  nextDash = randomTimeFromNow(4, 6);
  rest();
}

// Shows where he will strike. Other games do not know his target, and take the hero whom he faces.
void BossAI_M_SunMonk::AnnounceRush() {
  Vec2 prey = savedTargetPosition;
  if (!NetConfirm()) {
    float least = 180;
    for (const auto& hero : GameManager::Instance->playerList)
      if (hero && brain::angleTo(*this, hero->object().position()) < least) {
        prey = hero->object().position();
        least = brain::angleTo(*this, prey);
      }
  }
  RotateToPoint(prey, GlobalDirection::Right, false, true);
  const float way = distance(prey, Vec2(object().position()));
  get<WindUp>()->AnnounceFront(way - _creature->attackDistance);
}

void BossAI_M_SunMonk::MoveToTarget(float timer) {
  constexpr float least = 1.5f;
  if (!NetConfirm()) return show::sound(object().position(), SFX_DashSound);
  if (!HasTarget()) return;
  const Vec2 here = object().position();
  if (distance(here, savedTargetPosition) < least) return;
  const Vec2 goal = savedTargetPosition - object().forward();
  start(MoveToTargetCoroutine(timer, goal));
  show::sound(here, SFX_DashSound);
}

engine::Routine BossAI_M_SunMonk::MoveToTargetCoroutine(float timer, Vec2 goal) {
  const Vec2 begin = object().position();
  for (float elapsed = 0; elapsed < timer;) {
    elapsed += engine::time::delta();
    RotateToPoint(goal, GlobalDirection::Right, true, true);
    const Vec2 here = object().position(), next = lerp(begin, goal, elapsed / timer),
               way = next - here;
    const auto hit =
        engine::physics::castCircle(here, 0.3f, way.unit(), way.length(), obstaclesLayer);
    if (hit) {
      if (hit.distance > 0.1f) object().position(here + way.unit() * (hit.distance - 0.1f));
      co_return;
    }
    object().position(next);
    co_await engine::nextGameFrame();
  }
}

// --- How he moves ---

void BossAI_M_SunMonk::rest() { currentVelocity = targetVelocity = {}; }

void BossAI_M_SunMonk::UseAIPathfinding(Vec2 target, float distance) {
  rest();
  if (!_ai) return;
  _ai->canMove = _ai->canTurn = true;
  MoveMain(target, distance, true);
}

void BossAI_M_SunMonk::UpdateLineOfSight() {
  if (nowSeconds() - lastVisibilityCheckTime < visibilityCheckInterval) return;
  lastVisibilityCheckTime = nowSeconds();
  hasDirectLineOfSight = !_target || !ObstacleToTarget(_target->position(), true, false);
}

void BossAI_M_SunMonk::HandleTacticalMovement(float distance) {
  if (_ai) _ai->canMove = false;
  const float near = 0.7f * retreatDistance;
  if (distance < near * near && nowSeconds() > nextRetreat &&
      !CheckObstacle(GlobalDirection::Down, retreatDistance)) {
    nextRetreat = randomTimeFromNow(5, 8);
    targetVelocity = -object().forward() * 1.8f;
    return;
  }
  SelectSideDirection();
  targetVelocity = GetMoveDirection(sideMove).unit() *
                   engine::lerp(2.2f, 1.5f, (nextAttack - nowSeconds()) * 0.5f);
}

void BossAI_M_SunMonk::HandleCirclingMovement(float distance) {
  if (_ai) _ai->canMove = false;
  SelectSideDirection();
  const float far = engine::inverseLerp(attackRangeClose, attackRangeLong, std::sqrt(distance));
  targetVelocity = GetMoveDirection(sideMove).unit() * (2 + 0.8f * far);
}

void BossAI_M_SunMonk::SelectSideDirection() {
  using D = GlobalDirection;
  if (nowSeconds() <= nextSideMove && sideMove != D::Up) return;
  const D one = byChance(0.5f) ? D::Right : D::Left, other = one == D::Right ? D::Left : D::Right;
  sideMove = !CheckObstacle(one, 1.5f) ? one : !CheckObstacle(other, 1.5f) ? other : D::Down;
  nextSideMove = randomTimeFromNow(1.2f, 2.2f);
}

Vec2 BossAI_M_SunMonk::GetMoveDirection(GlobalDirection dir) {
  const Vec2 left = brain::left(*this);
  if (dir == GlobalDirection::Left) return -left;
  if (dir == GlobalDirection::Down && !CheckObstacle(dir, 2)) return -object().forward();
  return left;
}

bool BossAI_M_SunMonk::CheckObstacle(GlobalDirection direction, float distance) {
  constexpr float degrees[] = {0, 90, 180, -90};  // from his front
  return bool(engine::physics::ray(object().position(),
                                   object().forward().turned(degrees[int(direction)]), distance,
                                   obstaclesLayer));
}

void BossAI_M_SunMonk::ApplySmoothVelocity() {
  if (!rigid || rigid->kind() == engine::Body::Kind::Static) return;
  const auto approach = [this](float rate) {
    currentVelocity = lerp(currentVelocity, targetVelocity, engine::time::step() * rate);
  };
  approach(accelerationSpeed);
  if (dot(targetVelocity, currentVelocity) < 0) approach(directionChangeSpeed);
  rigid->velocity(CheckAndAdjustVelocity(currentVelocity));
}

// Makes him slide along walls.
Vec2 BossAI_M_SunMonk::CheckAndAdjustVelocity(Vec2 velocity) {
  if (velocity.squaredLength() < 0.01f) return velocity;
  const float reach = velocity.length() * engine::time::step() * 2;
  const Vec2 here = object().position();
  const auto wall = engine::physics::ray(here, velocity.unit(), reach, obstaclesLayer);
  if (!wall) return velocity;
  Vec2 along = Vec2{-wall.normal.y, wall.normal.x}.unit();
  if (dot(along, velocity) < 0) along = -along;
  if (engine::physics::ray(here, along, reach, obstaclesLayer)) return {};
  return along * (velocity.length() * 0.7f);
}

void BossAI_M_SunMonk::showMove(Vec2 targetDir, Vec2 inferredVelocity) {
  Vec2 velocity = rigid ? rigid->velocity() : Vec2{};
  if (velocity.squaredLength() < 0.01f) velocity = inferredVelocity;
  if (velocity.squaredLength() > 0.01f) {
    const Vec2 pace = velocity.turned(-object().angle()).unit();
    return duel::showPace(*this, pace.x, pace.y);
  }
  const float turning = cross(targetDir, object().forward()) >= 0 ? 1 : -1;
  duel::showPace(*this, 0, angle <= 30 || targetDir == Vec2{} ? 0 : turning);
}
