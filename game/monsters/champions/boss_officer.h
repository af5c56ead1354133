#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Fights with sword and shield, and is slow while blocking. Sometimes he hits everyone around him
// with the shield, which also strengthens the monsters on his side.
class BossAI_H_GoblinOfficer : public BossAI {
 public:
  NESTED_ENUM(AttackTypes, _None = 0, Melee_Speed = 1, Melee_Speed2 = 2, Melee_Power = 3,
              Melee_PowerLong = 4, ShieldBum = 5)

  engine::Ref<Buff> alliesBuff;
  engine::Ref<engine::Sprite> sr_block;  // raised shield
  float angle = 0;                       // degrees between his front and the target
  engine::Vec2 altPoint;
  float nextAltPointTimer = 0;
  float nextBlockTimer = 0;  // earliest game time to raise or lower the shield
  bool blockState = false;
  AttackTypes lastAttack = AttackTypes::_None;
  bool firstTargetOverride = true;  // he has had no target yet
  float nextShieldBum = 0;          // game time

  BossAI_H_GoblinOfficer();
  ~BossAI_H_GoblinOfficer() override;

  void started() override;
  void physicsStep() override;
  void UpdateAnimator() override;
  void SetBlockState(bool value);
  void ShieldBumEvent();  // called by his animation

 private:
  void fight();
  bool tryStrike(float distance);
};
