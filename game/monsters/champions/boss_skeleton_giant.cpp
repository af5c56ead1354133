#include "game/monsters/champions/boss_skeleton_giant.h"

#include <array>

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/path.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/traps/trap_arrows.h"
#include "game/foundation/show.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/masters/boss_duel.h"
#include "game/monsters/mob.h"

COMPONENT(BossAI_H_SkeletonGiant, realSwordTransform, throwSwordTemplate, sfx_getSwordFromWall,
          bladeL, bladeR, defaultMat, fireMat, defaultArrowTemplate, fireArrowTemplate,
          flankSmoothTime, flankRefreshMin, flankRefreshMax, flankArrivalDist, animMoveSmoothTime,
          animMoveDeadZone, MultiArch, ThrowSword, GetSwordFromWall, FireSwords)

using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

BossAI_H_SkeletonGiant::BossAI_H_SkeletonGiant() = default;

BossAI_H_SkeletonGiant::~BossAI_H_SkeletonGiant() = default;

void BossAI_H_SkeletonGiant::started() {
  beginAsHero();
  anim->set("speedAttack", animSpeed);
  StartFight();
  updateBladeLooks();
}

void BossAI_H_SkeletonGiant::StartFight() {
  nextAttack = nowSeconds() + 2;
  nextAgr = nowSeconds() + 5;  // for its spikes
  fireSwordsTimer = nowSeconds();
  BossAI::StartFight();
}

void BossAI_H_SkeletonGiant::physicsStep() {
  if (!tickCreature()) return;
  // The thrown sword may have disappeared together with its victim.
  if (!throwedSwordTemp && realSwordTransform) realSwordTransform->setActive(true);
  CheckOtherTargets();
  if (tryFollowing()) return;
  if (_target && canAct()) {
    fight();
    UpdateAnimator();
  } else {
    brain::halt(*this);
    showMove({});
  }
}

void BossAI_H_SkeletonGiant::fight() {
  const Vec2 prey = _target->position();
  angle = brain::angleTo(*this, prey);
  if (nowSeconds() > obstDestTimer && ObstacleDestroyed()) {
    TriggerAttack(AttackKind::Fast2, 2.5f);
    return;
  }
  const bool blocked = ObstacleToTarget(prey, true);
  UpdateHpPhase();
  if (throwedSwordTemp) return HandleSwordChase(blocked);
  if (TryProcessFirePhase()) return;
  speed_mod = fireSwords ? 1.35f : 1;
  if (!blocked) RotateToTarget(GlobalDirection::Right, 1);
  const float distance = brain::squaredDistanceTo(*this, prey);
  if (!TryCombatAttack(distance, blocked)) HandleCombatMovement(distance, blocked);
}

// --- Its attacks ---

bool BossAI_H_SkeletonGiant::TriggerAttack(AttackKind attack, float cooldown) {
  constexpr const char* triggers[] = {"",
                                      "AttackLunge",
                                      "AttackThrow",
                                      "AttackArch",
                                      "AttackSpikes",
                                      "AttackScissors",
                                      "AttackFast1",
                                      "AttackFast2"};
  if (attack == AttackKind::None) return false;
  lastAttack = attack;
  if (cooldown > 0) nextAttack = nowSeconds() + cooldown;
  anim->trigger(triggers[int(attack)]);
  return true;
}

bool BossAI_H_SkeletonGiant::TryCombatAttack(float distance, bool isBlocked) {
  if (TrySpikesAttack(distance, isBlocked)) return true;
  if (isBlocked || nowSeconds() <= nextAttack) return false;
  if (angle < 30 && distance > 15) return TryRangedAttack();
  if (angle < 30 && distance > 6.5f) return TryMidRangeAttack(distance);
  return distance <= 6.5f && angle < 40 && TryMeleeAttack();
}

// Used against targets behind it, whatever its last attack was.
bool BossAI_H_SkeletonGiant::TrySpikesAttack(float distance, bool isBlocked) {
  if (isBlocked || fireSwords || angle <= 110 || distance >= 7 || nowSeconds() <= nextAgr)
    return false;
  nextAgr = nowSeconds() + (currentHpPhase == HpPhase::Enraged ? 5 : 7);
  return TriggerAttack(AttackKind::Spikes, 0);
}

bool BossAI_H_SkeletonGiant::TryRangedAttack() {
  const bool enraged = currentHpPhase == HpPhase::Enraged;
  if (!fireSwords && angle < 15 && !enraged) return TriggerAttack(AttackKind::Throw, 4);
  return TriggerAttack(AttackKind::Arch, enraged ? 3.4f : 4);
}

