#include "game/skills/effects/effect.h"

#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/render/camera.h"
#include "engine/scene/scene_object.h"
#include "game/dungeon/camera/camera_controller.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"
#include "game/skills/caster.h"
#include "game/skills/effects/injections.h"
#include "game/skills/effects/small_effects.h"
#include "game/ui/settings/settings_manager.h"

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

using engine::Ref;

namespace {

engine::Vec2 placeOfSound(const Controller& source, bool atCamera) {
  const Ref<CameraController> cameras = CameraController::Instance;
  return (atCamera && cameras && cameras->cam() ? cameras->cam()->object() : source.object())
      .position();
}

}  // namespace

// --- The moments of a use ---

void SkillEffect::OnEnter(Ref<Controller> source, int lvl, const SkillLvl* effectsContainer) const {
  if (invokeMode == InvokeMode::OnEnter || invokeMode == InvokeMode::OnEnterAndInvoke)
    Activate(source, lvl, effectsContainer);
}

void SkillEffect::Invoke(DamageStruct damage, Ref<Controller> source, int lvl,
                         const SkillLvl* effectsContainer) const {
  if (invokeMode != InvokeMode::Invoke && invokeMode != InvokeMode::OnEnterAndInvoke) return;
  if (invokeWithDamage)
    Activate(damage, source, lvl, effectsContainer);
  else
    Activate(source, lvl, effectsContainer);
}

void SkillEffect::OnExit(Ref<Controller> source, int lvl, const SkillLvl* effectsContainer) const {
  if (invokeMode == InvokeMode::OnExit) Activate(source, lvl, effectsContainer);
}

void SkillEffect::Activate(DamageStruct, Ref<Controller>, int, const SkillLvl*) const {}

void SkillEffect::Activate(DamageStruct, Ref<Controller>, int) const {}

void SkillEffect::Activate(Ref<Controller>, int, const SkillLvl*) const {}

void SkillEffectCustomLongPress::OnLongPress(Ref<Controller>, int) const {}

void SkillEffectSwitcher::Invoke(DamageStruct, Ref<Controller>, int, bool) const {}

void SInject_GetTarget::InvokeTarget(Ref<engine::SceneObject>, int, int,
                                     const std::vector<SkillDamageInjectContainer>&) const {}

void SInject_OnEnter::OnEnter(Ref<Controller>, int,
                              const std::vector<SkillDamageInjectContainer>&) const {}

// --- Sound and vibration ---

void SE_PlaySFX::Activate(DamageStruct, Ref<Controller> source, int lvl,
                          const SkillLvl* effectsContainer) const {
  Activate(source, lvl, effectsContainer);
}

void SE_PlaySFX::Activate(Ref<Controller> source, int, const SkillLvl*) const {
  show::sound(placeOfSound(*source, ignoreSourcePosition), sfxArray, volume, delay);
}

void SE_PlaySFX_Attack::Invoke(DamageStruct, Ref<Controller> source, int, const SkillLvl*) const {
  show::sound(placeOfSound(*source, ignoreSourcePosition), source->_creature->HitSound, volume,
              delay);
}

void SE_ShakeCamera::Activate(DamageStruct, Ref<Controller> source, int, const SkillLvl*) const {
  StartShake(source);
}

void SE_ShakeCamera::Activate(Ref<Controller> source, int, const SkillLvl*) const {
  StartShake(source);
}

void SE_ShakeCamera::StartShake(Ref<Controller> source) const {
  const Ref<PlayerController> player = playerOf(source);
  if (useDeviceVibration && SettingsManager::NeedVibration(false)) {
    engine::input::phoneVibration(vibr_time, player ? player->playerID() : 0);
    KeyBinding::Vibrate(vibr_intensity, vibr_time, false,
                        player && !shakeAllPlayers ? player->playerID() : KeyBinding::everybody);
  }
  const Ref<CameraController> cameras = CameraController::Instance;
  if (!useCameraShake || !cameras) return;
  if (shakeAllPlayers)
    cameras->ShakeAll(shake_time, shake_power);
  else if (player)
    cameras->Shake(player->playerID(), shake_time, shake_power);
}

// --- Others ---

void SE_DamagePerTick::OnEnter(Ref<Controller> source, int, const SkillLvl*) const {
  source->damagePerTickCounter = 0;
}

void SE_DamagePerTick::OnExit(Ref<Controller> source, int, const SkillLvl*) const {
  source->damagePerTickCounter = 0;
}

void SE_BlockGetDamage::InvokeTarget(Ref<engine::SceneObject> target, int lvl, int,
                                     const std::vector<SkillDamageInjectContainer>& injects) const {
  const Ref<Creature> creature = target ? target->get<Creature>() : nullptr;
  if (!creature) return;
  for (const SkillDamageInjectContainer& injector : injects) {
    if (injector.conditions.empty() ||
        injector.injectType != SkillDamageInjectContainer::InjectTypes::AddTargetDebuff ||
        !injector.CheckTarget(target, lvl, {}))
      continue;
    injections::addDebuffs(injector, *creature, lvl);
  }
}

void SE_StopOtherSkills::Activate(Ref<Controller> source, int, const SkillLvl*) const {
  if (const Ref<PlayerController> player = playerOf(source))
    for (const Ref<CharacterSkill>& skill : skillsList) player->SkillStop(skill);
}

void SE_SwitchSpawnObject::Invoke(DamageStruct, Ref<Controller> source, int, bool state) const {
  const engine::Vec3 here = source->object().position();
  Ref<engine::SceneObject>& shown = placedBy(*this, source);
  if (!shown) shown = engine::spawn(spawnedPrefab, engine::Place{here}, &source->object());
  shown->setActive(state);
  show::effect(state ? particles_onEnable : particles_onDisable, here, 1);
}

void SE_ShieldThrowReturn::OnEnter(Ref<Controller> source, int, const SkillLvl*) const {
  source->ShieldThrowReturns();
}
