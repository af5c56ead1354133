/*
 * Runs a boss who fights in one form until his health drops, then in a second one chosen by
 * BossType. Each physics step updates his pumpkins, settles on a target and lets decide() measure
 * the Sight, which then leads to walking, summoning or a blow. The blows share nextAttack as their
 * pause, and most go through strike(), whose Staing(0) makes decide() hold him still while staing
 * is 0. Animation triggers start the blows, and the animations call back to switch hands and grow
 * things.
 */
#include "game/monsters/masters/boss_pumpkin.h"

#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/path.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/run/game_manager.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/masters/masters.h"
#include "game/monsters/mob.h"

COMPONENT(BossAI_M_PumpkinHead, phase, BossType, rightHandCollider, leftHandCollider,
          rightHandCollider_Box, leftHandCollider_Box, leftKillerHand, leftDefHand, pumpkinTemplate,
          pumpksPositions, pumpkins, maxPumps, Spikes, particleLoop, crossbowOnBack, crossbowInHand,
          hunterNextChangeDirection, dushNext, hunterBackMove, showDebug, EnableRightHand,
          DisableRightHand, EnableRightHand_Box, DisableRightHand_Box, EnableRightHand_Box_L,
          DisableRightHand_Box_L, EnableLeftKillerHand_Go, DisableLeftKillerHand_Go,
          DisableBackCrossbowHunter_Go, SFX_Scream, SFX_Store, ArchEvent, ArchEvent_Pumpkin,
          SpawnPumpkins, GenerateSpikes, InstantiateSpike)

using brain::byChance;
using engine::Ref;
using engine::Vec2;
using engine::time::nowSeconds;

namespace {

template <class Do>
void forEachLiving(std::vector<Ref<AIController>>& minions, const Do& act) {
  // Destroyed and inactive minions leave the list for good, which also keeps the count in
  // trySummon() to living ones.
  std::erase_if(minions, [](const Ref<AIController>& one) {
    return !one || !one->object().isActiveInHierarchy();
  });
  // The loop runs over a copy, newest first, so that act may add or remove minions without
  // upsetting it.
  const std::vector<Ref<AIController>> all(minions.rbegin(), minions.rend());
  for (const Ref<AIController>& one : all)
    if (one) act(*one);
}

// Pumpkins are only updated here. Without this, a stun would never end.
void think(AIController& minion) {
  minion._creature->FixedUpdateTick();
  if (minion._creature->alive) minion.FixedUpdateTick();
}

}  // namespace

BossAI_M_PumpkinHead::BossAI_M_PumpkinHead() = default;

BossAI_M_PumpkinHead::~BossAI_M_PumpkinHead() = default;

void BossAI_M_PumpkinHead::started() {
  FightStarted = false;
  Start();
  Initialize();
}

void BossAI_M_PumpkinHead::Initialize() {
  BossAI::Initialize();
  mob = get<Mob>();
  nextSpawn = nowSeconds() + 15;
  lowerHands();
  DisableLeftKillerHand_Go();
  // Without isHero he waits for the fight to be started. With it he takes his second form at once
  // and starts fighting, and decide() skips both the change of form and the summoning.
  if (!isHero) {
    masters::engageHero(*this);
    return;
  }
  anim->trigger("changePhase_Killer");
  phase = BossType;
  StartFight();
}

void BossAI_M_PumpkinHead::frame() {
  BossAI::frame();
  if (NetConfirm()) forEachLiving(pumpkins, [](AIController& one) { one.UpdateTick(); });
}

// Shots from the door also start the fight.
void BossAI_M_PumpkinHead::OnGetDamage() {
  // Later hits must not start the fight again, hence the check.
  if (!FightStarted) StartFight();
}

void BossAI_M_PumpkinHead::RotateToTarget() {
  if (NetConfirm()) BossAI::RotateToTarget(forwardDirection, 1);
}

// --- What he does next ---