bool BossAI_H_SkeletonGiant::TryMidRangeAttack(float distance) {
  return distance >= 12 ? TriggerAttack(AttackKind::Arch, 3.5f * AttackCdMult())
                        : TriggerAttack(AttackKind::Lunge, 3 * AttackCdMult());
}

bool BossAI_H_SkeletonGiant::TryMeleeAttack() {
  return TriggerAttack(PickMeleeAttack(), 3 * AttackCdMult());
}

BossAI_H_SkeletonGiant::AttackKind BossAI_H_SkeletonGiant::PickMeleeAttack() const {
  constexpr std::array all{AttackKind::Scissors, AttackKind::Fast1, AttackKind::Fast2};
  AttackKind pick = engine::random().pick(all);
  for (int i = 0; i < 4 && pick == lastAttack; ++i) pick = engine::random().pick(all);
  return pick;
}

void BossAI_H_SkeletonGiant::MultiArch() {
  multiArch = _creature->HP_persent() < 70 ? 5 : 3;
  arrowGo = fireSwords ? fireArrowTemplate : defaultArrowTemplate;
  ArchEvent(1);
}

// --- Its burning blades ---

void BossAI_H_SkeletonGiant::UpdateHpPhase() {
  const float share = _creature->HP / _creature->HP_max();
  const HpPhase phase = share > 0.6f   ? HpPhase::Full
                        : share > 0.3f ? HpPhase::Wounded
                                       : HpPhase::Enraged;
  if (phase == HpPhase::Wounded && currentHpPhase != phase && !firePhaseTriggered && !fireSwords)
    fireToggleQueued = true;
  currentHpPhase = phase;
}

bool BossAI_H_SkeletonGiant::TryProcessFirePhase() {
  if (fireSwords && nowSeconds() > fireSwordsTimer) fireToggleQueued = true;
  if (!fireToggleQueued) return false;
  anim->trigger("FireSwords");
  return true;
}

void BossAI_H_SkeletonGiant::updateBladeLooks() {
  for (const Ref<engine::Sprite>& blade : {bladeL, bladeR}) {
    if (!blade) continue;
    blade->material = fireSwords ? fireMat : defaultMat;
    blade->colour = fireSwords ? engine::Colour{1, 0.5f, 0.5f, 1} : engine::Colour{};
    for (engine::SceneObject* flame : blade->object().children()) flame->setActive(fireSwords);
  }
}

void BossAI_H_SkeletonGiant::FireSwords() {
  constexpr float burnsFor = 15;
  fireToggleQueued = false;  // only here, because a stun may interrupt the animation
  fireSwords = !fireSwords;
  firePhaseTriggered |= fireSwords;
  updateBladeLooks();
  fireSwordsTimer = nowSeconds() + burnsFor;
  attackDamageMod = fireSwords ? 1.5f : 1;
  for (const Ref<TrapSpikesTrigger>& zone : damageZones) {
    if (!zone) continue;
    zone->damage = float(_creature->Damage()) * attackDamageMod;
    zone->damageType = fireSwords ? c::DamageTypes::Fire : c::DamageTypes::Phys_slash;
  }
  if (!fireSwords || !_target || brain::angleTo(*this, _target->position()) >= 35) return;
  multiArch = 5;
  arrowGo = fireArrowTemplate;
  ArchEvent(1);
}

// --- Its sword ---

void BossAI_H_SkeletonGiant::ThrowSword() {
  realSwordTransform->setActive(false);
  if (!NetConfirm()) return;
  swordChaseStart = nowSeconds();
  const Vec2 ahead = object().forward();
  throwedSwordTemp = engine::spawn(
      throwSwordTemplate, {Vec2(object().position()) + ahead, realSwordTransform->angle()});
  const auto sword = throwedSwordTemp->get<ArrowForTrap>();
  sword->InitDontRotate(ahead);
  sword->setThrower(*this, float(int(_creature->Damage()) * 5));
}

void BossAI_H_SkeletonGiant::HandleSwordChase(bool isBlocked) {
  constexpr float patience = 12;
  const Vec2 sword = throwedSwordTemp->position();
  angle = brain::angleTo(*this, sword);
  speed_mod = 1.5f;
  const float distance = brain::squaredDistanceTo(*this, sword);
  if (nowSeconds() - swordChaseStart > patience)
    GetSwordFromWall();
  else if (distance > 4)
    MoveMain(sword, distance, isBlocked);
  else if (angle > 10)
    RotateToPoint(sword, GlobalDirection::Right, true, false);
  else
    anim->trigger("GetSword");
}

