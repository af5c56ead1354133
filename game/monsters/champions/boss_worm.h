#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Lives in a wall, and comes out as long as somebody is near. Who breaks the wall tears it out,
// helpless.
class BossAI_H_DirtDungWorm : public BossAI {
 public:
  engine::Ref<engine::SceneObject> archSourceTransform;  // its mouth
  engine::Ref<engine::SceneObject> wormHoleTemplate;
  engine::Ref<engine::SceneObject> wormHoleGo;
  engine::Ref<engine::SceneObject> destoryableWallGo;  // what it lives in
  engine::Vec2 targetDirArch;                          // of the next spit
  float nextChangeState = 0;  // game time from which it may come out or hide

  BossAI_H_DirtDungWorm();
  ~BossAI_H_DirtDungWorm() override;

  void started() override;
  void physicsStep() override;
  void DDW_ArchEvent();  // called by its clips

 private:
  void moveIn();
  engine::Routine moveInOnceBuilt();
  void dig();
  void fallOut();
  void setShown(bool isShown);
  void fight();

  bool liesOutside_ = false;
};
