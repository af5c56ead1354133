/*
 * Prepares a creature's controller for use, keeps its behaviours and add-ons, and provides the
 * small brain helpers for distances, angles and membership of the run. Behaviours are stored in
 * lists, but questions about them are answered from bit masks, so a list changed directly needs
 * RebuildBehaviorMasks afterwards. Enabling finds the components, fits the agent to the body and
 * rebuilds the masks before it asks about behaviours; starting then collects and initializes the
 * add-ons. Disabling undoes the subscription to deaths and clears the trail, and the creature can
 * be enabled again later.
 */
#include "game/monsters/ai/ai_controller.h"
#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/path.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene_object.h"
#include "game/camp/people/npc.h"
#include "game/combat/effects/aura_manager.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/lists.h"
#include "game/monsters/ai/ai_addons.h"
#include "game/monsters/ai/brain.h"
#include "game/monsters/ai/feeding.h"
#include "game/monsters/ai/range_trigger.h"
#include "game/monsters/bosses/boss_ai.h"
#include "game/monsters/companion.h"
#include "game/monsters/mob.h"

using engine::Ref;
using engine::Vec2;

COMPONENT(AIController, nextContainerCheck, _enableAI, ignoreClusters, hasRelaxState, _ai,
          autoAddToGM, defaultAttackAnimation, speed_battleTactics, aiComponents, CurrentState,
          behaviorsList, additional_behaviorsList, behaviorsMask, additionalBehaviorsMask,
          arrowsLimit, arrowsLimitGo, MagicBuffsList, MagicDebuffsList, NotMovementZone, spawnedGo,
          spawnedTemplateEffect, spawnedTemplateEffect_onCaster, spawnedMinMax, useSkillCD,
          spawnTimeOffset, customRunGo, customRunTrailPool, customRunTrailWriteIndex,
          customRunTrailPoolReady, customRunTrailGeneration, agrRange, pursuitDistance,
          limitedPathLenght, childParticleFire, explorationGo, explorateAll, explorateRange,
          firstTarget, _target, targetPos, cachedTargetColliderSize, tickLosToTarget,
          tickLosToTargetValid, nextAttackPower, curUseSkillTime, spawnNext, spawnList,
          followTarget, friendly, trigger, targetIndex, WG, Path, oldPos, pathIndex, oldTargetPos,
          LR, notPlayerKiller_HP, startPosition, startRotation, startPosDistance, isSummoned,
          rageAndHealRange, rageAndHealHealPercent, battleTactics, forcedBattleTactics,
          enableFinished, selectedForDebug, b_returnHome, b_walkable, _walkableChance,
          ai_dropItemFriend, archerTacticsCooldown, archerTacticsSideMoveChance,
          lastArcherTacticsTime, lastArcherTacticsDirection, archerTacticsSideMove,
          wasInArcherTacticsZone, _enableStuckRelocation, enableUnderFireRelocation,
          stuckProgressMoveSqr, pathStuckDuration, pathStuckMinTargetDistance, combatGraceDuration,
          underFireIdleDuration, underFireDamageWindow, relocationCooldown, relocationTimeout,
          relocationMinDuration, relocationArriveDistance, sidestepMinRadius, sidestepMaxRadius,
          sidestepAttempts, preferStartPositionOnPathStuck, startPositionMinOffset,
          staticBlockCheckDistance, stuckProgressPos, stuckProgressTime, stuckLastDamageTime,
          stuckLastDamageOrigin, stuckHasDamageOrigin, stuckRelocating, stuckRelocationTarget,
          stuckRelocationReason, stuckRelocationStartedTime, stuckNextRelocationTime,
          stuckCombatReadyTime, stuckHadTargetLastFrame, nextTargetOverlap, escapeFromFloor,
          nextObstacleCheck, wasAttackedFromPlayer, triggerSwitchTimer, walkAnyway, nextWalk,
          secondTarget, checkNext, multiplyCheckIndex, minCheckDistance, petsDebug,
          oncePerUpdateMove, oncePerUpdateAI, lastTackticsDirection, changeDirTimer,
          battleTacticsActive, obstDestTimer, shieldDownNext, shieldCD, stairs, CA_timeOffset,
          CA_damagePercent, CA_Debuffs, CA_effectGO, CA_effectGO_End, CA_effectGO_RayEndTransform,
          CA_damageType, CA_damageType_SpreadPercent, CA_range, CA_distance, continusAttack,
          rotateSpeedOld, defaultAnimSpeed, fireEffect, RA_distance, RA_mainCD, RA_collisionDamage,
          RA_collisionCrit, RA_maxTime, RA_stanOnWallRun, RA_OnWallSFX, RA_timer, runAttack,
          teleportCooldown, particle, oldFaction, AddExplosionOnDie, Necr_SpawnPet)

