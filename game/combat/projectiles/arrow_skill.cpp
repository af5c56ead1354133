// ArrowController: effects added by the skill that shot it.
#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "engine/physics/query.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/combat/projectiles/arrow_controller.h"
#include "game/skills/caster.h"
#include "game/skills/effects/injections.h"
#include "game/skills/level.h"

using engine::Ref;
using Injector = SkillDamageInjectContainer;
using Types = Injector::InjectTypes;

namespace {

bool skillAppliesTo(const ArrowController& arrow, const Ref<Creature>& victim) {
  const Ref<Controller> shooter = engine::as<Controller>(arrow.source);
  return victim && arrow.effectsContainer && shooter &&
         arrow.effectsContainer->CheckConditions(shooter, arrow.skillLvl);
}

// With several debuffs, each has its own first level, value and time.
void addOneOfSeveral(const Injector& injector, std::size_t i, Creature& victim, int lvl) {
  const Ref<Debuff>& model = injector.addDebuffsToTarget[i];
  if (victim.BuffsContainsType(model->debuffType)) return;
  const Ref<Debuff> debuff = engine::makeAsset<Debuff>();
  debuff->CopyEffect(*model);
  debuff->_value = injector.debuffValuesAlt[i].Get(lvl);
  if (i < injector.debuffTimeAlt.size())
    if (const float time = injector.debuffTimeAlt[i].Get(lvl); time != 0)
      debuff->_time = debuff->_timeReal = time;
  victim.AddEffect(debuff, {.pop = injector.BuffShowPopup()});
}

void addDebuffs(const Injector& injector, Creature& victim, int lvl) {
  if (injector.addDebuffsToTarget.size() == 1) return injections::addDebuffs(injector, victim, lvl);
  std::vector<std::size_t> open;
  for (std::size_t i = 0;
       i < std::min(injector.addDebuffsToTarget.size(), injector.debuffValuesAlt.size()); ++i)
    if (injector.debuffValuesAlt[i].lvlsInterval.x <= lvl) open.push_back(i);
  if (injector.useRandomDebuff && open.size() > 1) open = {engine::random().pick(open)};
  for (const std::size_t i : open) addOneOfSeveral(injector, i, victim, lvl);
}

void strengthen(const Injector& injector, Creature& shooter, int lvl, int kills) {
  const auto times = static_cast<float>(kills);
  const Ref<Buff> buff =
      injections::buffFor(injector, lvl, injector.MultiplyValue_KillCount() ? times : 1,
                          injector.MultiplyTime_KillCount() ? times : 1);
  if (auto* hero = dynamic_cast<Character*>(&shooter); hero && hero->ContainsEffectAndValue(buff))
    hero->RemoveEffect(buff, 0);
  shooter.AddEffect(buff, {.pop = injector.BuffShowPopup()});
}

// Such injectors have no effect on the dead.
bool changesOnlyVictim(const Injector& injector) {
  constexpr Types types[] = {Types::AddTargetDebuff, Types::AddTargetStatEffect, Types::ArmorDamage,
                             Types::PushTarget};
  return injector.mainType == Injector::InjectGlobalType::Standart &&
         std::ranges::count(types, injector.injectType) > 0;
}

// Returns whether any creature got a new debuff.
bool spreadDebuffs(const Injector& injector, const Creature& victim, const Controller& shooter,
                   int lvl) {
  bool any = false;
  for (const Ref<engine::Collider>& collider :
       engine::physics::inCircle(victim.object().position(), 2, shooter.targets)) {
    const Ref<Creature> other = collider->get<Creature>();
    if (!other || other->faction == shooter._creature->faction) continue;
    for (const Ref<Debuff>& debuff : injector.addDebuffsToTarget)
      any |= !other->BuffsContains(debuff, true);
    injections::addDebuffs(injector, *other, lvl);
  }
  return any;
}

}  // namespace

float ArrowController::CheckSkillTargetStats(Ref<Creature> cr,
                                             const std::vector<Injector>& injectors) {
  if (!skillAppliesTo(*this, cr)) return 0;
  float bonus = 0;
  for (const Injector& injector : injectors)
    if (injector.mainType == Injector::InjectGlobalType::Standart &&
        injector.injectType == Types::CritChance &&
        injector.CheckTarget(&cr->object(), skillLvl, &engine::as<Controller>(source)->object()))
      bonus += injector.GetResult(skillLvl);
  return bonus;
}

void ArrowController::CheckSkillAfterDamage(Ref<Creature> cr,
                                            const std::vector<Injector>& injectors) {
  if (!skillAppliesTo(*this, cr)) return;
  const Ref<Controller> shooter = engine::as<Controller>(source);
  for (const Injector& injector : injectors) {
    int kills = 1;
    const bool lives = cr->object().isActiveInHierarchy() && cr->alive;
    const bool asksForTarget =
        lives || (!injector.HasTargetCondition() && !changesOnlyVictim(injector));
    if (asksForTarget ? !injector.CheckTarget(&cr->object(), skillLvl, &shooter->object())
                      : !injector.CheckKilled({&cr->object()}, skillLvl, kills))
      continue;
    if (injector.mainType == Injector::InjectGlobalType::Standart)
      applyInjector(injector, *cr, *shooter, kills);
    else if (injector.mainType == Injector::InjectGlobalType::Projectile &&
             injector.injectAmmoType == Injector::InjectAmmoTypes::AddDmgOnThrow && maxTargets >= 1)
      damageStruct.Multiply(injector.GetResult(skillLvl) * 0.01f + 1);
  }
}

void ArrowController::applyInjector(const Injector& injector, Creature& victim, Controller& shooter,
                                    int kills) {
  const float result = injector.GetResult(skillLvl);
  const engine::Vec2 there = victim.object().position();
  Creature& own = *shooter._creature;
  switch (injector.injectType) {
    case Types::AddTargetDebuff:
      addDebuffs(injector, victim, skillLvl);
      break;
    case Types::Vampire_HP:
      own.VampireHP(result * static_cast<float>(kills), there);
      break;
    case Types::Vampire_ST:
      own.VampireST(result * static_cast<float>(kills), there);
      break;
    case Types::AddBuffSelf:
      strengthen(injector, own, skillLvl, kills);
      break;
    case Types::AddTargetStatEffect:
      injections::raiseMeter(injector, victim, skillLvl);
      break;
    case Types::ArmorDamage:
      injections::damageArmour(victim, result, shooter.object().position(), 1);
      break;
    case Types::Explosion:
      Explosion(&victim);
      break;
    case Types::SpawnObject: {
      const DamageStruct damage = own.DamageFull();
      injector.spawnObjData.SpawnObjects(&shooter, &victim.object(), &damage);
      break;
    }
    case Types::PushTarget:
      harm::push(victim, object().position(), result);
      break;
    case Types::DebuffsExplosion:
      if (spreadDebuffs(injector, victim, shooter, skillLvl) && !injector.onActivate.empty())
        CheckSkillAfterDamage(&victim, injector.onActivate);
      break;
    default:
      break;
  }
}

void ArrowController::CheckSkillExplosion() {
  if (!effectsContainer || !engine::is<Controller>(source) || !effectsContainer->conditions.empty())
    return;
  const auto& injectors = effectsContainer->damageInjectors;
  if (std::any_of(injectors.begin(), injectors.end(), [this](const Injector& injector) {
        return injector.injectType == Types::Explosion && injector.conditions.empty() &&
               injector.CheckLvl(skillLvl);
      }))
    Explosion({});
}
