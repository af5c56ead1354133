#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Hides in a pit until somebody breaks it, or hardly anybody else is left on the floor. Whom it
// kills leaves no corpse.
class BossAI_H_DeadEater : public BossAI {
 public:
  NESTED_ENUM(AttacksList, _None = 0, MeleeHead = 1, MeleeBlade = 2, LongAttack = 3, JumpBlades = 4,
              Distance = 5)

  engine::Ref<engine::SceneObject> deadEaterPit_template;
  engine::Ref<engine::SceneObject> visualsRoot;  // hidden while it is in the pit
  engine::Ref<Container> deadEaterPit;
  float angle = 0;  // degrees between its facing and its target
  engine::Vec2 altPoint;
  float nextAltPointTimer = 0;
  AttacksList lastAttack = AttacksList::_None;

  BossAI_H_DeadEater();
  ~BossAI_H_DeadEater() override;

  void started() override;
  void physicsStep() override;
  void UpdateAnimator() override;
  void StartFight();
  void SpawnPit();
  void DeadEater_Shoot();  // called by its clip

 private:
  void hide(bool isHidden);
  void listen();
  bool strikes(float distance);
  void fight();
};

// In chains, and mad. It has the mind of an ordinary monster.
class BossAI_H_ChainedOne : public BossAI {
 public:
  void started() override;
};