std::vector<Ref<engine::Collider>> AIController::staticOverlapQueryResults;

AIController::AIController() = default;

AIController::~AIController() = default;

// --- What all of its files ask ---

bool brain::hasPaths() {
  // The grid can exist but be switched off, so both are tested.
  return engine::PathGrid::Instance && engine::PathGrid::Instance->isActiveAndEnabled();
}

// Compare the result with squared limits; this saves a square root.
float brain::squaredDistanceTo(const AIController& ai, Vec2 point) {
  return (point - Vec2(ai.object().position())).squaredLength();
}

float brain::angleTo(const AIController& ai, Vec2 point) {
  const Vec2 way = point - Vec2(ai.object().position());
  // From 0 to 180 degrees, whichever side the point is on. A point at its own position has no
  // direction and counts as straight ahead.
  return way == Vec2{} ? 0 : std::abs(engine::turnBetween(ai.object().angle(), way.angle()));
}

Vec2 brain::left(const AIController& ai) { return Vec2::fromAngle(ai.object().angle() + 90); }

bool brain::sees(AIController& ai, Vec2 point) { return !ai.ObstacleToTarget(point, true); }

bool brain::byChance(float share) { return engine::random().shareChance(share); }

float brain::randomTimeFromNow(float least, float most) {
  return engine::time::nowSeconds() + engine::random().range(least, most);
}

// Only companions can be told to ignore enemies; for other creatures this is false.
bool brain::ignoresEnemies(const AIController& ai) {
  const auto* companion = dynamic_cast<const MobPet*>(ai._creature.get());
  return companion && companion->petBehaviour == PetBehaviours::IgnoreEnemies;
}

bool brain::usesAgent(const AIController& ai) { return ai._ai && ai._ai->isEnabled(); }

void brain::halt(AIController& ai) {
  // Replaces the point that the agent was heading for, so that it does not set off again after the
  // velocity is reset. Creatures without an agent only need the reset.
  if (ai._ai) ai._ai->destination({engine::infinity, engine::infinity});
  ai.ResetVelocity();
}

void brain::leaveRun(AIController& ai) {
  const auto run = GameManager::Instance;
  if (!run) return;
  // RemoveMob is called only for a listed mob. The two erasures below do nothing if it is absent,
  // so this can be called repeatedly.
  if (contains(run->mobsGo, Ref(&ai.object()))) run->RemoveMob(&ai);
  std::erase(run->mobsAI, Ref(&ai));
  std::erase(run->mobsGoAlt, Ref(&ai.object()));
}

// With autoAddToGM, it would join the run again when shared online, and be updated twice.
void brain::followMaster(AIController& ai) {
  ai.SetAutoAdd(false);
  // Also takes it out of mobsGoAlt, so that adding it below does not list it twice.
  leaveRun(ai);
  if (const auto mob = as<Mob>(ai._creature)) mob->uncheckInGM = true;  // also sent to other games
  if (GameManager::Instance) GameManager::Instance->mobsGoAlt.push_back(&ai.object());
}

// --- Life ---

namespace {

void joinRun(AIController& ai) {
  if (GameManager::Instance) GameManager::Instance->AddMob(&ai, true);
}

}  // namespace