void BossAI_M_PumpkinHead::physicsStep() {
  if (!FightStarted || !canMove || !tickCreature()) return;
  if (!isHero) forEachLiving(pumpkins, think);
  finishInterruptedClip();
  // He must not chase himself. Clearing the target first lets CheckOtherTargets() look for another
  // one.
  if (_target == &object()) _target = nullptr;
  CheckOtherTargets();
  if (tryFollowing()) return;
  // Has to come before decide(), because walk() and approach() set it to true again when he does
  // move.
  anim->set("Move", false);
  if (decide() == Next::Shown) UpdateAnimator();
}

// Does what an animation would have done if a stun had not interrupted it.
void BossAI_M_PumpkinHead::finishInterruptedClip() {
  // In the middle of a blow the hands belong to the animation, unless a stun has cut it short. In
  // any other case they are lowered in each step.
  if (staing == 0 && !_creature->BuffsContainsType(DebuffTypes::Stun)) return;
  lowerHands();
  // The pause gives the animation time to bring out the hand itself: tryChangeForm() sets
  // nextAttack 1.5 seconds ahead, and only after that is the hand forced.
  if (phase == Phases::_Def || leftKillerHand->isActive() || nowSeconds() <= nextAttack) return;
  EnableLeftKillerHand_Go();
  DisableBackCrossbowHunter_Go();
}

BossAI_M_PumpkinHead::Next BossAI_M_PumpkinHead::decide() {
  if (!_target) {
    anim->set("rotate", false);
    if (showDebug) engine::log::info("stop because Target is null");
    return Next::Over;
  }
  const Vec2 prey = _target->position(), way = prey - Vec2(object().position());
  // A target on the very same spot has no direction, so it counts as straight ahead. The arguments
  // are in this order to make the right side positive.
  const float off = way == Vec2{} ? 0 : engine::turnBetween(way.angle(), object().angle());
  const Sight sight{prey, brain::squaredDistanceTo(*this, prey), std::abs(off), off,
                    ObstacleToTarget(prey, true)};
  if (!sight.isBlocked && sight.degrees > 35) {
    if (showDebug) engine::log::info("stop because Angle");
    if (_ai) _ai->canTurn = false;
    ResetVelocity();
  }
  // Comes before any turning or choice of blow, so a running blow keeps its direction and no
  // second one starts.
  if (staing == 0) {
    if (showDebug) engine::log::info("stop because Staing");
    ResetVelocity();
    return Next::Over;
  }
  if (!sight.isBlocked) RotateToTarget();
  anim->set("rotate", sight.degrees > 35);
  anim->set("angle", sight.signedDegrees);
  if (!isHero) {
    if (tryChangeForm()) return Next::Over;
    if (trySummon()) return Next::Shown;
  }
  if (sight.isBlocked)
    approach(sight, isHero);
  else if (sight.degrees < 40)
    fightAhead(sight);
  else
    fightAside(sight);
  return Next::Shown;
}

bool BossAI_M_PumpkinHead::tryChangeForm() {
  // With a maximum of 1000, the change comes below 650. BossType must not be _Def, or this would
  // repeat in each step and shrink attackCD every time.
  if (phase != Phases::_Def || _creature->HP >= 0.65f * _creature->HP_max()) return false;
  anim->trigger("changePhase_Killer");
  // Triggers stay set until the animator uses them, so a blow chosen earlier could otherwise play
  // after the change.
  for (const char* blow : {"atckSpikes", "pumpkins", "atckStr2", "atckStr", "atckKick", "atckShake",
                           "atckArch", "atck360", "atckDist", "atckDist2", "atckKus"})
    anim->resetTrigger(blow);
  phase = BossType;
  speed_mod = 1.2f;
  nextAttack = nowSeconds() + 1.5f;
  nextSpawn = nowSeconds() + 8;
  _creature->attackCD *= 0.7f;
  if (phase == Phases::Hunter)
    _creature->creatureLocalizedName = {"Bestiary/Bosses/PumpkinheadHunter"};
  if (phase == Phases::Killer)
    _creature->creatureLocalizedName = {"Bestiary/Bosses/PumpkinheadKiller"};
  return true;
}

