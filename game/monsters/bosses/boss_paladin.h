#pragma once

#include "game/monsters/bosses/boss_ai.h"

class PaladinHummer;
class TriggerEvent;

// Waits in his hall until a hero enters or hits him. He is the only boss who blocks. When wounded,
// he becomes larger, and sometimes turns to stone.
class BossAI_Paladin : public BossAI {
 public:
  // Body
  engine::Ref<engine::SceneObject> HummerChild;                 // hammer in his hand
  engine::Ref<engine::Sprite> SecondHandLeft, SecondHandRight;  // appear in the second phase
  engine::Ref<PaladinHummer> HummerGo;                          // thrown hammer
  engine::Ref<engine::SceneObject> Particles2;                  // cracking stone

  // Hall
  engine::Ref<UO_Door> doorEnter, doorExit;

  // State. Times are game time.
  bool hummerSkill = false;  // he has thrown the hammer
  float nextSkill = 0;
  bool block = false;
  float blockNext = 0;
  bool secondPhase = false;

  // Turning to stone
  engine::Ref<engine::SceneObject> RockParticles;      // already in the scene
  engine::Ref<engine::SceneObject> RockParticlesBack;  // template; may be empty
  engine::Ref<Debuff> RockDebuff;
  engine::Vec2 rockPosition;  // where he turns to stone
  bool rockPhase = false;
  bool rockPhaseStart = false;  // on the way to rockPosition
  float rockTimer = 0;
  float rockMainCD = 20;  // seconds until he can do it again
  float rockTime = 5;     // duration in seconds
  float rockCD = 0.05f;   // seconds between pulses
  float rockRange = 2;    // radius of the first pulse

  engine::Ref<engine::Sound> SFX_Scream;
  std::vector<engine::Ref<engine::Sound>> SFX_Abyss, SFX_StoneCrashes;
  engine::Ref<TriggerEvent> triggerEvent;  // at the entrance
  float secondPhaseTime = 0;               // seconds since the second phase began; -1: fully grown
  float range = 0;                         // radius of the current pulse

  BossAI_Paladin();
  ~BossAI_Paladin() override;

  void started() override;
  void frame() override;
  void physicsStep() override;

  // Called by the entrance, his animations and his hammer
  void InitBoss();
  void RockEvent();
  void InstParticles(int kind);
  void Attack360Event();
  void HummerSkillEvent();
  void PlaySFX_Scream();

 protected:
  void defeated() override;

 private:
  // Before the fight
  engine::Routine wait();
  void wakeUp();
  void placeHeroes(bool wherever);  // false: only those who are too far away
  engine::Routine InitBossRoutine();
  engine::Routine CameraClampRoutine();
  void lockHall();
  void faceHeroes();
  void followOwner();
  void showBar(bool isShown);
  void showSecondHands(bool areShown);

  // The fight. Functions that return false let him walk on.
  enum class Next { Shown, Over };  // whether to update the animator
  struct Sight;
  Next decide();
  bool tryBeginChange();
  bool advance(const Sight& sight);
  bool standClose(const Sight& sight);
  void strike(const Sight& sight);
  void UseHummerSkill();
  void ShieldArch();
  void lowerShield();
  void SecondPhaseEvent();
  void StartRockPhase();
  engine::Routine RockRoutine();

  bool isStirred_ = false;
  engine::RoutineHandle stone_;
};
