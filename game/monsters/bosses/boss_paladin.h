#pragma once

#include "game/monsters/bosses/boss_ai.h"

class PaladinHummer;
class TriggerEvent;

// Waits in his hall until a hero enters or hits him. The only boss that blocks. Hurt, he grows, and
// now and then turns to stone.
class BossAI_Paladin : public BossAI {
 public:
  // His body
  engine::Ref<engine::SceneObject> HummerChild;                 // the hammer in his hand
  engine::Ref<engine::Sprite> SecondHandLeft, SecondHandRight;  // he grows them
  engine::Ref<PaladinHummer> HummerGo;                          // the thrown one
  engine::Ref<engine::SceneObject> Particles2;                  // of stone that cracks

  // His hall
  engine::Ref<UO_Door> doorEnter, doorExit;

  // State; times are game time
  bool hummerSkill = false;  // the hammer is out
  float nextSkill = 0;
  bool block = false;
  float blockNext = 0;
  bool secondPhase = false;

  // Stone
  engine::Ref<engine::SceneObject> RockParticles;      // in the scene
  engine::Ref<engine::SceneObject> RockParticlesBack;  // template, or none
  engine::Ref<Debuff> RockDebuff;
  engine::Vec2 rockPosition;  // where he turns to stone
  bool rockPhase = false;
  bool rockPhaseStart = false;  // on his way there
  float rockTimer = 0;
  float rockMainCD = 20;  // seconds between two times
  float rockTime = 5;     // seconds
  float rockCD = 0.05f;   // seconds between two pulses
  float rockRange = 2;    // of the first one

  engine::Ref<engine::Sound> SFX_Scream;
  std::vector<engine::Ref<engine::Sound>> SFX_Abyss, SFX_StoneCrashes;
  engine::Ref<TriggerEvent> triggerEvent;  // at the entrance
  float secondPhaseTime = 0;               // seconds that he has been growing; -1: he is done
  float range = 0;                         // of the present pulse

  BossAI_Paladin();
  ~BossAI_Paladin() override;

  void started() override;
  void frame() override;
  void physicsStep() override;

  // Called by the entrance, by his clips and by his hammer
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
  void stir();
  void placeHeroes(bool wherever);  // or only who stands too far off
  engine::Routine InitBossRoutine();
  engine::Routine CameraClampRoutine();
  void lockHall();
  void faceHeroes();
  void followOwner();
  void showBar(bool isShown);
  void showSecondHands(bool areShown);

  // The fight. A turn that was none lets him walk on.
  enum class Next { Shown, Over };  // the animator follows, or not
  struct Sight;
  Next decide();
  bool beginsToChange();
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
