#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Boss of the prison. It floats towards the hero, and sometimes explodes, shoots several
// projectiles, or surrounds itself with orbs.
class BossAI_Ghost : public BossAI {
 public:
  NESTED_ENUM(skills, createCircleOrbs = 0)

  engine::Ref<engine::SceneObject> circleParent;   // of the orbs; stays around the ghost
  engine::Ref<engine::SceneObject> circleOrb;      // template
  float circleOrbsTimeActive = 8;                  // duration in seconds
  float circleOrbsTimeNext = 15;                   // average seconds between skills
  float circleOrbsTime = 0;                        // earliest game time of the next skill
  skills currentSkill = skills::createCircleOrbs;  // not read
  std::vector<engine::Ref<engine::Sound>> introSounds;

  void started() override;
  void frame() override;
  void physicsStep() override;

  // Called by its animations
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
