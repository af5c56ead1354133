#pragma once

#include "game/monsters/bosses/boss_ai.h"

class BeamController;
class DestroyableWall;

// Casts from behind a shield that breaks after some blows, and leaps about his hall. The weaker he
// gets, the more of its inner walls he tears down.
class BossAI_M_DarkWizard : public BossAI {
 public:
  NESTED_ENUM(AttackTypes, _none = 0, melee = 1, dist = 2, dist3 = 3, beams = 4, beamGiant = 5,
              fireArea = 6, fireSpawner = 7, activateShield = 8, changeState = 9)

  // His body
  engine::Ref<engine::SceneObject> archPoint;
  engine::Ref<BeamController> beamL, beamR;  // of his hands
  engine::Ref<BeamController> beamGiant;     // the animator switches it on
  engine::Ref<engine::SceneObject> selfEffectGo, trailEffectGo;

  // Templates
  engine::Ref<engine::SceneObject> FireTemplate;  // with a TrapArrow
  engine::Ref<engine::SceneObject> TeleportationEffectTemplate, destroyShieldEffectTemplate;

  std::vector<engine::Ref<engine::Sound>> shieldGetDanageSFX, castSFX;
  engine::Ref<engine::Sound> shieldDestroySFX, teleportationSFX, wallDestroySFX;

  // His hall. With each change of state one more wall falls on either side.
  std::vector<engine::Ref<engine::SceneObject>> teleportationPoints;
  std::vector<engine::Ref<engine::SceneObject>> touches;  // lit in pairs when the fight begins
  std::vector<engine::Ref<DestroyableWall>> walls_Left, walls_Right;
  std::vector<engine::Ref<engine::SceneObject>> wallsOnDestroy;
  engine::Ref<engine::SceneObject> wallsOnDestroy_fire;

  // State; times are game time
  bool _debug = false;
  float nextShield = 0;  // while it is up: when it drops
  float nextPush = 0;
  int stateCounter = 0;
  int shieldHP = 0;
  bool wallsAreDue = false;         // he has begun to rage, and they still stand
  AttackTypes lastAttacks[2] = {};  // the older one first

  BossAI_M_DarkWizard();
  ~BossAI_M_DarkWizard() override;

  void created() override;
  void started() override;
  void physicsStep() override;
  void ResetOnGetDamage() override;
  void defeated() override;

  void BeamSetActive(bool activate);  // those of his hands
  void SetDamageShield(int dmg);      // takes points off the shield

  // Called by his clips
  void AttackEvent_Melee();
  void AttackEvent_Dist();
  void AttackEvent_Dist3();
  void BeamSetActive_True() { BeamSetActive(true); }
  void BeamSetActive_False() { BeamSetActive(false); }
  void Event_EnableShield();
  void Event_DisableShield();
  void Event_SpawnFireRandom();
  void Event_SpawnFireTemplateForward();
  void RandomTeleportation();
  void ChangeState_DestroyWall();
  void ChangeState_SpawnRandomDirSphere(int count);

 private:
  struct Sight;
  engine::Routine ActivateTouches();
  engine::Routine DisableTrail();

  // The first three tell whether his turn is over.
  bool keepShield();
  bool keepGiantBeam();
  bool changeState(const Sight& sight);
  enum class Next { Moves, Over };
  Next chooseAction(const Sight& sight);
  void approach(const Sight& sight);

  void begin(AttackTypes action, const char* trigger);
  void strike(AttackTypes action, const char* trigger, float pause);
  void cast(AttackTypes action, const char* trigger, float pause);
  bool isFresh(AttackTypes action) const;
  void stand();
  void showPace(bool isMoving);
  void layFire(engine::Vec2 at, float seconds);
  void raiseRewards() const;
  void DestroyWall(DestroyableWall& wall);
};
