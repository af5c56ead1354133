#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Hides in a pit until it is broken, or few other monsters are left on the floor. Creatures killed
// by it leave no corpses.
class BossAI_H_DeadEater : public BossAI {
 public:
  NESTED_ENUM(AttacksList, _None = 0, MeleeHead = 1, MeleeBlade = 2, LongAttack = 3, JumpBlades = 4,
              Distance = 5)

  engine::Ref<engine::SceneObject> deadEaterPit_template;
  engine::Ref<engine::SceneObject> visualsRoot;  // hidden while it is in the pit
  engine::Ref<Container> deadEaterPit;
  float angle = 0;  // degrees between its front and the target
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
  void DeadEater_Shoot();  // called by its animation

 private:
  void hide(bool isHidden);
  void listen();
  bool tryStrike(float distance);
  void fight();
};

// A mad boss in chains, who fights like an ordinary monster.
class BossAI_H_ChainedOne : public BossAI {
 public:
  void started() override;
};
