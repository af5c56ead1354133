#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Keeps his distance, dashes past his target and throws light. He heals unless he is hit hard
// enough. If he is a real boss, not just of the rank "hero", he catches fire when wounded.
class BossAI_M_SunMonk : public BossAI {
 public:
  using Sprite = engine::Ref<engine::Sprite>;
  using Picture = engine::Ref<engine::Picture>;
  using Sounds = std::vector<engine::Ref<engine::Sound>>;
  static constexpr float visibilityCheckInterval = 0.3f;  // seconds

  // Second phase
  engine::Ref<engine::SceneObject> secondPhase_projectileTemplate;
  engine::Ref<engine::SceneObject> secondPhase_headFlameGo;
  engine::Ref<engine::SceneObject> secondPhase_powerDamageZoneGo;
  engine::Ref<engine::SceneObject> secondPhase_flamePointTemplate;    // has a TrapDamageContinus
  engine::Ref<engine::SceneObject> secondPhase_slowFireballTemplate;  // has an ArrowController
  engine::Ref<engine::SceneObject> onStopHealTemplate;
  float slowFireballTimer = 0;  // game time, like all timers here
  Sprite bodyPart_body, bodyPart_head, bodyPart_leftArm, bodyPart_rightArm;
  Picture sprite_body_secondPhase, sprite_head_secondPhase, sprite_arms_secondPhase;
  Sounds SFX_AltHitSounds;
  Sounds SFX_DashSound;
  bool secondPhaseActivated = false;

  // Movement
  float angle = 0;                   // degrees between his front and the target
  engine::Vec2 savedTargetPosition;  // target of the next dash
  GlobalDirection sideMove{};        // Up: not chosen yet
  float nextSideMove = 0, nextRetreat = 0, nextDash = 0;
  engine::Vec2 currentVelocity, targetVelocity;
  engine::Vec2 lastFixedPosition;
  float attackRangeClose = 2.2f, attackRangeLong = 8;  // cells; multiplied by his size
  float retreatDistance = 2.5f;
  float dashMinDistance = 3, dashMaxDistance = 20;
  float accelerationSpeed = 8;
  float directionChangeSpeed = 10;  // added when he turns back
  bool hasDirectLineOfSight = true;
  float lastVisibilityCheckTime = 0;

  // Healing
  int currentHealThresholdIndex = 0;
  std::vector<float> healThresholds{0.8f, 0.5f, 0.3f};  // shares of his health, used in turn
  bool isHealing = false;
  float healCooldown = 0;

  BossAI_M_SunMonk();
  ~BossAI_M_SunMonk() override;

  void started() override;
  void frame() override;
  void physicsStep() override;
  bool canAct() const override { return BossAI::canAct() && !isHealing; }
  bool interruptHeal();  // returns whether he was healing

  // Called by his animations
  void AnnounceRush();
  void MoveToTarget(float timer);
  void SpawnProjectiles();
  void SpawnProjectileSlowFireball();
  void SpawnFlamePoints(int count);
  void SunMonkHeal();
  void ActivateSecondPhase();

 private:
  // Distances are squared.
  void fight(float distance);
  bool tryChangePhase();
  bool tryStrike(float distance);
  void Attack(const char* trigger);
  void PerformDash();
  void aimAt(engine::Vec2 place);
  engine::Routine MoveToTargetCoroutine(float timer, engine::Vec2 goal);
  void PushEnemies();

  void UseAIPathfinding(engine::Vec2 target, float distance);
  void UpdateLineOfSight();
  void HandleTacticalMovement(float distance);
  void HandleCirclingMovement(float distance);
  void SelectSideDirection();
  engine::Vec2 GetMoveDirection(GlobalDirection dir);
  bool CheckObstacle(GlobalDirection direction, float distance);
  void ApplySmoothVelocity();
  engine::Vec2 CheckAndAdjustVelocity(engine::Vec2 velocity);
  void rest();
  void showMove(engine::Vec2 targetDir, engine::Vec2 inferredVelocity);

  void CheckHealThreshold();
  void PerformHeal();
  engine::Vec2 FindSafeRetreatPosition();
  engine::Routine WaitForDashAndHeal();
  void TriggerHealAnimation();
  void StopHeal();
  engine::Routine SpawnProjectilesCoroutine();
  engine::Routine SpawnFlamePointsCoroutine(int count);

  bool burns_ = false;
  float kindlesAt_ = 0;  // when he must burn, even if he was stunned
  float healUntil_ = 0;  // latest end of healing, even if he is stunned
};
