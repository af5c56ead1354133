#pragma once

#include <vector>

#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/skills/effects/injector.h"
#include "game/skills/effects/state.h"

struct SkillEffectContainer {
  engine::Ref<SkillEffect> effect;
  bool manualActivate = false;  // only runs when `manualActivateFrom` activates it
  engine::Ref<SkillEffect> manualActivateFrom;
  engine::Int2 lvlsInterval = {0, 25};
};

// What a skill does at some of its levels. An interval that ends at 25 has no upper limit.
struct SkillLvl {
  c::DamageTypes mainDamageType = c::DamageTypes::_none;  // _none: untyped damage is lost
  engine::Int2 lvlsInterval = {0, 25};
  std::vector<SkillEffectContainer> effectsList;
  std::vector<SkillDamageInjectContainer> damageInjectors;
  std::vector<ConditionSelfClass> conditions;

  bool CheckConditions(engine::Ref<Controller> source, int lvl) const;

  // The steps of a use
  void OnEnter(engine::Ref<Controller> source, int lvl) const;
  void Activate(const DamageStruct& damage, engine::Ref<Controller> source, int lvl,
                bool state) const;
  void OnExit(engine::Ref<Controller> source, int lvl) const;
  void CustomLongPress(engine::Ref<Controller> source, int lvl) const;
  void InvokeTarget(engine::Ref<engine::SceneObject> target, int lvl) const;
  void ManualActivate(engine::Ref<SkillEffect> effect, const DamageStruct& damage,
                      engine::Ref<Controller> source, int lvl) const;
};
