#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Lives in a wall, and comes out while a target is near. It is helpless if the wall is destroyed.
class BossAI_H_DirtDungWorm : public BossAI {
 public:
  engine::Ref<engine::SceneObject> archSourceTransform;  // its mouth
  engine::Ref<engine::SceneObject> wormHoleTemplate;
  engine::Ref<engine::SceneObject> wormHoleGo;
  engine::Ref<engine::SceneObject> destoryableWallGo;  // the wall or hole that it lives in
  engine::Vec2 targetDirArch;                          // direction of the next shot
  float nextChangeState = 0;                           // earliest game time to come out or hide

  BossAI_H_DirtDungWorm();
  ~BossAI_H_DirtDungWorm() override;

  void started() override;
  void physicsStep() override;
  void DDW_ArchEvent();  // called by its animations

 private:
  void hideInWall();
  engine::Routine hideInWallOnceBuilt();
  void dig();
  void leaveWall();
  void setShown(bool isShown);
  void fight();

  bool liesOutside_ = false;
};