// Runs at each enabling, not just the first, so home, timers and tactics start afresh. The
// components come first, because FitAgent and the behaviour tests need them.
void AIController::enabled() {
  _creature = get<Creature>();
  trigger = object().getInChildren<RangeTrigger>();
  _ai = get<engine::PathAgent>();
  // Without a path grid the agent could not plan, so the creature walks in a straight line.
  if (_ai && !brain::hasPaths()) _ai->setEnabled(false);
  FitAgent();
  InitPetAfterLoad();
  // Taken only once: at a later enabling, animSpeed may hold the speed of a run or charge.
  if (defaultAnimSpeed == 0) defaultAnimSpeed = animSpeed;
  rotateSpeedOld = speed_rotate;
  RA_timer = engine::time::nowSeconds() + RA_maxTime;
  teleportCooldown = engine::time::nowSeconds() + engine::random().range(5.f, 10.f);
  // Its home is wherever it is enabled, and progress for the stuck check is measured from there
  // too.
  startPosition = stuckProgressPos = object().position();
  stuckProgressTime = engine::time::nowSeconds();
  startRotation = object().angle();
  if (CA_effectGO) {
    LR = CA_effectGO->get<engine::Line>();
    CA_effectGO->setActive(false);
  }
  Controller::enabled();
  // The lists may have been filled without the masks. All HasBehavior tests below depend on this.
  RebuildBehaviorMasks();
  // Needs both flags. If autoAddToGM is set later, SetAutoAdd does the joining.
  if (autoAddToGM && controlled) joinRun(*this);

  const auto mob = as<Mob>(_creature);
  // Ordinary undead fight without tactics unless these are forced; higher-ranking ones keep them.
  if (mob && mob->mobClass == MobClassess::undead && mob->mobPriority == MobPriority::normal &&
      !forcedBattleTactics)
    battleTactics = false;
  if (_ai) _ai->canTurn = false;
  if (HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::GOLD_COLLECT)) object().tag = "ItemsColllect";
  if (HasAdditionalBehavior(ADDITIONAL_BEHAVIORS::POIS_RESIST)) {
    _creature->PoisonMax = 250;
    _creature->PertificationMax = 150;
  }
  // A copy for quick tests. Changing the behaviour later does not change it.
  b_returnHome = HasBehavior(BEHAVIORS::RETURN_HOME);
  b_walkable = HasBehavior(BEHAVIORS::WALKABLE);
  lastArcherTacticsTime = 0;
  lastArcherTacticsDirection = {};
  archerTacticsSideMove = wasInArcherTacticsZone = false;
  if (HasRageAndHealOnDiesBehavior()) {
    // Removed before it is added, so that enabling it twice does not make it react twice to one
    // death.
    Creature::OnAnyCreatureDiedEvent.remove(this,
                                            &AIController::OnAnyCreatureDiedNearbyFromSignature);
    Creature::OnAnyCreatureDiedEvent.add(this, &AIController::OnAnyCreatureDiedNearbyFromSignature);
  }
  // Set at the very end: before this, SetAutoAdd only records the wish, and the joining is left to
  // the code above.
  enableFinished = true;
}

void AIController::started() {
  Controller::started();
  // Creatures without a body go through obstacles, so they do not use the agent even where there
  // are paths.
  if (brain::usesAgent(*this)) {
    _ai->setEnabled(brain::hasPaths() && !HasBehavior(BEHAVIORS::NO_BODY));
    _ai->clearPath();
  }
  aiComponents = object().getAll<AI_Tag>();
  // The list must be complete before this, as an add-on may look for another one while it is
  // initialized.
  for (const Ref<AI_Tag>& tag : aiComponents) tag->Initialize(this);
  // Searches aiComponents, so it has to come after they are collected.
  ai_dropItemFriend =
      as<AI_DropItemFriend>(TryGetAiComponent(BEHAVIORS_INVOKABLE::DROP_ITEM_FRIEND));
  if (AuraManager::Instance && _creature) AuraManager::Instance->RegisterCreature(_creature);
  // Only for its owner. In other players' games, it may already be awake.
  if (hasRelaxState && is<Mob>(_creature) && _creature->NetConfirm() && EnsureAnim())
    anim->set("RelaxState", true);
}

void AIController::disabled() {
  Controller::disabled();
  // Done whatever its behaviours are now, since RAGE_AND_HEAL_ON_DIES may have been removed after
  // it subscribed.
  Creature::OnAnyCreatureDiedEvent.remove(this,
                                          &AIController::OnAnyCreatureDiedNearbyFromSignature);
  ClearCustomRunTrail(false);
}

// Switching it off does not take the creature out of the run; followMaster calls leaveRun for
// that.
void AIController::SetAutoAdd(bool autoAdd) {
  autoAddToGM = autoAdd;
  if (enableFinished && autoAdd) joinRun(*this);
}

void AIController::FitAgent() {
  // Bosses and NPCs keep the settings of their own agents, and their strikeReach stays 0.
  if (!_ai || dynamic_cast<BossAI*>(this) || is<NPC>(_creature)) return;
  _ai->stayInGrid = false;
  // Uses the value of staing at this moment: at 0, the agent gets no turning speed.
  _ai->turningSpeed = speed_rotate * 95 * staing;
  const auto circle = get<engine::CircleCollider>();
  if (!circle) return;
  // With attackRange 0.5, radius 0.4 and attackDistance 1, scale 1 gives min(1.12, 1.4) = 1.12. At
  // scale 3 the first value grows to 3.36, but strikingRange is only 2.1, so it stops at 2.0 and
  // can still hit.
  const float size = object().worldScale().x;
  _ai->radius = circle->radius() * size;
  // Limited, because the largest monsters would otherwise stop too far away to hit.
  strikeReach = std::min((circle->radius() + _creature->attackDistance) * size * 0.8f,
                         brain::strikingRange(*this) - 0.1f);
}

