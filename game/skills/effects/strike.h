#pragma once

#include <vector>

#include "engine/core/routine.h"
#include "game/combat/damage.h"
#include "game/skills/effects/injector.h"

// One strike of a skill on its way through those that it hits. What an injector changes for one of
// them, the later ones get too.
struct Strike {
  engine::Ref<Controller> source;
  int lvl;
  const SkillLvl* block;  // none: nobody used a skill
  DamageStruct damage;
  std::vector<engine::Ref<engine::SceneObject>> struck = {};
  float ignoredArmour = 0;  // percent
  float critical = 1;
  bool power = false;
  std::vector<engine::RoutineHandle> open = {};  // whose fate their owners still have to tell

  const std::vector<SkillDamageInjectContainer>& injectors() const;
  void before(const engine::Ref<Creature>& target, DamageStruct& dealt);
  // Whoever has survived a blow gets the rest of it.
  void after(const engine::Ref<Creature>& target, const DamageStruct& dealt);
  // Once it is known who has: what the strike gives for them all, and for those whom it killed.
  static engine::Routine end(Strike strike);
};
