#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Grows pumpkins and strikes with both hands. When wounded, he becomes either a killer, whose
// spikes come out of the ground, or a hunter, who keeps his distance and shoots.
class BossAI_M_PumpkinHead : public BossAI {
 public:
  NESTED_ENUM(Phases, _Def = 0, Killer = 1, Hunter = 2, Wizard = 3)

  Phases phase = Phases::_Def;
  Phases BossType = Phases::Killer;  // his second form

  // Hands. The colliders hurt while they are enabled. All except the first may be empty.
  engine::Ref<engine::CircleCollider> rightHandCollider, leftHandCollider;
  engine::Ref<engine::Collider> rightHandCollider_Box, leftHandCollider_Box;
  engine::Ref<engine::SceneObject> leftKillerHand, leftDefHand;
  engine::Ref<engine::SceneObject> crossbowOnBack, crossbowInHand;

  // Things that grow
  engine::Ref<engine::SceneObject> pumpkinTemplate;
  std::vector<engine::Vec2> pumpksPositions;
  std::vector<engine::Ref<AIController>> pumpkins;  // updated by him
  int maxPumps = 1;                                 // attempts at each place
  std::vector<engine::Ref<engine::SceneObject>> Spikes;
  engine::Ref<engine::SceneObject> particleLoop;  // warning of a spike

  // State. Times are game time.
  float hunterNextChangeDirection = 0;
  float dushNext = 0;
  bool hunterBackMove = false;
  bool showDebug = false;

  BossAI_M_PumpkinHead();
  ~BossAI_M_PumpkinHead() override;

  void started() override;
  void frame() override;
  void physicsStep() override;
  void OnGetDamage() override;
  void Initialize();
  void RotateToTarget();

  // Called by his animations
  void EnableRightHand() { setHands(true); }
  void DisableRightHand() { setHands(false); }
  void EnableRightHand_Box();
  void DisableRightHand_Box();
  void EnableRightHand_Box_L();
  void DisableRightHand_Box_L();
  void EnableLeftKillerHand_Go();
  void DisableLeftKillerHand_Go();
  void DisableBackCrossbowHunter_Go();
  void SFX_Scream();
  void SFX_Store();
  void ArchEvent();
  void ArchEvent_Pumpkin();
  void SpawnPumpkins();
  void GenerateSpikes();
  void InstantiateSpike(engine::Vec2 position);

 private:
  // The distance is squared. The signed angle is positive to his right.
  struct Sight {
    engine::Vec2 prey;
    float distance, degrees, signedDegrees;
    bool isBlocked;
  };
  // Whether to update the animator in this step
  enum class Next { Shown, Over };
  Next decide();
  void finishInterruptedClip();
  bool tryChangeForm();
  bool trySummon();
  void fightAhead(const Sight& sight);
  void fightClose(const Sight& sight);
  void fightAside(const Sight& sight);
  bool tryLeapOrShoot(const Sight& sight);
  void keepDistance(const Sight& sight);
  void walkAside(float pace, bool closesIn, const Sight& sight);

  bool isHunter() const { return phase == Phases::Hunter; }
  bool isFree(engine::Vec2 direction, float cells);  // whether there is room
  void strike(const char* trigger, float pause);
  void walk(engine::Vec2 direction, float pace);
  void approach(const Sight& sight, bool turns);
  void setHands(bool hurt);
  void lowerHands();
  void shootArrow(const engine::Ref<engine::SceneObject>& model, engine::Vec2 at,
                  engine::Vec2 direction, float damage, bool homes);
  void lead(AIController& pumpkin);
  engine::Routine GenerateSpikesCoroutine();
  engine::Routine InstantiateSpikeCoroutine(engine::Vec2 position);
};
