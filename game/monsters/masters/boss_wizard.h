#pragma once

#include "game/monsters/bosses/boss_ai.h"

class BeamController;
class DestroyableWall;

// Casts spells from behind a shield that breaks after some hits, and teleports around his hall. As
// he gets weaker, he tears down more and more of its inner walls.
class BossAI_M_DarkWizard : public BossAI {
 public:
  NESTED_ENUM(AttackTypes, _none = 0, melee = 1, dist = 2, dist3 = 3, beams = 4, beamGiant = 5,
              fireArea = 6, fireSpawner = 7, activateShield = 8, changeState = 9)

  // Body
  engine::Ref<engine::SceneObject> archPoint;
  engine::Ref<BeamController> beamL, beamR;  // from his hands
  engine::Ref<BeamController> beamGiant;     // activated by the animator
  engine::Ref<engine::SceneObject> selfEffectGo, trailEffectGo;

  // Templates
  engine::Ref<engine::SceneObject> FireTemplate;  // has a TrapArrow
  engine::Ref<engine::SceneObject> TeleportationEffectTemplate, destroyShieldEffectTemplate;

  std::vector<engine::Ref<engine::Sound>> shieldGetDanageSFX, castSFX;
  engine::Ref<engine::Sound> shieldDestroySFX, teleportationSFX, wallDestroySFX;

  // Hall. With each change of state, one more wall falls on either side.
  std::vector<engine::Ref<engine::SceneObject>> teleportationPoints;
  std::vector<engine::Ref<engine::SceneObject>> touches;  // torches, lit in pairs at the start
  std::vector<engine::Ref<DestroyableWall>> walls_Left, walls_Right;
  std::vector<engine::Ref<engine::SceneObject>> wallsOnDestroy;
  engine::Ref<engine::SceneObject> wallsOnDestroy_fire;

  // State. Times are game time.
  bool _debug = false;
  float nextShield = 0;  // also the time at which an active shield ends
  float nextPush = 0;
  int stateCounter = 0;
  int shieldHP = 0;
  bool wallsAreDue = false;         // rage has begun, but the walls are still standing
  AttackTypes lastAttacks[2] = {};  // the older one first

  BossAI_M_DarkWizard();
  ~BossAI_M_DarkWizard() override;

  void created() override;
  void started() override;
  void physicsStep() override;
  void ResetOnGetDamage() override;
  void defeated() override;

  void BeamSetActive(bool activate);  // from his hands
  void SetDamageShield(int dmg);      // removes points of the shield

  // Called by his animations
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

  // The first three return whether his turn is over.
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
