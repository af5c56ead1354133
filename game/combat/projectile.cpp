#include "game/combat/arrow_controller.h"

#include "engine/core/type.h"
#include "engine/core/unbuilt.h"

COMPONENT(ArrowController, obstacles, speedMod, addPushOnHit, getsStuck, explOnDestr,
          findTargetTrigger, explParticles, wallParticles, findNeighbours, debuff,
          randomDebuffArray, debuffChance, explRadius, useDoubleDamage, doubleDamage, followTarget,
          followUseNormalize, followingForce, followMaxAngle, followRangeDestroy, useDistanceLimit,
          maxFlightDistance, flightSpeedCurve, template_onDistanceLimitStop, distanceLimitStopTime,
          distLimit_spawnOnEnterObject, distLimit_spawnOnEnter_overlayPlayer, distLimit_spawnSound,
          startPosition, currentDistanceSqr, maxFlightDistanceSqr, flightProgress, flightTime,
          parent, returnToFather, dmg, damageStruct, ignoreDefencePersent, maxTargets,
          maxTargetsMod, maxNeighbours, ignoreContainers, containersDamage, spawnObjectOnExplosion,
          spawnExplosionTrace, spawnObjectsCount, spawnObjectsRange, explDamagePercent, stunMod,
          criticalChance, criticalMod, dir, strAttack, effects, canGetElementalMod,
          damageVisuals_localOffset, damageVisuals_angle, StartSound, StartSoundAlt, HitSound,
          HitSoundAlt, HitWallSound, HitWallSoundAlt, HitContainterSound, HitContainterSoundAlt,
          source, par, inited, once, missChance, skillLvl)

void ArrowController::created() { UNBUILT(); }

void ArrowController::frame() { UNBUILT(); }

void ArrowController::physicsStep() { UNBUILT(); }

void ArrowController::destroyed() { UNBUILT(); }

void ArrowController::Init(float dmg, const ArrowLaunch& launch) { UNBUILT(); }

void ArrowController::Init(const DamageStruct& damage, const ArrowLaunch& launch) { UNBUILT(); }

void ArrowController::InitRPC(engine::Vec2 direction, c::Factions parent) { UNBUILT(); }

void ArrowController::MultiplySpeed(float speedMod) { UNBUILT(); }

void ArrowController::DestroyDelay(float delay) { UNBUILT(); }

void ArrowController::DetachNetTransform() { UNBUILT(); }

void ArrowController::SetMaxFlightDistance(float distance) { UNBUILT(); }

void ArrowController::SetMaxFlightDistanceSqr(float distance) { UNBUILT(); }

void ArrowController::EnableDistanceLimit(bool enable) { UNBUILT(); }

void ArrowController::DistanceLimitSpawnObject(engine::Ref<engine::Object> enterObject,
                                               bool spawnAnyway) {
  UNBUILT();
}

engine::Ref<engine::Object> ArrowController::GetSource() const { return source; }

void ArrowController::SetSource(engine::Ref<engine::Object> source) { this->source = source; }

void ArrowController::AddMaxTargets(int value) { maxTargets += value; }

void ArrowController::SetMissChance(int chance) { missChance = chance; }

void ArrowController::SetContainersDamage(int newValue) { containersDamage = newValue; }

void ArrowController::SetExplRadius(float radius) { explRadius = radius; }

void ArrowController::InjectSkill(const SkillLvl& effectsContainer, int skillLvl) { UNBUILT(); }

void ArrowController::AddDamageElemental(c::DamageTypes damageType, bool spreadDamage) {
  UNBUILT();
}

void ArrowController::AddDamageVisualEffect(engine::Ref<engine::SceneObject> particles) {
  UNBUILT();
}

void ArrowController::RemoveVisualEffects() { UNBUILT(); }
