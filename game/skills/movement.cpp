#include "game/skills/movement.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/combat/damage.h"

ASSET(SE_JumpToTarget, selectTargetType, jumpToCursorIfPossible, damageEveryoneInRay, lerpMovement,
      preferBack, sfx_onFinish_volume, sfx_onFinish, rangeMod)

ASSET(SE_Control, range, multiplyRangeInjector, sfx_onSuccess_volume, sfx_onSuccess,
      sfx_onFail_volume, sfx_onFail, sfx_onCancelControl)

ASSET(SE_AddEffect, targets_self, targets_friends, targets_enemies, range, multiplyRangeInjector)

ASSET(SE_LongPress_CreateReturnPoint, returnPointPrefab, onReturningParticles, sfx_onInstall,
      sfx_onRemove, sfx_onUse, onCreateEffect, effectTimer)

ASSET(SE_SwitchStealth)

void SE_JumpToTarget::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                             const SkillLvl* effectsContainer) const {
  UNBUILT();
}

engine::Routine SE_JumpToTarget::JumpToTargetCoroutine(DamageStruct damage,
                                                       engine::Ref<Controller> source, int lvl,
                                                       const SkillLvl* effectsContainer,
                                                       engine::Vec2 targetPoint,
                                                       engine::Vec2 direction, int steps) const {
  return UNBUILT();
}

float SE_JumpToTarget::GetColliderRadius(engine::Ref<engine::Collider> collider,
                                         engine::Ref<Creature> creature) const {
  return UNBUILT();
}

void SE_Control::Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                          const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_Control::OnLongPress(engine::Ref<Controller> source, int lvl) const { UNBUILT(); }

void SE_AddEffect::Activate(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                            const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_AddEffect::ActivateEffect(engine::Ref<Controller> source,
                                  const SkillDamageInjectContainer& injector, int lvl,
                                  float rangeFactor) const {
  UNBUILT();
}

void SE_LongPress_CreateReturnPoint::OnLongPress(engine::Ref<Controller> source, int lvl) const {
  UNBUILT();
}

void SE_LongPress_CreateReturnPoint::Activate(DamageStruct damage, engine::Ref<Controller> source,
                                              int lvl, const SkillLvl* effectsContainer) const {
  UNBUILT();
}

void SE_LongPress_CreateReturnPoint::DisableSkill(engine::Ref<Creature> creature) const {
  UNBUILT();
}

void SE_SwitchStealth::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                              bool state) const {
  UNBUILT();
}
