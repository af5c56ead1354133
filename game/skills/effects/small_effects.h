/*
 * Declares small skill effects that play sounds, shake the camera, react to blocked hits or act on
 * other skills and objects. The public fields are settings, and the methods that run an effect are
 * const, so they cannot store the progress of one use in those fields. Some effects act in a
 * single call through Activate or Invoke, while others follow a skill over time through OnEnter
 * and OnExit or through a state flag.
 */
#pragma once

#include <vector>

#include "game/skills/effects/effect.h"

class SE_PlaySFX : public SkillEffect {
 public:
  std::vector<engine::Ref<engine::Sound>> sfxArray;  // a random one is played
  float volume = 1;
  float delay = 0;                    // seconds
  bool ignoreSourcePosition = false;  // heard at the camera's position

  using SkillEffect::Activate;
  // Overridden in both forms, so the sound can be started with damage at hand or without it.
  void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void Activate(engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
};

// The caster's own attack sound.
class SE_PlaySFX_Attack : public SkillEffect {
 public:
  float volume = 1;
  float delay = 0;  // seconds
  bool ignoreSourcePosition = false;

  void Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
              const SkillLvl* effectsContainer) const override;
};

class SE_ShakeCamera : public SkillEffect {
 public:
  bool useDeviceVibration = false;
  float vibr_intensity = 0.4f;
  float vibr_time = 0.08f;
  bool useCameraShake = true;
  bool shakeAllPlayers = false;
  float shake_time = 0.1f;
  float shake_power = 0.15f;

  using SkillEffect::Activate;
  void Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void Activate(engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
  void StartShake(engine::Ref<Controller> source) const;
};

// Raises the damage with every tick while a skill is held.
class SE_DamagePerTick : public SkillEffect {
 public:
  // Forms a pair with OnExit. Both are const and the class has no fields, so whatever must last
  // from one to the other has to be kept outside the effect.
  void OnEnter(engine::Ref<Controller> source, int lvl,
               const SkillLvl* effectsContainer) const override;
  void OnExit(engine::Ref<Controller> source, int lvl,
              const SkillLvl* effectsContainer) const override;
};

// Gives debuffs to creatures whose hits are blocked.
class SE_BlockGetDamage : public SInject_GetTarget {
 public:
  void InvokeTarget(engine::Ref<engine::SceneObject> target, int lvl, int minLvl,
                    const std::vector<SkillDamageInjectContainer>& injects) const override;
};

class SE_StopOtherSkills : public SkillEffect {
 public:
  std::vector<engine::Ref<CharacterSkill>> skillsList;

  using SkillEffect::Activate;
  // Overriding one form of Activate would hide the base class's other forms; the using line above
  // keeps them callable on this type.
  void Activate(engine::Ref<Controller> source, int lvl,
                const SkillLvl* effectsContainer) const override;
};

// Shows an object while the skill is on.
class SE_SwitchSpawnObject : public SkillEffectSwitcher {
 public:
  engine::Ref<engine::SceneObject> spawnedPrefab;
  engine::Ref<engine::SceneObject> particles_onEnable;
  engine::Ref<engine::SceneObject> particles_onDisable;

  using SkillEffectSwitcher::Invoke;
  // One override takes both changes, told apart by `state`, in place of an OnEnter and OnExit
  // pair.
  void Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
              bool state) const override;
};

// Calls the thrown shield back.
class SE_ShieldThrowReturn : public SkillEffect {
 public:
  void OnEnter(engine::Ref<Controller> source, int lvl,
               const SkillLvl* effectsContainer) const override;
};
