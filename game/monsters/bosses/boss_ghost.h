#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Haunts the prison. It floats after the hero; now and then it bursts, shoots a fan, or wraps
// itself in a ring of orbs.
class BossAI_Ghost : public BossAI {
 public:
  NESTED_ENUM(skills, createCircleOrbs = 0)

  engine::Ref<engine::SceneObject> circleParent;   // of the ring; it stays round the ghost
  engine::Ref<engine::SceneObject> circleOrb;      // template
  float circleOrbsTimeActive = 8;                  // seconds
  float circleOrbsTimeNext = 15;                   // seconds between skills, about
  float circleOrbsTime = 0;                        // game time of the next one, at the earliest
  skills currentSkill = skills::createCircleOrbs;  // not read
  std::vector<engine::Ref<engine::Sound>> introSounds;

  void started() override;
  void frame() override;
  void physicsStep() override;

  // Called by its clips
  void InstanceExpl();
  void ExplEffect();
  void UseSkill();
  void SkillCircleOrbs();

 protected:
  void defeated() override;

 private:
  engine::Routine intro();
  bool reachesTarget(float distance) const;
  void strike();
  void chooseSkill();
  void postponeSkills();
  void addOrb(engine::Vec2 place);
};
