#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Throws axes, and a spear on a chain to pull in its victim. Strengthens his allies.
class BossAI_H_ZombieGuardian : public BossAI {
 public:
  engine::Ref<engine::SceneObject> realSpearTransform;  // in his hand
  engine::Ref<engine::SceneObject> throwSpearTemplate;  // has an ArrowForTrap, like the axe
  engine::Ref<engine::SceneObject> throwedSpear;
  engine::Ref<engine::SceneObject> throwAxeTemplate;
  engine::Ref<engine::SceneObject> realAxeTransform;  // hand that throws the axe
  float nextChangeTargetPosition = 0;                 // game time
  engine::Vec2 tempTargetPosition;                    // near the target
  engine::Ref<engine::Line> chain;
  bool chained = false;                                     // the spear has been thrown
  engine::RoutineHandle tempRoutine;                        // handles the thrown spear
  std::vector<engine::Ref<engine::Collider>> friendsColls;  // allies found in the last search

  BossAI_H_ZombieGuardian();
  ~BossAI_H_ZombieGuardian() override;

  void started() override;
  void frame() override;
  void physicsStep() override;

  // Called by his animations and their states
  void ThrowAxe();
  void BuffFriends();
  void ThrowSpear();
  void ResetThrowSpear();

 private:
  // Distances are squared.
  void fight();
  void comeCloser(float distance, bool isBlocked);
  void fightClose(float distance, bool isBlocked);
  void strafe(bool isBlocked);
  void showPace();
  bool HasFriends();
  bool isFriend(const engine::Ref<engine::Collider>& other);
  void GetThrowedSpear();
  engine::Routine WaitForOwner();
  engine::Routine WaitWhileSpearFoundTarget();
  void followSpear();
  void findSpear();
  void setThrowState(int state);
  engine::Routine GetThrowedSpearRoutine();
  engine::Routine AttackRoutine();
  void follow(engine::Routine routine);

  engine::Ref<engine::SceneObject> pulledWith_;  // the last spear that pulled a hero of this game
};
