#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "game/camp/forward.h"
#include "game/combat/controller/controller.h"
#include "game/combat/forward.h"
#include "game/dungeon/forward.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"
#include "game/monsters/kinds.h"

class AI_DropItemFriend;
class AI_Tag;

// The brain beside every creature that no player steers: monsters, companions, NPCs, bosses.
class AIController : public Controller {
 public:
  using BEHAVIORS = ::BEHAVIORS;
  using ADDITIONAL_BEHAVIORS = ::ADDITIONAL_BEHAVIORS;
  using BEHAVIORS_INVOKABLE = ::BEHAVIORS_INVOKABLE;
  NESTED_ENUM(STATE_MACHINE, IDLE = 0, MOVETO = 1, MOVE_ATTACK = 2, DISTANCE_ATTACK = 3,
              ESCAPES = 4)
  NESTED_ENUM(MOVE_DIRECTIONS, IDLE = 0, FORWARD = 1, BACKWARD = 2, LEFT = 3, RIGHT = 4)
  NESTED_ENUM(StuckRelocationReason, None = 0, PathStuck = 1, UnderFire = 2)

  static constexpr float ContainerCheckInterval = 0.5f;
  static constexpr int CustomRunTrailCapacity = 16;
  static constexpr float CustomRunMarkerSpacingSqr = 0.2f;
  static constexpr float DistanceSprintEngageSqr = 4;
  static constexpr float DistanceSprintDisengageSqr = 2.25f;
  static constexpr float DistanceSprintSpeed = 1.35f;
  static constexpr float CombatDashEngageSqr = 9;
  static constexpr float CombatDashDisengageSqr = 4;
  static constexpr float CombatDashCooldown = 2.5f;
  static constexpr float SprintMinStamina = 0.5f;

  AIController();
  ~AIController() override;

  // Life
  float nextContainerCheck = 0;
  bool _enableAI = true;               // off: the AI step does nothing
  bool ignoreClusters = false;         // never put to sleep for being far from the heroes
  bool hasRelaxState = false;          // the animator has a pose for monsters without a target
  engine::Ref<engine::PathAgent> _ai;  // none: steers straight at its goal
  float strikeReach = 0;     // at which its agent stops before a target; 0: the agent's own
  bool autoAddToGM = false;  // joins the run controller's ticked lists when switched on
  bool defaultAttackAnimation = false;
  float speed_battleTactics = 1;
  std::vector<engine::Ref<AI_Tag>> aiComponents;
  STATE_MACHINE CurrentState = STATE_MACHINE::IDLE;

  // Behaviours; code asks the masks, never the lists
  std::vector<BEHAVIORS> behaviorsList;
  std::vector<ADDITIONAL_BEHAVIORS> additional_behaviorsList;
  std::uint64_t behaviorsMask = 0;
  std::uint32_t additionalBehaviorsMask = 0;

  // Equipment of special attacks
  int arrowsLimit = 1;                             // shots left of a creature that has only a few
  engine::Ref<engine::SceneObject> arrowsLimitGo;  // shown while shots are left
  std::vector<engine::Ref<Buff>> MagicBuffsList;
  std::vector<engine::Ref<Debuff>> MagicDebuffsList;
  engine::LayerMask NotMovementZone;  // no wandering into these layers
  engine::Ref<engine::SceneObject>
      spawnedGo;  // template of what it summons, and leaves at its death
  engine::Ref<engine::SceneObject> spawnedTemplateEffect;
  engine::Ref<engine::SceneObject> spawnedTemplateEffect_onCaster;
  engine::Int2 spawnedMinMax{1, 1};  // the upper bound is excluded unless both are equal
  float useSkillCD = 1.5f;           // seconds
  float spawnTimeOffset = 10;        // seconds between summons, casts and leaps

  // Marker trail of an invisible run
  engine::Ref<engine::SceneObject> customRunGo;  // template of a marker
  std::vector<engine::Ref<engine::SceneObject>> customRunTrailPool;
  int customRunTrailWriteIndex = 0;
  bool customRunTrailPoolReady = false;
  int customRunTrailGeneration =
      0;  // raised by each clearing; late hides of older markers do nothing

