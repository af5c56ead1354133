#pragma once

#include <optional>

#include "game/monsters/bosses/boss_ai.h"

// Circles its target, bites, leaps, and hits those behind it with its tail. It calls more rats, or
// in its lair, activates their spawners.
class BossAI_H_GiantRat : public BossAI {
 public:
  NESTED_ENUM(AttackType, None = 0, Melee = 1, Jump = 2, Tail = 3, Jump180 = 4, CallRats = 5)
  using Sounds = std::vector<engine::Ref<engine::Sound>>;

  // Distances in cells, angles in degrees, times in seconds.
  float orbitRadiusMin = 2.5f, orbitRadiusMax = 5;
  float meleeAttackDistance = 1.5f;
  float meleeAttackAngle = 45;
  float meleeAttackCooldown = 2.5f;
  float jumpAttackMinDistance = 1.8f, jumpAttackMaxDistance = 3.6f;
  float jumpAttackAngle = 20;
  float jumpAttackCooldown = 3;
  float jumpAttackChance = 0.4f;  // for a second leap in a row
  float tailAttackMinDistance = 0.8f, tailAttackMaxDistance = 2.4f;
  float tailAttackBackAngle = 130;  // minimum angle that counts as behind it
  float tailAttackCooldown = 2;

  // The leap away, with a turn of 180 degrees.
  float jump180MinDistance = 0.8f, jump180MaxDistance = 2.4f;
  float jump180Cooldown = 4;
  float jump180TravelDistance = 2;  // at least half of it is needed
  float jump180LandingAngleSpread = 45;
  float jump180BodyRadius = 0.35f;
  int jump180Frames = 14;  // duration in physics steps
  float jump180ArcHeight = 0.35f;
  float jump180RotationStart = 0.2f, jump180RotationEnd = 0.88f;  // shares of the leap
  engine::Curve jump180MoveCurve, jump180RotationCurve;           // empty: a smooth default

  // Calling rats
  engine::Ref<engine::Sound> callRatsScream_SFX;
  engine::Ref<engine::SceneObject> summonedRatTemplate;
  engine::Ref<engine::SceneObject> callRatsWarningEffectTemplate;
  Sounds callRatsDig_SFX;
  engine::Ref<engine::SceneObject> callRatsDugGroundTemplate;  // remains on the floor
  engine::Ref<engine::SceneObject> callRatsDugEffectTemplate;
  Sounds callRatsSpawn_SFX;
  int callRatsCountPerCast = 3;
  float callRatsSpawnMinRadius = 2.5f, callRatsSpawnMaxRadius = 5.5f;
  float callRatsSpawnMinSeparation = 1.2f;
  int callRatsSpawnAttempts = 16;
  float callRatsMinDelay = 2, callRatsMaxDelay = 4;
  float callRatsCooldown = 15;
  int callRatsMaxUsesPerFight = 3;
  int callRatsMaxSummoned = 6;  // maximum alive at a time
  float callRatsMinDistance = 4, callRatsMaxDistance = 14;

  // Its lair
  float ratLairOpeningMaxDistance = 8;
  float ratLairOpeningDelay = 1.5f;
  std::vector<engine::Ref<Spawner>> roomSpawners;  // inactive until it calls rats

  // State
  float angle = 0;  // between its front and the target
  engine::Vec2 altPoint;
  float nextAltPointTimer = 0;  // game time, like the next three
  float nextTailAttack = 0, nextJump180 = 0, nextCallRats = 0;
  int callRatsUsesCount = 0;
  AttackType lastAttack = AttackType::None;
  bool jump180Active = false;
  engine::Vec2 jump180Start, jump180End;
  float jump180StartRot = 0, jump180EndRot = 0;
  engine::RoutineHandle jump180Routine;
  bool ratLairOpeningDone = false;
  bool ratLairOpeningWaitingForJump = false;
  float ratLairOpeningScreamAt = -1;                                     // game time; -1: not set
  std::vector<engine::Ref<engine::SceneObject>> callRatsPendingCleanup;  // markers on the floor

  BossAI_H_GiantRat();
  ~BossAI_H_GiantRat() override;

  void started() override;
  void physicsStep() override;
  void disabled() override;
  void UpdateAnimator() override;
  void ActivatePendingRatLairContentIfNeeded();  // also if the rat dies before calling

  // Called by its animations
  void AttackHit();
  void Jump180_Start();
  void CallRats();

 private:
  // Distances are squared.
  void fight();
  void orbit();
  bool IsTargetBehind() const { return angle >= tailAttackBackAngle; }
  bool CanUseRearFacingAttack(float distance);
  bool TryTailAttack(float distance);
  bool TryJump180Attack(float distance);
  bool TryJump180OpeningAttack(float distance);
  bool TryCallRatsAttack(float distance);
  bool TryJumpAttack(float distance);
  bool TryMeleeAttack(float distance);
  void strike(AttackType kind, const char* trigger);

  bool PrepareJump180();
  std::optional<engine::Vec2> FindJump180LandingPoint(engine::Vec2 from);
  bool isLanding(engine::Vec2 from, engine::Vec2 to);
  engine::LayerMask Jump180ObstacleMask() const;
  // Returns how far it gets towards `to`. Empty if there is no room.
  std::optional<engine::Vec2> sweep(engine::Vec2 from, engine::Vec2 to) const;
  engine::Routine Jump180Routine();
  void land();

  bool IsRatLairLocation() const;
  bool HasInactiveRoomSpawners() const;
  bool WillActivateRoomSpawnersOnCallRats() const {
    return IsRatLairLocation() && HasInactiveRoomSpawners();
  }
  void ActivateRoomSpawners(bool on);
  bool tryWakeLair();
  bool tryOpenFight(float distance, bool isBlocked);

  bool TriggerCallRats();
  bool CanPerformCallRatsAttack();
  bool ShouldSpawnCallRatsSummons() const { return !HasInactiveRoomSpawners(); }
  int freePlaces();
  std::optional<engine::Vec2> TryGetRandomCallRatsSpawnPoint(
      const std::vector<engine::Vec2>& taken = {});
  engine::Routine SpawnRatAtPointRoutine(engine::Vec2 point);
  void ConfigureSummonedRat(engine::SceneObject& rat);
};
