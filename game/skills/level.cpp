#include "game/skills/level.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

RECORD(SkillEffectContainer, effect, manualActivate, manualActivateFrom, lvlsInterval)

RECORD(SkillLvl, mainDamageType, lvlsInterval, effectsList, damageInjectors, conditions)

bool SkillLvl::CheckConditions(engine::Ref<Controller> source, int lvl) const { return UNBUILT(); }

void SkillLvl::OnEnter(engine::Ref<Controller> source, int lvl) const { UNBUILT(); }

void SkillLvl::Activate(const DamageStruct& damage, engine::Ref<Controller> source, int lvl,
                        bool state) const {
  UNBUILT();
}

void SkillLvl::OnExit(engine::Ref<Controller> source, int lvl) const { UNBUILT(); }

void SkillLvl::CustomLongPress(engine::Ref<Controller> source, int lvl) const { UNBUILT(); }

void SkillLvl::InvokeTarget(engine::Ref<engine::SceneObject> target, int lvl) const { UNBUILT(); }

void SkillLvl::ManualActivate(engine::Ref<SkillEffect> effect, const DamageStruct& damage,
                              engine::Ref<Controller> source, int lvl) const {
  UNBUILT();
}
