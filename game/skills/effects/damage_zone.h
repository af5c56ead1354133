#pragma once

#include <vector>

#include "engine/core/component.h"
#include "game/foundation/constants.h"
#include "game/monsters/forward.h"
#include "game/skills/effects/effect.h"

// Hits everything in front of the caster.
class SE_DamageZone : public SkillEffect {
 public:
  NESTED_ENUM(DamageZoneTypes, Circle = 0, Ray = 1)

  DamageZoneTypes dmgZoneType = DamageZoneTypes::Circle;
  float customDistanceMod = 1;  // added to the distance of the strike
  float attackDistanceMod = 1;  // multiplied with the caster's attack distance
  bool checkWallSparks = false;
  bool damageContainers = true;
  bool activateLevers = true;
  bool offsetWithRange = false;  // for a larger circle, the centre is further away
  float rangeMod = 1;
  c::DamageTypes replaceDamageType = c::DamageTypes::_none;  // _none: no replacement
  float replaceDamagePercent = 1;                            // 0 to 1
  bool damageOnlyClasses = false;
  std::vector<MobClassess> mobClasses;

  DamageZoneTypes GetZoneType() const { return dmgZoneType; }
  float GetAttackDistance() const { return attackDistanceMod; }
  engine::Vec2 GetPosition(engine::Ref<Controller> source, float modifier) const;

  void Invoke(DamageStruct damage, engine::Ref<Controller> source, int lvl,
              const SkillLvl* effectsContainer) const override;

  // Hits everything in the list, as a routine of the caster. The static version is for damage
  // without a SkillEffect. There, the level block may be null.
  engine::Routine OverlapAttackEventCoroutine(engine::Ref<Controller> source,
                                              std::vector<engine::Ref<engine::Collider>> colls,
                                              DamageStruct damageStruct, int lvl,
                                              const SkillLvl* effectsContainer) const;
  static engine::Routine StaticOverlapAttackEventCoroutine(
      engine::Ref<Controller> source, std::vector<engine::Ref<engine::Collider>> colls,
      DamageStruct damageStruct, int lvl, const SkillLvl* effectsContainer);

  // Injectors before and after one hit, and after the whole strike. `target` is null for things.
  static void ActivateInjector_BeforeDamage(const SkillDamageInjectContainer& inj,
                                            engine::Ref<Creature> target,
                                            engine::Ref<Controller> source, int lvl,
                                            DamageStruct& damageStruct, float& ignoreArmorPercent,
                                            float& critChanceMod, bool& powerAttack);
  static void ActivateInjector_AfterDamage(const SkillDamageInjectContainer& inj,
                                           engine::Ref<Creature> target,
                                           engine::Ref<Controller> source, int lvl,
                                           const DamageStruct& damageStruct);
  static void AfterDamage(engine::Ref<Controller> source, const DamageStruct& damageStruct, int lvl,
                          const SkillLvl* effectsContainer,
                          const std::vector<engine::Ref<engine::SceneObject>>& damagedTargets);
  static void InjExplosion(const SkillDamageInjectContainer& inj,
                           engine::Ref<engine::SceneObject> target, engine::Ref<Controller> source,
                           int lvl, const DamageStruct& damageStruct);

 private:
  bool isTargetClass(const Creature& target) const;
};
