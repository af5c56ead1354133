#include "game/skills/effects/damage_zone.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/attacks/blow.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/hit/hit_stop_service.h"
#include "game/dungeon/objects/container.h"
#include "game/foundation/show.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/skills/caster.h"
#include "game/skills/effects/injections.h"
#include "game/skills/effects/strike.h"
#include "game/skills/level.h"

ASSET(SE_DamageZone, dmgZoneType, customDistanceMod, attackDistanceMod, checkWallSparks,
      damageContainers, activateLevers, offsetWithRange, rangeMod, replaceDamageType,
      replaceDamagePercent, damageOnlyClasses, mobClasses)

using engine::Ref;
using engine::SceneObject;
using engine::Vec2;
using Injector = SkillDamageInjectContainer;

namespace {

void hit(const Strike& strike, Creature& target, const DamageStruct& dealt, float criticalChance) {
  target.SetDamage(dealt, {.critical = criticalChance,
                           .source = strike.source,
                           .strAttack = strike.power,
                           .effects = blow::weaponEffects(*strike.source->_creature),
                           .ignoreDefencePersent = strike.ignoredArmour});
}

bool isInReach(Controller& source, const Creature& target) {
  return !target.Immortal && target.faction != source._creature->faction &&
         !source.ObstacleToTarget(target.object().position(), true);
}

// --- Injectors ---

// Returns the targets that the strike killed. Targets that no longer exist count as killed.
std::vector<Ref<SceneObject>> killedAmong(std::vector<Ref<SceneObject>> targets) {
  std::erase_if(targets, [](const Ref<SceneObject>& target) {
    if (!target) return false;
    const Ref<Creature> creature = target->get<Creature>();
    return !creature || (creature->alive && creature->HP > 0);
  });
  return targets;
}

void leaveObjects(const Injector& injector, const Ref<Controller>& source,
                  std::vector<Ref<SceneObject>> killed, float factor) {
  std::erase(killed, nullptr);
  if (killed.empty()) return;
  const DamageStruct damage = source->_creature->DamageFull() * factor;
  injector.spawnObjData.SpawnObjects(source, engine::random().pick(killed), &damage);
}

// Applies effects that follow the damage, if the target has survived.
engine::Routine affect(const std::vector<Injector>* injectors, Ref<Creature> target,
                       Ref<Controller> source, int lvl, DamageStruct dealt) {
  co_await harm::awaitOutcome(target);
  if (!target || !target->alive || target->HP <= 0) co_return;
  for (const Injector& injector : *injectors)
    SE_DamageZone::ActivateInjector_AfterDamage(injector, target, source, lvl, dealt);
}

}  // namespace

// --- A strike ---

const std::vector<Injector>& Strike::injectors() const {
  static const std::vector<Injector> none;
  return block ? block->damageInjectors : none;
}

void Strike::beforeHit(const Ref<Creature>& target, DamageStruct& dealt) {
  for (const Injector& injector : injectors())
    SE_DamageZone::ActivateInjector_BeforeDamage(injector, target, source, lvl, dealt,
                                                 ignoredArmour, critical, power);
}

void Strike::afterHit(const Ref<Creature>& target, const DamageStruct& dealt) {
  if (!injectors().empty())
    open.push_back(source->start(affect(&injectors(), target, source, lvl, dealt)));
}

engine::Routine Strike::end(Strike strike) {
  for (const engine::RoutineHandle& one : strike.open) co_await engine::ended(one);
  SE_DamageZone::AfterDamage(strike.source, strike.damage, strike.lvl, strike.block, strike.struck);
}

// --- The zone ---

Vec2 SE_DamageZone::GetPosition(Ref<Controller> source, float modifier) const {
  const Creature& creature = *source->_creature;
  const Ref<engine::CircleCollider> body =
      creature.coll ? creature.coll : source->get<engine::CircleCollider>();
  const float ahead = customDistanceMod + (body ? body->radius() * 0.5f : 0) +
                      creature.attackDistance * attackDistanceMod;
  return Vec2(source->object().position()) + source->object().forward() * (ahead * modifier);
}

