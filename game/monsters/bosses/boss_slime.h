#pragma once

#include "game/monsters/bosses/boss_ai.h"

// Lord of the catacombs. It slams whoever is near and spits fans at the others. When it is hurt it
// turns red and fast, or green and slow; then it leaks poison, and hits split small slimes off it.
class BossAI_Slime : public BossAI {
 public:
  NESTED_ENUM(BOSS_SLIME_PHASES, BEGIN = 0, AGGRESSIVE = 1, POISONED = 2)

  BOSS_SLIME_PHASES BossPhase = BOSS_SLIME_PHASES::BEGIN;
  float archCD = 3;                 // seconds between fans, at least
  float changePhaseChance = 0.05f;  // 0 to 1, every physics step
  float hpAggressive = 0.7f;        // share of its health below which the phase can begin
  float hpPoisoned = 0.55f;
  float timeAggressive = 8;  // seconds, on average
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
  bool broodsTurn_ = false;  // time passes for monsters in every other step

  bool changesPhase();
  void enter(BOSS_SLIME_PHASES phase);
  void followOwner();
  void attack();
  void retreat();
  void splitOff();
  std::vector<engine::Ref<AIController>> minions() const;  // that live
};
