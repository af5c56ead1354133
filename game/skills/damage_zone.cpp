/*
 * Declares the settings of an effect that damages what is in a zone, and defines the functions
 * around its hits. The damage and the list of colliders are passed by value to the routines, while
 * the functions for a single target share their values with the caller by reference.
 */
#include "game/skills/damage_zone.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"
#include "game/combat/damage.h"
#include "game/monsters/kinds.h"

ASSET(SE_DamageZone, dmgZoneType, customDistanceMod, attackDistanceMod, checkWallSparks,
      damageContainers, activateLevers, offsetWithRange, rangeMod, replaceDamageType,
      replaceDamagePercent, damageOnlyClasses, mobClasses)

engine::Vec2 SE_DamageZone::GetPosition(engine::Ref<Controller> source, float modifier) const {
  return UNBUILT();
}

void SE_DamageZone::Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
                           const SkillLvl* effectsContainer) const {
  UNBUILT();
}

// The colliders and the damage are copies, so the caller may change or drop its own. The effects
// container is only a pointer and stays under its owner's control.
engine::Routine SE_DamageZone::OverlapAttackEventCoroutine(
    engine::Ref<Controller> source, std::vector<engine::Ref<engine::Collider>> colls,
    DamageStruct damageStruct, int lvl, const SkillLvl* effectsContainer) const {
  return UNBUILT();
}

engine::Routine SE_DamageZone::StaticOverlapAttackEventCoroutine(
    engine::Ref<Controller> source, std::vector<engine::Ref<engine::Collider>> colls,
    DamageStruct damageStruct, int lvl, const SkillLvl* effectsContainer) {
  return UNBUILT();
}

// The last four parameters are references, so what an injector sets here, such as the critical
// chance or a power attack, is seen by the caller and by injectors called after it with the same
// variables.
void SE_DamageZone::ActivateInjector_BeforeDamage(const SkillDamageInjectContainer& inj,
                                                  engine::Ref<Creature> target,
                                                  engine::Ref<Controller> source, int lvl,
                                                  DamageStruct& damageStruct,
                                                  float& ignoreArmorPercent, float& critChanceMod,
                                                  bool& powerAttack) {
  UNBUILT();
}

// Critical chance and power attack are no longer parameters at this stage; only the damage and the
// ignored armour can still be changed for the caller.
void SE_DamageZone::ActivateInjector_AfterDamage(const SkillDamageInjectContainer& inj,
                                                 engine::Ref<Creature> target,
                                                 engine::Ref<Controller> source, int lvl,
                                                 DamageStruct& damageStruct,
                                                 float& ignoreArmorPercent) {
  UNBUILT();
}

// Gets the damage and the targets as constants: it can react to them but not alter them.
void SE_DamageZone::AfterDamage(
    engine::Ref<Controller> source, const DamageStruct& damageStruct, int lvl,
    const SkillLvl* effectsContainer,
    const std::vector<engine::Ref<engine::SceneObject>>& damagedTargets) {
  UNBUILT();
}

void SE_DamageZone::InjExplosion(const SkillDamageInjectContainer& inj,
                                 engine::Ref<engine::SceneObject> target,
                                 engine::Ref<Controller> source, int lvl,
                                 const DamageStruct& damageStruct) {
  UNBUILT();
}