bool BossAI_M_PumpkinHead::trySummon() {
  // The chance is drawn anew in each step once nextSpawn has passed, so it delays the summoning
  // only a little. Three living pumpkins prevent the spikes as well.
  if (pumpkins.size() > 2 || nowSeconds() <= nextSpawn || !byChance(0.3f)) return false;
  const bool isWithSpikes = phase == Phases::Killer && byChance(0.8f);
  anim->trigger(isWithSpikes ? "atckSpikes" : "pumpkins");
  speed_mod = isWithSpikes ? 1.25f : 1;
  nextSpawn = nowSeconds() + 20;
  return true;
}

// --- Steps ---

bool BossAI_M_PumpkinHead::isFree(Vec2 direction, float cells) {
  return !ObstacleToTarget(Vec2(object().position()) + direction * cells, true);
}

void BossAI_M_PumpkinHead::walk(Vec2 direction, float pace) {
  speed_mod = pace;
  MoveMain(Vec2(object().position()) + direction, 1, false);
  anim->set("Move", true);
}

void BossAI_M_PumpkinHead::approach(const Sight& sight, bool turns) {
  anim->set("Move", true);
  MoveMain(sight.prey, sight.distance, turns);
}

void BossAI_M_PumpkinHead::walkAside(float pace, bool closesIn, const Sight& sight) {
  const Vec2 aside = brain::left(*this);
  // Left is tried first, then right. With both blocked he comes closer or stops, as closesIn says.
  for (const Vec2 way : {aside, -aside})
    if (isFree(way, 2)) return walk(way, pace);
  closesIn ? approach(sight, true) : ResetVelocity();
}

// --- Blows ---

void BossAI_M_PumpkinHead::strike(const char* trigger, float pause) {
  Staing(0);
  anim->trigger(trigger);
  nextAttack = nowSeconds() + pause;
}

void BossAI_M_PumpkinHead::fightAhead(const Sight& sight) {
  const bool isReady = nowSeconds() > nextAttack;
  // Squared, so about 1.6 units. This comes before the check of isReady because fightClose() also
  // handles the time between blows.
  if (sight.distance < 2.6f) return fightClose(sight);
  if (isHunter() && isReady && tryLeapOrShoot(sight)) return;
  if (isReady && sight.degrees < 10 && _creature->HP < 0.75f * _creature->HP_max() &&
      sight.distance > 3) {
    // Set directly and not through strike(), so staing is untouched and he goes on deciding while
    // the clip plays.
    nextAttack = nowSeconds() + 4;
    const bool isChanged = phase != Phases::_Def;
    if (isChanged && byChance(0.4f)) {
      if (phase != Phases::Killer) return;
      anim->trigger("atckDist2");
      speed_mod = 1.25f;
    } else if (!isHunter()) {
      anim->trigger("atckDist");
      speed_mod = 1;
    }
    return;
  }
  isHunter() ? keepDistance(sight) : approach(sight, false);
}

