#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Boss of the catacombs. It slams nearby heroes and spits at others. When wounded, it turns red and
// fast, or green and slow. While green, it leaks poison, and splits off small slimes when hit.
class BossAI_Slime : public BossAI {
 public:
  NESTED_ENUM(BOSS_SLIME_PHASES, BEGIN = 0, AGGRESSIVE = 1, POISONED = 2)

  BOSS_SLIME_PHASES BossPhase = BOSS_SLIME_PHASES::BEGIN;
  float archCD = 3;                 // minimum seconds between shots
  float changePhaseChance = 0.05f;  // 0 to 1, per physics step
  float hpAggressive = 0.7f;        // the phase can begin below this share of its health
  float hpPoisoned = 0.55f;
  float timeAggressive = 8;  // average seconds
  float timePoisoned = 10;
  engine::Ref<engine::SceneObject> slimeMob;  // template
  float nextMelee = 0;                        // not read
  std::vector<engine::Ref<engine::Sound>> introSounds, phaseSounds;

  void started() override;
  void frame() override;
  void physicsStep() override;
  void OnDamage() override;

 protected:
  void defeated() override;

 private:
  bool broodsTurn_ = false;  // monsters' effects are only updated in every other step

  bool tryChangePhase();
  void enter(BOSS_SLIME_PHASES phase);
  void followOwner();
  void attack();
  void retreat();
  void splitOff();
  std::vector<engine::Ref<AIController>> minions() const;  // only living ones
};
