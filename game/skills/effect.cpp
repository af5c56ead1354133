/*
 * Defines the base of the skill effects and a set of small ones for sound, camera shake, ticking
 * damage, stopped skills and spawned objects. An effect has separate calls for entering, invoking
 * and leaving, and the base also has three forms of Activate with empty bodies. Each call is given
 * the caster and the level, and the methods are const, so an effect doesn't keep them in its plain
 * fields.
 */
#include "game/skills/effect.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/combat/damage.h"
#include "game/skills/small_effects.h"

ASSET(SkillEffect, invokeMode, invokeWithDamage)

ASSET(SkillEffectCustomLongPress, previewEffectIcon, requiredST, StPrice)

ASSET(SkillEffectSwitcher)

ASSET(SInject_GetTarget)

ASSET(SInject_OnEnter)

ASSET(SE_PlaySFX, sfxArray, volume, delay, ignoreSourcePosition)

ASSET(SE_PlaySFX_Attack, volume, delay, ignoreSourcePosition)

ASSET(SE_ShakeCamera, useDeviceVibration, vibr_intensity, vibr_time, useCameraShake,
      shakeAllPlayers, shake_time, shake_power)

ASSET(SE_DamagePerTick)

ASSET(SE_BlockGetDamage)

ASSET(SE_StopOtherSkills, skillsList)

ASSET(SE_SwitchSpawnObject, spawnedPrefab, particles_onEnable, particles_onDisable)

ASSET(SE_ShieldThrowReturn)

void SkillEffect::OnEnter(engine::Ref<Controller> source, int lvl,
                          const SkillLvl* effectsContainer) const {
  UNBUILT();
}

// The damage is a copy, here and in the other effects: changing it doesn't affect the caller or
// the next effect.
void SkillEffect::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                         const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SkillEffect::OnExit(engine::Ref<Controller> source, int lvl,
                         const SkillLvl* effectsContainer) const {
  UNBUILT();
}

// The three forms of Activate do nothing here, so a derived effect needs to define only those it
// uses. In C++, defining one hides the others when called through the derived type, but not
// through the base.
void SkillEffect::Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                           const SkillLvl* effectsContainer) const {}

void SkillEffect::Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl) const {}

void SkillEffect::Activate(engine::Ref<Controller> source, int lvl,
                           const SkillLvl* effectsContainer) const {}

// Does nothing by default, so a long press has a result only in classes that define their own.
void SkillEffectCustomLongPress::OnLongPress(engine::Ref<Controller> source, int lvl) const {}

// Takes the state in place of the effects container, so one function serves both switching on and
// off.
void SkillEffectSwitcher::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                                 bool state) const {}

// The empty body leaves the target alone. Injectors of this kind get a target and a minimum level,
// but no caster.
void SInject_GetTarget::InvokeTarget(engine::Ref<engine::SceneObject> target, int lvl, int minLvl,
                                     const std::vector<SkillDamageInjectContainer>& injects) const {
}

// Gets the caster but no target, unlike the injectors above.
void SInject_OnEnter::OnEnter(engine::Ref<Controller> source, int lvl,
                              const std::vector<SkillDamageInjectContainer>& injects) const {}

void SE_PlaySFX::Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                          const SkillLvl* effectsContainer) const {
  UNBUILT();
}

// The form for calls without damage. It is separate from the one above, so a change to how the
// sound is played has to suit both.
void SE_PlaySFX::Activate(engine::Ref<Controller> source, int lvl,
                          const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_PlaySFX_Attack::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                               const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_ShakeCamera::Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                              const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_ShakeCamera::Activate(engine::Ref<Controller> source, int lvl,
                              const SkillLvl* effectsContainer) const {
  UNBUILT();
}

// Needs only the caster, neither level nor damage, so it fits both forms of Activate.
void SE_ShakeCamera::StartShake(engine::Ref<Controller> source) const { UNBUILT(); }

// Comes as a pair with OnExit: what starts for a caster on entering has to end for the same caster
// on leaving.
void SE_DamagePerTick::OnEnter(engine::Ref<Controller> source, int lvl,
                               const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_DamagePerTick::OnExit(engine::Ref<Controller> source, int lvl,
                              const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_BlockGetDamage::InvokeTarget(engine::Ref<engine::SceneObject> target, int lvl, int minLvl,
                                     const std::vector<SkillDamageInjectContainer>& injects) const {
  UNBUILT();
}

void SE_StopOtherSkills::Activate(engine::Ref<Controller> source, int lvl,
                                  const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_SwitchSpawnObject::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                                  bool state) const {
  UNBUILT();
}

void SE_ShieldThrowReturn::OnEnter(engine::Ref<Controller> source, int lvl,
                                   const SkillLvl* effectsContainer) const {
  UNBUILT();
}