void BossAI_M_PumpkinHead::fightClose(const Sight& sight) {
  if (nowSeconds() > nextAttack) {
    // The chances apply one after another. A killer gets atckStr2 in 30% of cases, atckStr in 28%,
    // and the other two in 21% each. In the other forms it is 40%, 30% and 30%.
    const char* blow = phase == Phases::Killer && byChance(0.3f) ? "atckStr2"
                       : byChance(0.4f)                          ? "atckStr"
                       : byChance(0.5f)                          ? "atckKick"
                                                                 : "atckShake";
    // With an attackCD of 2 the pause is 2.7 seconds. After the change of form, which cuts
    // attackCD to 1.4, it is 1.89.
    return strike(blow, _creature->attackCD * 1.35f);
  }
  if (!isHunter()) return ResetVelocity();
  const Vec2 back = -object().forward();
  // A dash needs a free way behind him and no obstacle close around him. It has its own timer and
  // leaves nextAttack alone, so he can shoot soon after. Otherwise he backs off on foot.
  if (sight.signedDegrees < 90 && nowSeconds() > dushNext && isFree(back, 3) &&
      engine::physics::inCircle(object().position(), 1.3f, obstaclesLayer).empty()) {
    Staing(0);
    dushNext = nowSeconds() + 2;
    anim->trigger(byChance(0.35f) ? "dushBackArch" : "dushBack");
    return;
  }
  walk(back, 0.7f);
}

// Returns true when the step is used up, even if he has only turned to aim. On false, fightAhead()
// goes on to its other choices.
bool BossAI_M_PumpkinHead::tryLeapOrShoot(const Sight& sight) {
  const Vec2 ahead = object().forward();
  if (sight.distance < 5 && isFree(ahead, 2) && byChance(0.1f)) {
    ChangeRigidType(2);
    strike("atckKus", 4);
    return true;
  }
  if (sight.distance < 10 && isFree(ahead, 2) && byChance(0.1f)) {
    ChangeRigidType(2);
    strike("atckFire", 4.5f);
    return true;
  }
  // Shots need more than about 2.2 units to the target and some room behind him.
  if (sight.distance <= 5 || !isFree(-ahead, 1)) return false;
  const bool isNearlyAimed = sight.degrees < 20 || (sight.degrees > 35 && sight.degrees < 45);
  if (byChance(0.1f) && isNearlyAimed)
    strike("atckArchMulti", 2);
  else if (sight.degrees < 15)
    strike(byChance(0.3f) ? "atckArchPumpk" : "atckArch", 1.2f);
  else
    RotateToTarget();
  return true;
}

// The ranges for retreat (below 15) and approach (above 9) overlap, and hunterBackMove with its
// timer keeps him from dithering there. At 12 he goes on retreating if he already was. If he was
// approaching, he goes on until three seconds have passed since he turned, and then backs off.
void BossAI_M_PumpkinHead::keepDistance(const Sight& sight) {
  const Vec2 back = -object().forward();
  const bool mayTurn = nowSeconds() > hunterNextChangeDirection;
  if (sight.distance < 15 && isFree(back, 2) && (hunterBackMove || mayTurn)) {
    if (!hunterBackMove) hunterNextChangeDirection = nowSeconds() + 3;
    hunterBackMove = true;
    return walk(back, 0.7f);
  }
  if (sight.distance > 35 || (sight.distance > 9 && (!hunterBackMove || mayTurn))) {
    if (std::exchange(hunterBackMove, false)) hunterNextChangeDirection = nowSeconds() + 3;
    speed_mod = 1;
    return approach(sight, false);
  }
  walkAside(0.6f, isHero, sight);
}

void BossAI_M_PumpkinHead::fightAside(const Sight& sight) {
  const bool isReady = nowSeconds() > nextAttack;
  if (sight.distance < 2.6f && isReady) {
    const bool whirls = phase != Phases::_Def && byChance(0.3f);
    // Set before the return below, so a whirl that is not carried out still costs the pause.
    nextAttack = nowSeconds() + 2.75f;
    if (whirls && phase != Phases::Killer) return;  // no animation would end the whirl
    speed_mod = whirls ? 1.25f : 1;
    return strike(whirls ? "atck360" : "atckKick", 2.75f);
  }
  // Too far for a blow from the side: the turn already made in decide() is enough until the target
  // is in front.
  if (sight.distance >= 4 && isReady) return;
  RotateToTarget();
  if (sight.distance >= 5) return;
  const Vec2 back = -object().forward();
  if (isFree(back, 2)) return walk(back, 0.75f);
  walkAside(0.6f, false, sight);
}
