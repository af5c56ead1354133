#pragma once

#include <vector>

#include "engine/core/asset.h"
#include "game/combat/forward.h"
#include "game/skills/forward.h"
#include "game/skills/price.h"

// One thing that a skill does. All heroes share the asset, so it stores nothing about a use.
// `effectsContainer` is the skill's level block, or null without a skill.
class SkillEffect : public engine::Asset {
 public:
  NESTED_ENUM(InvokeMode, OnEnter = 0, Invoke = 1, OnExit = 2, OnEnterAndInvoke = 3)

  InvokeMode invokeMode = InvokeMode::OnEnter;  // when to call `Activate`
  bool invokeWithDamage = true;                 // which version of `Activate` to call

  // The steps of a use
  virtual void OnEnter(engine::Ref<Controller> source, int lvl,
                       const SkillLvl* effectsContainer) const;
  virtual void Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                      const SkillLvl* effectsContainer) const;
  virtual void OnExit(engine::Ref<Controller> source, int lvl,
                      const SkillLvl* effectsContainer) const;

  // What the effect does
  virtual void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                        const SkillLvl* effectsContainer) const;
  virtual void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl) const;
  virtual void Activate(engine::Ref<Controller> source, int lvl,
                        const SkillLvl* effectsContainer) const;
};

// Has another effect when the button is held.
class SkillEffectCustomLongPress : public SkillEffect {
 public:
  engine::Ref<engine::Picture> previewEffectIcon;
  bool requiredST = false;  // does nothing without enough mana
  SkillSTPrice StPrice;

  virtual void OnLongPress(engine::Ref<Controller> source, int lvl) const;
};

// Can be switched on and off.
class SkillEffectSwitcher : public SkillEffect {
 public:
  using SkillEffect::Invoke;
  virtual void Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                      bool state) const;
};

// Affects a creature that hit the caster during a block.
class SInject_GetTarget : public SkillEffect {
 public:
  virtual void InvokeTarget(engine::Ref<engine::SceneObject> target, int lvl, int minLvl,
                            const std::vector<SkillDamageInjectContainer>& injects) const;
};

// Not used: no effect needs the injectors at its start.
class SInject_OnEnter : public SkillEffect {
 public:
  using SkillEffect::OnEnter;
  virtual void OnEnter(engine::Ref<Controller> source, int lvl,
                       const std::vector<SkillDamageInjectContainer>& injects) const;
};