  // Target
  float agrRange = 5;
  float pursuitDistance = 10;
  bool limitedPathLenght = true;  // not read
  engine::Ref<engine::SceneObject> childParticleFire;
  engine::Ref<engine::SceneObject> explorationGo;
  bool explorateAll = true;  // the death explosion and area fire hurt its own side too
  float explorateRange = 3;
  bool firstTarget = false;  // has noticed somebody before
  engine::Ref<engine::SceneObject> _target;
  engine::Vec2 targetPos;              // where it wanders or flees to; zero: nowhere
  float cachedTargetColliderSize = 0;  // not read
  bool tickLosToTarget = false;        // true: something blocks the sight
  bool tickLosToTargetValid = false;
  float nextAttackPower = 0;                                // not read
  float curUseSkillTime = 0;                                // no special attack before
  float spawnNext = 0;                                      // no summon or cast before
  std::vector<engine::Ref<engine::SceneObject>> spawnList;  // what it summoned
  engine::Ref<engine::SceneObject> followTarget;            // a companion's master
  bool friendly = false;                                    // a hero controls its mind
  engine::Ref<RangeTrigger> trigger;
  int targetIndex = 0;  // not read
  engine::Ref<WorldGrid> WG;
  std::vector<engine::Vec2> Path;
  engine::Vec3 oldPos;            // at the end of the previous movement step
  int pathIndex = 0;              // not read
  engine::Vec2 oldTargetPos;      // not read
  engine::Ref<engine::Line> LR;   // the beam of the continuous attack
  float notPlayerKiller_HP = 15;  // percent of a hero's health
  engine::Vec2 startPosition;     // home: where it was last switched on
  float startRotation = 0;
  float startPosDistance = 0.5f;
  bool isSummoned = false;
  float rageAndHealRange = 3.5f;
  float rageAndHealHealPercent = 10;
  bool battleTactics = true;
  bool forcedBattleTactics = false;
  bool enableFinished = false;
  bool selectedForDebug = false;
  bool b_returnHome = false;
  bool b_walkable = false;
  float _walkableChance = 0.12f;  // per step
  engine::Ref<AI_DropItemFriend> ai_dropItemFriend;

  // Archer tactics
  float archerTacticsCooldown = 2;
  float archerTacticsSideMoveChance = 0.3f;
  float lastArcherTacticsTime = 0;
  engine::Vec2 lastArcherTacticsDirection;
  bool archerTacticsSideMove = false;
  bool wasInArcherTacticsZone = false;

  // Getting free when stuck; durations in seconds
  bool _enableStuckRelocation = false;
  bool enableUnderFireRelocation = false;
  float stuckProgressMoveSqr = 0.0005f;
  float pathStuckDuration = 1.6f;
  float pathStuckMinTargetDistance = 2.5f;
  float combatGraceDuration = 2;
  float underFireIdleDuration = 0.8f;
  float underFireDamageWindow = 1;
  float relocationCooldown = 3;
  float relocationTimeout = 3.5f;
  float relocationMinDuration = 0.45f;
  float relocationArriveDistance = 0.55f;
  float sidestepMinRadius = 1.2f;
  float sidestepMaxRadius = 3.5f;
  int sidestepAttempts = 8;
  bool preferStartPositionOnPathStuck = true;
  float startPositionMinOffset = 1.5f;
  float staticBlockCheckDistance = 0.85f;
  engine::Vec2 stuckProgressPos;
  float stuckProgressTime = 0;
  float stuckLastDamageTime = -999;
  engine::Vec2 stuckLastDamageOrigin;
  bool stuckHasDamageOrigin = false;
  bool stuckRelocating = false;
  engine::Vec2 stuckRelocationTarget;
  StuckRelocationReason stuckRelocationReason = StuckRelocationReason::None;
  float stuckRelocationStartedTime = 0;
  float stuckNextRelocationTime = 0;
  float stuckCombatReadyTime = 0;
  bool stuckHadTargetLastFrame = false;

  // Step
  float nextTargetOverlap = 0;   // not read
  bool escapeFromFloor = false;  // runs to the stairs until it leaves
  float nextObstacleCheck = 0;   // not read
  bool wasAttackedFromPlayer = false;
  float triggerSwitchTimer = 0;  // not read
  bool walkAnyway = false;       // walks on although no hero is near
  float nextWalk = 0;
  engine::Ref<engine::SceneObject> secondTarget;  // food or a coin it goes for
  float checkNext = 0;                            // not read
  int multiplyCheckIndex = 0;
  float minCheckDistance = 0;
  bool petsDebug = false;         // not read
  bool oncePerUpdateMove = true;  // not read
  bool oncePerUpdateAI = true;
  MOVE_DIRECTIONS lastTackticsDirection = MOVE_DIRECTIONS::IDLE;
  float changeDirTimer = 0;
  bool battleTacticsActive = false;
  float obstDestTimer = 0;
  float shieldDownNext = 0;
  float shieldCD = 0;
  engine::Ref<engine::SceneObject> stairs;

