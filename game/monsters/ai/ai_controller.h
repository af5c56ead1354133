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

// Controls every creature that is not played: monsters, companions, NPCs and bosses.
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
  bool _enableAI = true;               // false: no AI steps
  bool ignoreClusters = false;         // stays awake when far from all heroes
  bool hasRelaxState = false;          // the animator has a pose for being without a target
  engine::Ref<engine::PathAgent> _ai;  // empty: walks in a straight line
  float strikeReach = 0;  // distance at which its agent stops before a target; 0: the agent's own
  bool autoAddToGM = false;  // joins the run's lists when enabled
  bool defaultAttackAnimation = false;
  float speed_battleTactics = 1;
  std::vector<engine::Ref<AI_Tag>> aiComponents;
  STATE_MACHINE CurrentState = STATE_MACHINE::IDLE;

  // Behaviours. To test for one, use the masks, not the lists.
  std::vector<BEHAVIORS> behaviorsList;
  std::vector<ADDITIONAL_BEHAVIORS> additional_behaviorsList;
  std::uint64_t behaviorsMask = 0;
  std::uint32_t additionalBehaviorsMask = 0;

  // For special attacks
  int arrowsLimit = 1;                             // remaining shots, for creatures with few
  engine::Ref<engine::SceneObject> arrowsLimitGo;  // visible while there are shots left
  std::vector<engine::Ref<Buff>> MagicBuffsList;
  std::vector<engine::Ref<Debuff>> MagicDebuffsList;
  engine::LayerMask NotMovementZone;  // layers that it does not wander into
  engine::Ref<engine::SceneObject>
      spawnedGo;  // template of summons and of creatures released at death
  engine::Ref<engine::SceneObject> spawnedTemplateEffect;
  engine::Ref<engine::SceneObject> spawnedTemplateEffect_onCaster;
  engine::Int2 spawnedMinMax{1, 1};  // maximum exclusive, unless equal to the minimum
  float useSkillCD = 1.5f;           // seconds
  float spawnTimeOffset = 10;        // seconds between summons, spells and leaps

  // Trail of markers left by a hidden run
  engine::Ref<engine::SceneObject> customRunGo;  // template of a marker
  std::vector<engine::Ref<engine::SceneObject>> customRunTrailPool;
  int customRunTrailWriteIndex = 0;
  bool customRunTrailPoolReady = false;
  // Increased when the trail is cleared, so that pending removals are ignored.
  int customRunTrailGeneration = 0;

  // Target
  float agrRange = 5;
  float pursuitDistance = 10;
  bool limitedPathLenght = true;  // not read
  engine::Ref<engine::SceneObject> childParticleFire;
  engine::Ref<engine::SceneObject> explorationGo;
  bool explorateAll = true;  // its explosion and fire also hurt its own side
  float explorateRange = 3;
  bool firstTarget = false;  // has had a target before
  engine::Ref<engine::SceneObject> _target;
  engine::Vec2 targetPos;              // where it wanders or flees to; zero: nowhere
  float cachedTargetColliderSize = 0;  // not read
  bool tickLosToTarget = false;        // whether something blocks its view of the target
  bool tickLosToTargetValid = false;
  float nextAttackPower = 0;                                // not read
  float curUseSkillTime = 0;                                // no special attack before this time
  float spawnNext = 0;                                      // no summon or spell before this time
  std::vector<engine::Ref<engine::SceneObject>> spawnList;  // creatures it has summoned
  engine::Ref<engine::SceneObject> followTarget;            // the master of a companion
  bool friendly = false;                                    // controlled by a hero
  engine::Ref<RangeTrigger> trigger;
  int targetIndex = 0;  // not read
  engine::Ref<WorldGrid> WG;
  std::vector<engine::Vec2> Path;
  engine::Vec3 oldPos;            // at the end of the last movement step
  int pathIndex = 0;              // not read
  engine::Vec2 oldTargetPos;      // not read
  engine::Ref<engine::Line> LR;   // beam of the continuous attack
  float notPlayerKiller_HP = 15;  // spares heroes with less than this percentage of health
  engine::Vec2 startPosition;     // home: where it was last enabled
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

  // Getting free when stuck. Durations are in seconds.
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
  bool escapeFromFloor = false;  // runs to the stairs and leaves the floor
  float nextObstacleCheck = 0;   // not read
  bool wasAttackedFromPlayer = false;
  float triggerSwitchTimer = 0;  // not read
  bool walkAnyway = false;       // keeps walking even if no hero is near
  float nextWalk = 0;
  engine::Ref<engine::SceneObject> secondTarget;  // food or coin that it goes for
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
  float CA_timeOffset = 0.2f;  // seconds between hits
  int CA_damagePercent = 8;    // percent of its damage per hit
  std::vector<engine::Ref<Debuff>> CA_Debuffs;
  engine::Ref<engine::SceneObject> CA_effectGO;
  engine::Ref<engine::SceneObject> CA_effectGO_End;
  engine::Ref<engine::SceneObject> CA_effectGO_RayEndTransform;  // not read
  c::DamageTypes CA_damageType = c::DamageTypes::_none;
  float CA_damageType_SpreadPercent = 0.5f;
  float CA_range = 0;  // radius of a circle; 0: a ray
  float CA_distance = 1;
  bool continusAttack = false;
  float rotateSpeedOld = 0;
  engine::RoutineHandle CA;
  float defaultAnimSpeed = 0;  // animation speed when neither running nor charging
  bool fireEffect = false;     // fire around it is active
  engine::RoutineHandle areaFire;

  // Charge
  float RA_distance = 10;  // squared distance from which it charges
  float RA_mainCD = 10;    // earliest game time of the next ordinary run
  float RA_collisionDamage = 5;
  float RA_collisionCrit = 10;
  float RA_maxTime = 6;
  engine::Ref<Debuff> RA_stanOnWallRun;
  engine::Ref<engine::Sound> RA_OnWallSFX;
  float RA_timer = 0;
  bool runAttack = false;
  engine::RoutineHandle RA;
  std::vector<engine::Ref<Creature>> rammed;  // hit in this charge; each creature only once
  float teleportCooldown = 0;

  // Mind control
  engine::Ref<engine::SceneObject> particle;
  c::Factions oldFaction = c::Factions::_NoFaction;  // the original side while it is on another
  engine::RoutineHandle control_IE;

  // Caches
  std::vector<engine::Ref<engine::Collider>> overlapQueryResults;
  static std::vector<engine::Ref<engine::Collider>>
      staticOverlapQueryResults;  // shared, so finish using it before the next query

  // Life
  void enabled() override;
  void started() override;
  void disabled() override;
  void SetAutoAdd(bool autoAdd);
  void InitPetAfterLoad();
  void FitAgent();  // adapts the agent to the size of its body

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
  bool AddBehavior(BEHAVIORS behavior);  // returns false if it already had it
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
  bool IgnoresPursuitLimit() const;  // an ability makes it follow its target any distance

  // Step
  void FixedUpdateTick();
  void UpdateTick();
  void EscapeFromFloor();

  // Movement. Distances are squared.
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
  void ChangeFaction(c::Factions newFaction);  // _NoFaction: back to its original side
  void OnDamage() override;
  void setAnimationSpeed(float animationSpeed);
  void applyAnimationSpeed();  // sets the animator's speed, including effects
  virtual void UpdateAnimator();
  bool UpdateAnimatorDirection();  // returns whether it moves

  // Special attacks
  void contactBegan(engine::Collider& other) override;
  void UseContinusAttack(float angle, float distance);
  engine::Routine ContinusAttackCoroutine();
  void EndContinusAttack();
  engine::Routine AreaFireCoroutine();
  void StopAreaFireCoroutine();
  void breakOffSpecialAttacks();  // called when it is stunned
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