void SE_DamageZone::Invoke(DamageStruct damage, Ref<Controller> source, int lvl,
                           const SkillLvl* effectsContainer) const {
  const Creature& creature = *source->_creature;
  float range = rangeMod;
  for (const Injector& injector : effectsContainer->damageInjectors) {
    if (injector.injectType == Injector::InjectTypes::MultiplyRange &&
        injector.CheckTarget({}, lvl, &source->object())) {
      range *= injector.GetResult(lvl) * 0.01f;
      break;
    }
    if (injector.injectType == Injector::InjectTypes::DamagePercentPerTick &&
        source->damagePerTickCounter > 0)
      damage.Multiply(1 + source->damagePerTickCounter * 0.01f);
  }
  range *= injections::reachFactor(source);

  std::vector<Ref<engine::Collider>> found;
  if (dmgZoneType == DamageZoneTypes::Circle) {
    found = engine::physics::inCircle(GetPosition(source, offsetWithRange ? range * 0.5f + 1 : 1),
                                      range * creature.attackRange, source->targets);
  } else {
    for (const engine::physics::Hit& hit : engine::physics::rayAll(
             source->object().position(), source->object().forward(),
             range * creature.attackDistance * attackDistanceMod, source->targets))
      found.push_back(hit.collider);
  }
  if (source->object().isActiveInHierarchy())
    source->start(OverlapAttackEventCoroutine(source, found, damage, lvl, effectsContainer));
  if (checkWallSparks) source->CheckWallSparks();
}

// --- The strike ---

// One target per frame, so that a crowd does not slow down the game.
engine::Routine SE_DamageZone::OverlapAttackEventCoroutine(Ref<Controller> source,
                                                           std::vector<Ref<engine::Collider>> colls,
                                                           DamageStruct damageStruct, int lvl,
                                                           const SkillLvl* effectsContainer) const {
  if (colls.empty()) co_return;
  Strike strike{source, lvl, effectsContainer,
                damageStruct * blow::crowdFactor(*source->_creature, colls)};
  strike.beforeHit({}, strike.damage);
  injections::setDamageType(strike.damage, *effectsContainer);
  if (const Ref<Character> hero = heroOf(source)) hero->UpdateDamage(strike.damage);

  std::vector<Ref<SceneObject>> handled;
  while (!colls.empty()) {
    const Ref<engine::Collider> collider = colls.back();
    colls.pop_back();
    if (!collider || !collider->object().isActiveInHierarchy()) continue;
    const Ref<SceneObject> object = &collider->object();
    if (std::find(handled.begin(), handled.end(), object) != handled.end()) continue;

    if (const Ref<Creature> target = collider->get<Creature>()) {
      if (!isTargetClass(*target) || !isInReach(*source, *target) ||
          source->CheckAttackMiss(target))
        continue;
      strike.struck.push_back(object);
      if (replaceDamageType != c::DamageTypes::_none)
        strike.damage.SpreadDamagePart(replaceDamageType, replaceDamagePercent);
      DamageStruct dealt = strike.damage;
      strike.beforeHit(target, dealt);
      hit(strike, *target, dealt, strike.critical + blow::criticalChance(*source->_creature));
      strike.afterHit(target, strike.damage);
      if (strike.struck.size() == 1)
        effectsContainer->ManualActivate(const_cast<SE_DamageZone*>(this), strike.damage, source,
                                         lvl);
    } else if (const Ref<Container> container = collider->get<Container>();
               container && damageContainers) {
      if (blow::isHidden(*source, *collider)) continue;
      blow::hitContainer(*source, *collider, *container, strike.power ? 2 : 1);
      HitStopService::TryFromPlayerContainerHit(playerOf(source));
    } else if (!blow::hitThing(*source, *collider, activateLevers)) {
      continue;
    }
    handled.push_back(object);
    co_await engine::nextGameFrame();
  }
  co_await Strike::end(strike);
}