  // Continuous attack
  float CA_timeOffset = 0.2f;  // seconds between two strikes
  int CA_damagePercent = 8;    // share of its damage a strike
  std::vector<engine::Ref<Debuff>> CA_Debuffs;
  engine::Ref<engine::SceneObject> CA_effectGO;
  engine::Ref<engine::SceneObject> CA_effectGO_End;
  engine::Ref<engine::SceneObject> CA_effectGO_RayEndTransform;  // not read
  c::DamageTypes CA_damageType = c::DamageTypes::_none;
  float CA_damageType_SpreadPercent = 0.5f;
  float CA_range = 0;  // 0: a ray, else the radius of a circle
  float CA_distance = 1;
  bool continusAttack = false;
  float rotateSpeedOld = 0;
  engine::RoutineHandle CA;
  float defaultAnimSpeed = 0;  // its own pace, neither running nor charging
  bool fireEffect = false;     // area fire is running
  engine::RoutineHandle areaFire;

  // Charge
  float RA_distance = 10;  // squared distance from which it charges
  float RA_mainCD = 10;    // also the earliest time of the next ordinary run
  float RA_collisionDamage = 5;
  float RA_collisionCrit = 10;
  float RA_maxTime = 6;
  engine::Ref<Debuff> RA_stanOnWallRun;
  engine::Ref<engine::Sound> RA_OnWallSFX;
  float RA_timer = 0;
  bool runAttack = false;
  engine::RoutineHandle RA;
  std::vector<engine::Ref<Creature>> rammed;  // in this charge, each once
  float teleportCooldown = 0;

  // Mind control
  engine::Ref<engine::SceneObject> particle;
  c::Factions oldFaction = c::Factions::_NoFaction;  // its own, while it is on another
  engine::RoutineHandle control_IE;

  // Caches
  std::vector<engine::Ref<engine::Collider>> overlapQueryResults;
  static std::vector<engine::Ref<engine::Collider>>
      staticOverlapQueryResults;  // shared: use it up before the next query

  // Life
  void enabled() override;
  void started() override;
  void disabled() override;
  void SetAutoAdd(bool autoAdd);
  void InitPetAfterLoad();
  void FitAgent();  // to the size of its body

  // Behaviours
  static std::uint64_t BehaviorBit(BEHAVIORS behavior) {
    return std::uint64_t{1} << (static_cast<int>(behavior) & 63);
  }
  static std::uint32_t AdditionalBehaviorBit(ADDITIONAL_BEHAVIORS behavior) {
    return std::uint32_t{1} << (static_cast<int>(behavior) & 31);
  }
  bool HasBehavior(BEHAVIORS behavior) const { return behaviorsMask & BehaviorBit(behavior); }
  bool HasAdditionalBehavior(ADDITIONAL_BEHAVIORS behavior) const {
    return additionalBehaviorsMask & AdditionalBehaviorBit(behavior);
  }
  bool AddBehavior(BEHAVIORS behavior);  // false: it was there already
  bool AddAdditionalBehavior(ADDITIONAL_BEHAVIORS behavior);
  bool RemoveBehavior(BEHAVIORS behavior);
  bool RemoveAdditionalBehavior(ADDITIONAL_BEHAVIORS behavior);
  void RebuildBehaviorMasks();
  bool NeedsWallsForRangedLos() const;
  bool HasRageAndHealOnDiesBehavior() const;
  bool IsDistanceSprinting() const;
  bool IsStuckRelocating() const { return _enableStuckRelocation && stuckRelocating; }
  engine::Ref<AI_Tag> TryGetAiComponent(BEHAVIORS_INVOKABLE kind) const;
  void InvokeAiComponent(BEHAVIORS_INVOKABLE kind);
  bool IgnoresPursuitLimit() const;  // an add-on leads it after its target

  // Step
  void FixedUpdateTick();
  void UpdateTick();
  void EscapeFromFloor();