void BossAI_H_SkeletonGiant::GetSwordFromWall() {
  show::sound(object().position(), sfx_getSwordFromWall);
  if (throwedSwordTemp) {
    if (const auto assets = AssetsContainerManager::Instance())
      show::effect(assets->particles_explosion_dust, throwedSwordTemp->position(), 3);
    engine::destroy(throwedSwordTemp);
  }
  realSwordTransform->setActive(true);
}

// --- How it moves ---

void BossAI_H_SkeletonGiant::HandleCombatMovement(float distance, bool isBlocked) {
  const bool waits = distance < 4 && nowSeconds() <= nextAttack;
  if (isBlocked && !waits) return MoveMain(_target->position(), distance, true);
  const Vec2 point = GetFlankMovePoint();
  MoveMain(point, brain::squaredDistanceTo(*this, point), isBlocked);
}

Vec2 BossAI_H_SkeletonGiant::GetFlankMovePoint() {
  if (!flankInitialized || nowSeconds() > nextFlankPointTimer ||
      engine::distance(Vec2(object().position()), desiredFlankPoint) < flankArrivalDist)
    PickDesiredFlankPoint();
  smoothFlankPoint = smoothDamp(smoothFlankPoint, desiredFlankPoint, flankPointVel, flankSmoothTime,
                                engine::time::step());
  return smoothFlankPoint;
}

void BossAI_H_SkeletonGiant::PickDesiredFlankPoint() {
  constexpr int tries = 10;
  auto& dice = engine::random();
  const Vec2 here = object().position(), prey = _target->position();
  const auto wayTo = [here](Vec2 point, Vec2 without) {
    return distance(here, point) < 0.1f ? without : (point - here).unit();
  };
  const Vec2 ahead = wayTo(prey, object().forward()), aside{-ahead.y, ahead.x};
  const auto beside = [&](float cells) { return prey + aside * (float(flankSide) * cells); };
  if (!std::exchange(flankInitialized, true)) {
    desiredFlankPoint = beside(3.5f);
    smoothFlankPoint = here;
    flankPointVel = {};
    nextFlankPointTimer = nowSeconds() + dice.range(flankRefreshMin, flankRefreshMax);
    return;
  }

  const Vec2 heading = wayTo(desiredFlankPoint, ahead);
  float best = -engine::infinity;
  Vec2 chosen = beside(3.5f);
  for (int i = 0; i < tries; ++i) {
    const float out = dice.range(3.f, 5.f) * (fireSwords ? 1.25f : 1);
    const Vec2 point = beside(out) + ahead * dice.range(0.f, 2.f);
    const float score = dot(heading, wayTo(point, ahead));
    if (score <= best || brain::squaredDistanceTo(*this, point) < 2.5f ||
        ObstacleToTarget(point, true))
      continue;
    best = score;
    chosen = point;
  }
  if (best < 0) {
    flankSide = -flankSide;
    chosen = beside(3);
  }
  desiredFlankPoint = chosen;
  const bool enraged = currentHpPhase == HpPhase::Enraged;
  nextFlankPointTimer = nowSeconds() + dice.range(flankRefreshMin * (enraged ? 0.7f : 1),
                                                  flankRefreshMax * (enraged ? 0.75f : 1));
  if (dice.shareChance(enraged ? 0.25f : 0.15f)) flankSide = -flankSide;
}

void BossAI_H_SkeletonGiant::UpdateAnimator() {
  Vec2 velocity = rigid ? rigid->velocity() : Vec2{};
  if (_ai && _ai->hasPath() && !_ai->reachedEnd() && _ai->velocity().length() > 0.1f)
    velocity = lerp(velocity, _ai->velocity(), 0.65f);
  Vec2 move = velocity.turned(-object().angle());
  if (move.length() > 1) move = move.unit();
  if (std::abs(move.x) < animMoveDeadZone) move.x = 0;
  if (std::abs(move.y) < animMoveDeadZone) move.y = 0;
  showMove(move);
}

void BossAI_H_SkeletonGiant::showMove(Vec2 move) {
  smoothAnimMove =
      smoothDamp(smoothAnimMove, move, smoothAnimMoveVel, animMoveSmoothTime, engine::time::step());
  if (!EnsureAnim()) return;
  anim->set("Move_F", smoothAnimMove.x);
  anim->set("Move_H", smoothAnimMove.y);
  anim->set("Move", smoothAnimMove.length() > animMoveDeadZone);
}