// For explosions and the like. Critical chance and ignored armour are reset for each target.
engine::Routine SE_DamageZone::StaticOverlapAttackEventCoroutine(
    Ref<Controller> source, std::vector<Ref<engine::Collider>> colls, DamageStruct damageStruct,
    int lvl, const SkillLvl* effectsContainer) {
  if (colls.empty()) co_return;
  Strike strike{source, lvl, effectsContainer, damageStruct};
  while (!colls.empty()) {
    const Ref<engine::Collider> collider = colls.back();
    colls.pop_back();
    if (!collider || !collider->object().isActiveInHierarchy()) continue;
    if (const Ref<Creature> target = collider->get<Creature>()) {
      if (isInReach(*source, *target)) {
        if (source->CheckAttackMiss(target)) continue;
        strike.struck.push_back(&collider->object());
        strike.ignoredArmour = 0;
        strike.critical = 1;
        strike.beforeHit(target, strike.damage);
        hit(strike, *target, strike.damage,
            strike.critical * blow::criticalChance(*source->_creature));
        strike.afterHit(target, strike.damage);
      }
    } else if (const Ref<Container> container = collider->get<Container>()) {
      if (!blow::isHidden(*source, *collider))
        blow::hitContainer(*source, *collider, *container, strike.power ? 2 : 1);
    } else {
      blow::hitThing(*source, *collider);
    }
    co_await engine::nextGameFrame();
  }
  co_await Strike::end(strike);
}

bool SE_DamageZone::isTargetClass(const Creature& target) const {
  const auto* mob = dynamic_cast<const Mob*>(&target);
  return !damageOnlyClasses || !mob ||
         std::find(mobClasses.begin(), mobClasses.end(), mob->mobClass) != mobClasses.end();
}

// --- Injectors ---

void SE_DamageZone::ActivateInjector_BeforeDamage(const Injector& inj, Ref<Creature> target,
                                                  Ref<Controller> source, int lvl,
                                                  DamageStruct& damageStruct,
                                                  float& ignoreArmorPercent, float& critChanceMod,
                                                  bool& powerAttack) {
  if (inj.HasTargetCondition() != static_cast<bool>(target) ||
      !inj.CheckTarget(target ? &target->object() : nullptr, lvl, &source->object()))
    return;
  const float result = inj.GetResult(lvl);
  switch (inj.injectType) {
    case Injector::InjectTypes::AddDamagePercent:
    case Injector::InjectTypes::AddDamageValue:
    case Injector::InjectTypes::ReplaceDmgType:
    case Injector::InjectTypes::AddDamage_FromShieldDefence:
      injections::changeDamage(inj, heroOf(source), lvl, damageStruct,
                               damageStruct.GetMainDamageType());
      break;
    case Injector::InjectTypes::IgnoreArmor:
      ignoreArmorPercent += result;
      break;
    case Injector::InjectTypes::PowerAttack:
      powerAttack = true;
      break;
    case Injector::InjectTypes::CritChance:
      critChanceMod = result + 1;
      break;
    case Injector::InjectTypes::InstantKill:
      if (!target) break;
      ignoreArmorPercent = 100;
      damageStruct.SetDamage_MainType(target->HP_max());
      break;
    default:
      break;
  }
}

