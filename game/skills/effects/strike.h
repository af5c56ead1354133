#pragma once

#include <vector>

#include "engine/core/routine.h"
#include "game/combat/damage.h"
#include "game/skills/effects/injector.h"

// One strike of a skill, from target to target. Changes by an injector for one target also apply to
// all later ones.
struct Strike {
  engine::Ref<Controller> source;
  int lvl;
  const SkillLvl* block;  // null: without a skill
  DamageStruct damage;
  std::vector<engine::Ref<engine::SceneObject>> struck = {};
  float ignoredArmour = 0;  // percent
  float critical = 1;
  bool power = false;
  std::vector<engine::RoutineHandle> open = {};  // routines that wait for a hit's outcome

  const std::vector<SkillDamageInjectContainer>& injectors() const;
  void beforeHit(const engine::Ref<Creature>& target, DamageStruct& dealt);
  // Applies the remaining effects if the target survives.
  void afterHit(const engine::Ref<Creature>& target, const DamageStruct& dealt);
  // When the outcome is known for all targets, this applies the effects for the whole strike.
  static engine::Routine end(Strike strike);
};
