/*
 * Lists the controller's fields for the component macro, defines the one vector that all
 * controllers share, and answers small questions about a creature's behaviours and speed. The
 * life-cycle methods call Controller's version before anything of their own. The questions only
 * read state: two go through HasBehavior, and the third compares runSpeed with a limit.
 * UpdateAnimatorDirection uses that third answer to choose between walking and running values.
 */
#include "game/monsters/ai_controller.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

// Fields are listed by their exact names, so renaming one in the class means changing it here too.
// staticOverlapQueryResults stays out of the list because it is static: it belongs to all
// controllers together, not to one creature, and gets its own definition below.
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

std::vector<engine::Ref<engine::Collider>> AIController::staticOverlapQueryResults;

// Sets nothing itself, so each field starts with the initial value given in the class, or with its
// type's own default.
AIController::AIController() = default;

// Defined here, not in the class, so the code that destroys the members is generated in this file.
// Members go in the reverse order of their declaration.
AIController::~AIController() = default;

// This override replaces Controller's version, so without the explicit base call Controller's part
// of enabling would be lost.
void AIController::enabled() {
  Controller::enabled();
  UNBUILT();
}

// As with enabled(), the base call has to stay, and stay first, so that later steps find
// Controller already started.
void AIController::started() {
  Controller::started();
  UNBUILT();
}

// The base part of disabling runs first here too, so code placed after it must not count on what
// Controller gives up when disabled.
void AIController::disabled() {
  Controller::disabled();
  UNBUILT();
}

void AIController::SetAutoAdd(bool autoAdd) { UNBUILT(); }

void AIController::InitPetAfterLoad() { UNBUILT(); }

bool AIController::AddBehavior(BEHAVIORS behavior) { return UNBUILT(); }

bool AIController::AddAdditionalBehavior(ADDITIONAL_BEHAVIORS behavior) { return UNBUILT(); }

bool AIController::RemoveBehavior(BEHAVIORS behavior) { return UNBUILT(); }

bool AIController::RemoveAdditionalBehavior(ADDITIONAL_BEHAVIORS behavior) { return UNBUILT(); }

void AIController::RebuildBehaviorMasks() { UNBUILT(); }

// One of the five shooting behaviours is enough. The answer depends on the behaviours alone:
// neither the current target nor any actual wall is looked at.
bool AIController::NeedsWallsForRangedLos() const {
  return HasBehavior(BEHAVIORS::COMBAT_DISTANCE) || HasBehavior(BEHAVIORS::COMBAT_DISTANCE_LIMIT) ||
         HasBehavior(BEHAVIORS::STRENGTH_DISTANCE) || HasBehavior(BEHAVIORS::MULTIARCH) ||
         HasBehavior(BEHAVIORS::MULTIARCH_HUNTER);
}

bool AIController::HasRageAndHealOnDiesBehavior() const {
  return HasBehavior(BEHAVIORS::RAGE_AND_HEAL_ON_DIES);
}

// The limit lies slightly above 1, so a speed that differs from 1 only by rounding is not a
// sprint: 1.0 and 1.01 give false, 1.2 gives true.
bool AIController::IsDistanceSprinting() const { return runSpeed > 1.01f; }

engine::Ref<AI_Tag> AIController::TryGetAiComponent(BEHAVIORS_INVOKABLE kind) const {
  return UNBUILT();
}

void AIController::InvokeAiComponent(BEHAVIORS_INVOKABLE kind) { UNBUILT(); }