void SE_DamageZone::ActivateInjector_AfterDamage(const Injector& inj, Ref<Creature> target,
                                                 Ref<Controller> source, int lvl,
                                                 const DamageStruct& damageStruct) {
  if (!inj.CheckTarget(&target->object(), lvl, &source->object())) return;
  const float result = inj.GetResult(lvl);
  Creature& caster = *source->_creature;
  const Vec2 there = target->object().position();
  switch (inj.injectType) {
    case Injector::InjectTypes::AddTargetDebuff:
      injections::addDebuffs(inj, *target, lvl);
      break;
    case Injector::InjectTypes::AddTargetStatEffect:
      injections::raiseMeter(inj, *target, lvl, [=, &inj] {
        if (!source) return;  // the caster has died in the meantime
        for (const Injector& next : inj.onActivate)
          ActivateInjector_AfterDamage(next, target, source, lvl, damageStruct);
      });
      break;
    case Injector::InjectTypes::ArmorDamage:
      injections::damageArmour(*target, result, source->object().position(), 1.5f);
      break;
    case Injector::InjectTypes::Vampire_HP:
      caster.VampireHP(result, there);
      break;
    case Injector::InjectTypes::Vampire_ST:
      caster.VampireST(result, there);
      break;
    case Injector::InjectTypes::Explosion:
      InjExplosion(inj, &target->object(), source, lvl, damageStruct);
      break;
    case Injector::InjectTypes::SpawnObject: {
      const DamageStruct damage = caster.DamageFull();
      inj.spawnObjData.SpawnObjects(source, &target->object(), &damage);
      break;
    }
    case Injector::InjectTypes::PushTarget:
      harm::push(*target, source->object().position(), result * 0.01f);
      break;
    case Injector::InjectTypes::DamagePercentPerTick:
      source->damagePerTickCounter += result;
      break;
    default:
      break;
  }
}

void SE_DamageZone::AfterDamage(Ref<Controller> source, const DamageStruct& damageStruct, int lvl,
                                const SkillLvl* effectsContainer,
                                const std::vector<Ref<SceneObject>>& damagedTargets) {
  if (!effectsContainer) return;
  const std::vector<Ref<SceneObject>> killed = killedAmong(damagedTargets);
  Creature& caster = *source->_creature;
  for (const Injector& injector : effectsContainer->damageInjectors) {
    int count = 0;
    if (!injector.CheckLvl(lvl) ||
        (!injector.CheckKilled(killed, lvl, count) && !injector.conditions.empty()))
      continue;
    const bool byKills = std::ranges::any_of(injector.conditions, &ConditionClass::countsKills);
    const auto times =
        static_cast<float>(byKills ? count : static_cast<int>(damagedTargets.size()));
    const float amount = injector.GetResult(lvl) * times;
    if (amount <= 0) continue;
    const auto& counted = byKills ? killed : damagedTargets;
    const Ref<SceneObject> last = counted.empty() ? nullptr : counted.back();
    const Vec2 from = (last ? *last : source->object()).position();
    switch (injector.injectType) {
      case Injector::InjectTypes::Vampire_HP:
        caster.VampireHP(amount, from);
        break;
      case Injector::InjectTypes::Vampire_ST:
        caster.VampireST(amount, from);
        break;
      case Injector::InjectTypes::AddBuffSelf:
        caster.AddEffect(
            injections::buffFor(injector, lvl, injector.MultiplyValue_KillCount() ? times : 1,
                                injector.MultiplyTime_KillCount() ? static_cast<float>(count) : 1),
            {.pop = injector.BuffShowPopup()});
        break;
      case Injector::InjectTypes::Explosion: {
        const Ref<SceneObject> first = damagedTargets.empty() ? nullptr : damagedTargets.front();
        InjExplosion(injector, first ? first : &source->object(), source, lvl, damageStruct);
        break;
      }
      case Injector::InjectTypes::SpawnObject:
        leaveObjects(injector, source, killed, amount);
        break;
      default:
        break;
    }
  }
}

void SE_DamageZone::InjExplosion(const Injector& inj, Ref<SceneObject> target,
                                 Ref<Controller> source, int lvl,
                                 const DamageStruct& damageStruct) {
  const Vec2 centre = target->position();
  source->start(StaticOverlapAttackEventCoroutine(
      source, engine::physics::inCircle(centre, 2, source->targets),
      damageStruct * (inj.GetResult(lvl) * 0.01f), lvl, nullptr));
  const Ref<AssetsContainerManager> shared = AssetsContainerManager::Instance();
  if (!shared) return;
  show::effect(damageStruct.dmg_element_ice > 0 ? shared->particles_explosion_ice
                                                : shared->particles_explosion,
               centre, 1);
  show::sound(centre, shared->sfx_explosion);
}