void AIController::InitPetAfterLoad() {
  // Outside a run, WG keeps the value it had.
  if (GameManager::Instance) WG = GameManager::Instance->WG;
}

// --- Behaviours ---

namespace {

// The caller says whether the behaviour is present, because the masks answer that without a
// search.
template <class T>
bool append(std::vector<T>& list, T behaviour, bool has) {
  if (!has) list.push_back(behaviour);
  return !has;
}

// Removes one entry only and keeps the order of the others.
template <class T>
bool removeFirst(std::vector<T>& list, T behaviour) {
  const auto found = std::find(list.begin(), list.end(), behaviour);
  if (found == list.end()) return false;
  list.erase(found);
  return true;
}

}  // namespace

bool AIController::AddBehavior(BEHAVIORS behavior) {
  // HasBehavior has to be asked before the bit is set, or the behaviour would never be added to
  // the list.
  const bool added = append(behaviorsList, behavior, HasBehavior(behavior));
  behaviorsMask |= BehaviorBit(behavior);
  return added;
}

bool AIController::AddAdditionalBehavior(ADDITIONAL_BEHAVIORS behavior) {
  const bool added = append(additional_behaviorsList, behavior, HasAdditionalBehavior(behavior));
  additionalBehaviorsMask |= AdditionalBehaviorBit(behavior);
  return added;
}

bool AIController::RemoveBehavior(BEHAVIORS behavior) {
  if (!removeFirst(behaviorsList, behavior)) return false;
  // Rebuilt instead of clearing the one bit, because the list may contain the behaviour twice, and
  // then it must stay active.
  RebuildBehaviorMasks();
  return true;
}

bool AIController::RemoveAdditionalBehavior(ADDITIONAL_BEHAVIORS behavior) {
  if (!removeFirst(additional_behaviorsList, behavior)) return false;
  RebuildBehaviorMasks();
  return true;
}

// Call this after changing either list directly. It starts from zero, so that bits of removed
// behaviours disappear.
void AIController::RebuildBehaviorMasks() {
  behaviorsMask = 0;
  additionalBehaviorsMask = 0;
  for (const BEHAVIORS b : behaviorsList) behaviorsMask |= BehaviorBit(b);
  for (const ADDITIONAL_BEHAVIORS b : additional_behaviorsList)
    additionalBehaviorsMask |= AdditionalBehaviorBit(b);
}

// COMBAT_DISTANCE_LIMIT is listed separately because it remains after the last arrow, when
// countArrow removes COMBAT_DISTANCE.
bool AIController::NeedsWallsForRangedLos() const {
  return HasBehavior(BEHAVIORS::COMBAT_DISTANCE) || HasBehavior(BEHAVIORS::COMBAT_DISTANCE_LIMIT) ||
         HasBehavior(BEHAVIORS::STRENGTH_DISTANCE) || HasBehavior(BEHAVIORS::MULTIARCH) ||
         HasBehavior(BEHAVIORS::MULTIARCH_HUNTER);
}

bool AIController::HasRageAndHealOnDiesBehavior() const {
  return HasBehavior(BEHAVIORS::RAGE_AND_HEAL_ON_DIES);
}

// The margin above 1 keeps rounding errors from counting as a sprint; DistanceSprintSpeed is 1.35,
// well above it.
bool AIController::IsDistanceSprinting() const { return runSpeed > 1.01f; }

// --- Add-ons ---

Ref<AI_Tag> AIController::TryGetAiComponent(BEHAVIORS_INVOKABLE kind) const {
  // Entries can be empty, so each is tested first. If two add-ons are of the same kind, the first
  // one is returned.
  for (const Ref<AI_Tag>& tag : aiComponents)
    if (tag && tag->GetBehavior() == kind) return tag;
  return {};
}

void AIController::InvokeAiComponent(BEHAVIORS_INVOKABLE kind) {
  // Does nothing if the creature has no such add-on, so callers need not check.
  if (const auto tag = TryGetAiComponent(kind)) tag->Invoke();
}

// Puts one yes-or-no question, given as a pointer to a method, to the add-ons in turn and stops at
// the first yes. Without add-ons the answer is no.
bool anyAddOn(const AIController& ai, bool (AI_Tag::*question)()) {
  return std::ranges::any_of(ai.aiComponents,
                             [&](const Ref<AI_Tag>& tag) { return tag && ((*tag).*question)(); });
}

bool AIController::IgnoresPursuitLimit() const {
  // One add-on is enough to lift the limit, and AI() then does not give up a distant target.
  return anyAddOn(*this, &AI_Tag::ShouldIgnorePursuitDistanceLimit);
}
