#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Has two blades, which burn for a while when it is first wounded, and a sword that it throws and
// picks up again. It approaches its target from the side.
class BossAI_H_SkeletonGiant : public BossAI {
 public:
  NESTED_ENUM(AttackKind, None = 0, Lunge = 1, Throw = 2, Arch = 3, Spikes = 4, Scissors = 5,
              Fast1 = 6, Fast2 = 7)
  NESTED_ENUM(HpPhase, Full = 0, Wounded = 1, Enraged = 2)

  // Sword
  engine::Ref<engine::SceneObject> realSwordTransform;  // sword in its hand
  engine::Ref<engine::SceneObject> throwSwordTemplate;  // has an ArrowForTrap
  engine::Ref<engine::SceneObject> throwedSwordTemp;
  engine::Ref<engine::Sound> sfx_getSwordFromWall;
  float swordChaseStart = 0;  // game time

  // Blades, each with a flame as a child object
  engine::Ref<engine::Sprite> bladeL, bladeR;
  engine::Ref<engine::Material> defaultMat, fireMat;
  bool fireSwords = false;
  float fireSwordsTimer = 0;  // game time at which they stop burning
  bool fireToggleQueued = false;
  bool firePhaseTriggered = false;  // they have already burnt
  engine::Ref<engine::SceneObject> defaultArrowTemplate, fireArrowTemplate;

  AttackKind lastAttack = AttackKind::None;
  HpPhase currentHpPhase = HpPhase::Full;

  // The point beside its target that it walks to
  float flankSmoothTime = 0.85f;  // the next three are also in seconds
  float flankRefreshMin = 2.5f, flankRefreshMax = 4;
  float animMoveSmoothTime = 0.28f;
  float flankArrivalDist = 1.25f;
  float animMoveDeadZone = 0.04f;
  float angle = 0;  // degrees between its front and the target
  engine::Vec2 desiredFlankPoint, smoothFlankPoint, flankPointVel;
  engine::Vec2 smoothAnimMove, smoothAnimMoveVel;
  float nextFlankPointTimer = 0;  // game time
  int flankSide = 1;              // 1 or -1
  bool flankInitialized = false;

  BossAI_H_SkeletonGiant();
  ~BossAI_H_SkeletonGiant() override;

  void started() override;
  void physicsStep() override;
  void UpdateAnimator() override;
  void StartFight();

  // Called by its animations
  void MultiArch();
  void ThrowSword();
  void GetSwordFromWall();
  void FireSwords();

 private:
  // Distances are squared.
  void fight();
  float AttackCdMult() const { return currentHpPhase == HpPhase::Enraged ? 0.85f : 1; }
  bool TriggerAttack(AttackKind attack, float cooldown);
  bool TryCombatAttack(float distance, bool isBlocked);
  bool TrySpikesAttack(float distance, bool isBlocked);
  bool TryRangedAttack();
  bool TryMidRangeAttack(float distance);
  bool TryMeleeAttack();
  AttackKind PickMeleeAttack() const;
  void UpdateHpPhase();
  bool TryProcessFirePhase();
  void updateBladeLooks();
  void HandleSwordChase(bool isBlocked);
  void HandleCombatMovement(float distance, bool isBlocked);
  engine::Vec2 GetFlankMovePoint();
  void PickDesiredFlankPoint();
  void showMove(engine::Vec2 move);
};