  // Movement; distances are squared
  void MoveMain(engine::Vec2 target, float distance, bool rotateMe,
                std::optional<bool> losToTarget = {});
  void MoveTo(engine::Vec2 targetPosition);
  void Walk(float distance);
  bool IsReturningHomeMove();
  void RotateToStartFacing();
  bool HasUOInteractionTarget();
  bool AllowExternalDefaultRotation();
  bool ObstacleDestroyed();
  void EnsureCustomRunTrailPool();
  bool ShouldPlaceCustomRunMarker(engine::Vec2 position);
  void PlaceCustomRunMarker(engine::Vec2 position);
  void ClearCustomRunTrail(bool staggerRelease);
  engine::Routine DeactivateCustomRunMarkerDelayed(engine::Ref<engine::SceneObject> marker,
                                                   float delay, int generation);
  static bool VectorsEquals(engine::Vec2 a, engine::Vec2 b);

  // Target choice
  void UpdateTarget();
  bool HasTarget();
  void ResetTarget(float timeDelay);
  void ResetTargetFunction();
  void OverlapTargets(bool callToFind);
  void OnFirstTargetFounded();
  bool LosBlocksCurrentTarget();
  const std::vector<engine::Ref<engine::Collider>>& GetOverlapCircleResults(
      engine::Vec2 position, float radius, engine::LayerMask layerMask);
  static const std::vector<engine::Ref<engine::Collider>>& GetStaticOverlapCircleResults(
      engine::Vec2 position, float radius, engine::LayerMask layerMask);
  void UpdateSpawnedList();

  // Combat decisions
  void AI(float distance);
  void NpcStopFight();
  bool ShouldAttackContainers();
  void AttackContainersInFront();

  // Tactics
  bool CheckWarriorTacktics(engine::Vec2 target, float distance, float angle);
  bool CheckArcherTactics(engine::Vec2 target, float distance, float angle);
  float GetArcherTacticsStep();
  void BeginArcherTacticsMovement(float distance, float angle);
  void UpdateDistanceSprint(float distSqr);

  // Getting free when stuck
  bool TryApplyStuckRelocation(engine::Vec2& target, float& distance);
  void NotifyStuckRelocationDamage();
  void UpdateStuckChaseState();
  void UpdateStuckProgress();
  bool IsBlockedByStaticObstacleTowardTarget();
  bool TryBeginStuckRelocation(StuckRelocationReason reason, engine::Vec2& target, float& distance);
  bool TryFindStuckRelocationPoint(StuckRelocationReason reason, engine::Vec2& point);
  bool IsStuckRelocationCandidateValid(engine::Vec2 candidate);
  bool TryGetStaticBlockNormal(engine::Vec2& normal);
  float GetStuckBodyRadius();
  void FinishStuckRelocation();

  // Death, sides, reactions, animator
  void OnDeath();
  void AddExplosionOnDie();
  void OnAnyCreatureDiedNearby(engine::Ref<Creature> deadCreature);
  void OnAnyCreatureDiedNearbyFromSignature(engine::Ref<Creature> deadCreature,
                                            engine::Ref<engine::Object> killer);
  void ChangeFaction(c::Factions newFaction);  // _NoFaction: back to its own
  void OnDamage() override;
  void setOwnPace(float animationSpeed);
  void keepAnimatorsPace();  // with the effects on it
  virtual void UpdateAnimator();
  bool UpdateAnimatorDirection();  // whether it moves

  // Special attacks
  void contactBegan(engine::Collider& other) override;
  void UseContinusAttack(float angle, float distance);
  engine::Routine ContinusAttackCoroutine();
  void EndContinusAttack();
  engine::Routine AreaFireCoroutine();
  void StopAreaFireCoroutine();
  void breakOffSpecialAttacks();  // it is stunned
  void RunAttack();
  void RunAttackEvent();
  engine::Routine RunAttackCoroutine();
  void Necr_SpawnPet();
  engine::Routine SpawnCreaturesCoroutine();
  void MagicEvent();
  static bool ReclaimStolenGroundLoot(NPC& trader);

  // Mind control
  void Control(engine::Ref<engine::SceneObject> effect, float time,
               engine::Ref<engine::SceneObject> wizard);
  engine::Routine controlTime(engine::Ref<engine::SceneObject> effect, float time,
                              engine::Ref<engine::SceneObject> wizard);
  void ControllOff();
};
