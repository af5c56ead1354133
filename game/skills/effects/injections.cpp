#include "game/skills/effects/injections.h"

#include "engine/core/types/type.h"
#include "engine/net/entity.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/combat/hit/harm.h"
#include "game/dungeon/run/game_manager.h"
#include "game/foundation/keys/run.h"
#include "game/foundation/prefs.h"
#include "game/foundation/show.h"
#include "game/items/equipment.h"
#include "game/monsters/mob.h"
#include "game/net/protocol/floor_events.h"
#include "game/skills/caster.h"
#include "game/skills/level.h"

using engine::Ref;
using Injector = SkillDamageInjectContainer;

namespace {

void damageArmourHere(Creature& target, float amount, engine::Vec2 from, float seconds) {
  int armour = 0;
  if (const auto* hero = dynamic_cast<const Character*>(&target))
    armour = engine::toIntTowardZero(hero->ArmorDefence().GetPhys());
  else if (const auto* mob = dynamic_cast<const Mob*>(&target))
    armour = mob->Armor;
  if (target.armorDamage >= armour) return;
  target.armorDamage += engine::toIntTowardZero(amount);

  const engine::Vec2 here = target.object().position();
  const Ref<AssetsContainerManager> shared = AssetsContainerManager::Instance();
  if (!shared) return;
  if (target.armorDamage < armour) {
    show::pooled(&AssetsContainerManager::pool_eff_armorReduce_Directed, target, here, seconds,
                 (from - here).angle());
    show::sound(here, shared->sfx_armorReduce);
  } else {
    show::pooled(&AssetsContainerManager::pool_eff_armorReduce_Destr, target, here, seconds);
    show::sound(here, shared->sfx_armorDestr);
  }
}

void reduceArmourHere(Mob& target, float amount) {
  target.Armor = std::max(0, target.Armor - engine::toIntTowardZero(amount));
}

void sendArmourDamage(const Creature& target, float amount, engine::Vec2 from, bool isChiselled) {
  const auto entity = GameManager::isOnline() ? target.get<engine::net::Entity>() : nullptr;
  if (!entity || !entity->isAttached()) return;
  Event_ArmourWorn event(net::GlobalTargets::Others);
  event.Victim(entity);
  event.From(from);
  event.Amount(amount);
  event.Chiselled(isChiselled);
  event.Send();
}

}  // namespace

namespace injections {

void changeDamage(const Injector& injector, const Ref<Character>& hero, int lvl,
                  DamageStruct& damage, c::DamageTypes mainType) {
  const float result = injector.GetResult(lvl);
  const c::DamageTypes own = injector.DamageType();
  const bool hasOwn = !injector.UseMainDmgType() && own != c::DamageTypes::_none;
  switch (injector.injectType) {
    case Injector::InjectTypes::AddDamagePercent:
      if (hasOwn)
        damage.Multiply(own, 1 + result * 0.01f);
      else
        damage.Multiply(0.95f + result * 0.01f);
      break;
    case Injector::InjectTypes::AddDamageValue:
      damage.AddDamageType(injector.UseMainDmgType() ? mainType : own, result);
      break;
    case Injector::InjectTypes::ReplaceDmgType:
      damage.SpreadDamagePart(own, result * 0.01f);
      break;
    case Injector::InjectTypes::AddDamage_FromShieldDefence:
      if (hero && hero->Shield && hero->Shield->itemClass == injector.itemClass)
        damage.AddDamageType(hasOwn ? own : mainType,
                             result * 0.01f * static_cast<float>(hero->Shield->Armor));
      break;
    default:
      break;
  }
}

void setDamageType(DamageStruct& damage, const SkillLvl& block) {
  const float untyped = damage.dmg_temp;
  damage.AddDamageType(block.mainDamageType, untyped);
  damage.dmg_temp = 0;
}

float reachFactor(const Ref<Controller>& source) {
  const Ref<Character> hero = heroOf(source);
  return source->_creature->rangeMod + (hero ? static_cast<float>(hero->art_rangeMod) * 0.01f : 0);
}

int addedLevels(const Injector& injector, int lvl) {
  const int value = engine::toIntTowardZero(injector.GetResult(lvl));
  if (injector.injectSummon == Injector::InjectSummonTypes::SummonLvl) return value;
  if (injector.injectSummon == Injector::InjectSummonTypes::SummonLvlEachFloors && value != 0)
    return FileBasedPrefs::GetInt(keys::curDeep, 1) / value;
  return 0;
}

void addDebuffs(const Injector& injector, Creature& target, int lvl) {
  for (const Ref<Debuff>& debuff : injector.addDebuffsToTarget)
    if (!target.BuffsContains(debuff, true))
      target.AddEffect(injector.GetDebuff(debuff, lvl), {.pop = injector.BuffShowPopup()});
}

void raiseMeter(const Injector& injector, Creature& target, int lvl,
                std::function<void()> whenFull) {
  using Stats = Injector::StatEffects;
  const harm::Meter meter = injector.statEffect == Stats::Bleed    ? harm::Meter::Bleeding
                            : injector.statEffect == Stats::Poison ? harm::Meter::Poison
                                                                   : harm::Meter::Petrification;
  harm::fill(target, meter, injector.GetResult(lvl), std::move(whenFull));
}

void damageArmour(Creature& target, float amount, engine::Vec2 from, float seconds) {
  damageArmourHere(target, amount, from, seconds);
  sendArmourDamage(target, amount, from, false);
}

void reduceArmourForGood(Mob& target, float amount) {
  reduceArmourHere(target, amount);
  sendArmourDamage(target, amount, target.object().position(), true);
}

void hear(const Event_ArmourWorn& event) {
  const auto entity = event.Victim();
  const auto target = entity ? entity->get<Creature>() : nullptr;
  if (!target || !harm::isAllowed(*target, event.RaisedBy())) return;
  if (!event.Chiselled())
    damageArmourHere(*target, event.Amount(), event.From(), 1.5f);
  else if (const auto mob = engine::as<Mob>(target))
    reduceArmourHere(*mob, event.Amount());
}

Ref<Buff> buffFor(const Injector& injector, int lvl, float valueFactor, float timeFactor) {
  const Ref<Buff> buff = engine::makeAsset<Buff>();
  buff->CopyEffect(*injector.addBuffSelf);
  buff->_value = injector.GetResult(lvl) * valueFactor;
  buff->_time = buff->_timeReal = injector.GetResultTime(lvl) * timeFactor;
  return buff;
}

}  // namespace injections
