#include "game/skills/effects/injector.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/combat/controller/controller.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/objects/container.h"
#include "game/dungeon/traps/dying_fire.h"
#include "game/dungeon/traps/floor_traps.h"
#include "game/dungeon/traps/surfaces.h"
#include "game/heroes/character.h"
#include "game/monsters/mob.h"
#include "game/skills/effects/traces.h"
#include "game/skills/levels.h"

RECORD(InjectorValue, baseValue, perLvlMod, lvlsInterval)

RECORD(ConditionClass, condition, self, armorTypeAnyPhys, armorType, customValue, condValue,
       condPerLvlMod, customValues, mobClasses, lessValue, lvlsInterval)

RECORD(SpawnedObjectData, spawnedPrefab, spawnCount, randomOffset, destroyTimer, setParentFaction,
       damageOnlySameType)

RECORD(SkillDamageInjectContainer, indexInList, injectType, showEffect, injectAmmoType,
       injectSummon, customDescription, replaceTexts, percentValue, showDescriptionLine, isMainLine,
       mainType, ammoInject, bigDescr, addDebuffsToTarget, addBuffSelf, _buffShowPopup,
       _hideInStatsPreview, spawnObjData, _useMainDmgType, _damageType, defaultValue,
       useRandomDebuff, _multiplyValue_KillCount, baseTime, addTimePerLvl, _multiplyTime_KillCount,
       statEffect, customValues, debuffValuesAlt, debuffTimeAlt, conditions,
       useConditionsInCustomDescr, valuePrefix, valuePostfix, customTip, onActivate, IsEnabled,
       customIconPreview, itemClass)

using engine::Ref;
using engine::SceneObject;
using Condition = ConditionClass::ConditionType;
using Targets = std::vector<Ref<SceneObject>>;

namespace {

template <class T>
Ref<T> componentOf(const Ref<SceneObject>& target) {
  return target ? target->get<T>() : nullptr;
}

const InjectorValue* valueAt(const std::vector<InjectorValue>& values, int lvl, int last) {
  for (const InjectorValue& value : values)
    if (holdsLevel(value.lvlsInterval, lvl, last)) return &value;
  return nullptr;
}

bool hasArmour(const ConditionClass& condition, const Mob& mob, int least) {
  if (condition.armorTypeAnyPhys)
    return mob.Armor >= least && ArmorStruct::isPhysical(mob.ArmorType);
  return mob.ArmorType == condition.armorType && mob.Armor >= least;
}

// A hero without the armour has 0 of it, which must not match the usual value of 0. So the armour
// must be above the value, not just reach it.
bool hasArmour(const ConditionClass& condition, const Character& hero, float above) {
  const ArmorStruct armour = hero.ArmorDefence();
  if (condition.armorTypeAnyPhys) return armour.GetPhys() > above;
  switch (condition.armorType) {
    case c::ArmorTypes::Light:
      return armour.armor_phys_light > above;
    case c::ArmorTypes::Medium:
      return armour.armor_phys_medium > above;
    case c::ArmorTypes::Heavy:
      return armour.armor_phys_heavy > above;
    case c::ArmorTypes::Magic:
      return armour.armor_magic > above;
    case c::ArmorTypes::Elemental:
      return armour.armor_elemental > above;
    default:
      return true;
  }
}

bool isUnarmoured(const Mob& mob) {
  return !ArmorStruct::isPhysical(mob.ArmorType) || mob.Armor < 1;
}

// Undead, elementals and machines do not count as living.
bool isAliveByNature(const Mob& mob) {
  return mob.mobClass != MobClassess::undead && mob.mobClass != MobClassess::elemental &&
         mob.mobClass != MobClassess::mechanism;
}

float damageFor(const TrapDamageContinus& trap, const DamageStruct& damage) {
  switch (trap._damageType) {
    case c::DamageTypes::_none:
      return trap.damage;
    case c::DamageTypes::Phys_slash:
    case c::DamageTypes::Phys_pierc:
    case c::DamageTypes::Phys_bludge:
      return damage.GetPhys();
    default:
      return damage.GetDamageType(trap._damageType);
  }
}

void removeAfter(SceneObject& copy, float seconds) {
  if (copy.get<TrapDamageContinus>())
    DyingFire::burn(copy, seconds);
  else
    engine::destroy(Ref(&copy), seconds);
}

}  // namespace

float InjectorValue::Get(int lvl) const {
  return baseValue + perLvlMod * static_cast<float>(std::max(0, lvl - lvlsInterval.x));
}

// --- Conditions ---

bool ConditionClass::CheckLvl(int lvl) const {
  return valueAt(customValues, lvl, lastSkillLevel) || lvlsInterval.y < 1 ||
         holdsLevel(lvlsInterval, lvl);
}

bool ConditionClass::Check(Ref<SceneObject> target, int lvl, int minLvl) const {
  const float value = GetResult(lvl, minLvl);
  const Ref<Mob> mob = componentOf<Mob>(target);
  switch (condition) {
    case ConditionType::NONE:
      return true;
    case ConditionType::MonsterType:
      if (mob) return std::ranges::count(mobClasses, mob->mobClass);
      return target &&
             (!target->get<Character>() || std::ranges::count(mobClasses, MobClassess::humanoid));
    case ConditionType::Chance:
      return engine::random().percentChance(value);
    case ConditionType::ArmorType: {
      if (!target) return false;
      const int least = customValue ? engine::toIntTowardZero(value) : 0;
      if (mob && !armorTypeAnyPhys && armorType == c::ArmorTypes::None) return isUnarmoured(*mob);
      if (mob) return hasArmour(*this, *mob, least);
      const Ref<Character> hero = componentOf<Character>(target);
      return !hero || hasArmour(*this, *hero, static_cast<float>(least));
    }
    case ConditionType::ExceptType:
      return !mob || !std::ranges::count(mobClasses, mob->mobClass);
    case ConditionType::HP_percent: {
      const Ref<Creature> creature = componentOf<Creature>(target);
      return creature &&
             (lessValue ? creature->HP_persent() < value : creature->HP_persent() >= value);
    }
    case ConditionType::MonsterPriority:
      return !mob || static_cast<int>(mob->mobPriority) <= engine::toIntTowardZero(value);
    default:  // conditions on the number of kills
      return false;
  }
}

bool ConditionClass::CheckKilled(const Targets& targets, int lvl, int minLvl, int& counter) const {
  const float value = GetResult(lvl, minLvl);
  switch (condition) {
    case ConditionType::Chance:
      return Check({}, lvl, minLvl);
    case ConditionType::KillsType:
      for (const Ref<SceneObject>& target : targets)
        if (const Ref<Mob> mob = componentOf<Mob>(target))
          counter +=
              static_cast<int>(std::count(mobClasses.begin(), mobClasses.end(), mob->mobClass));
      return value <= static_cast<float>(counter);
    case ConditionType::KillsAlive:
      for (const Ref<SceneObject>& target : targets)
        if (const Ref<Mob> mob = componentOf<Mob>(target); mob && isAliveByNature(*mob)) ++counter;
      return value <= static_cast<float>(counter);
    case ConditionType::ArmorType: {
      const int least = customValue ? engine::toIntTowardZero(value) : 0;
      for (const Ref<SceneObject>& target : targets) {
        if (const Ref<Mob> mob = componentOf<Mob>(target)) return hasArmour(*this, *mob, least);
        if (const Ref<Character> hero = componentOf<Character>(target))
          return hasArmour(*this, *hero, static_cast<float>(least));
      }
      return true;
    }
    default:
      counter = static_cast<int>(targets.size());
      return condition != ConditionType::KillsCount || value <= static_cast<float>(counter);
  }
}

float ConditionClass::GetResult(int lvl, int minLvl) const {
  for (const InjectorValue& value : customValues)
    if (lvl >= value.lvlsInterval.x && lvl <= value.lvlsInterval.y) return value.Get(lvl);
  return condValue + condPerLvlMod * static_cast<float>(std::max(0, lvl - minLvl));
}

bool ConditionClass::countsKills() const {
  return condition == Condition::KillsCount || condition == Condition::KillsType ||
         condition == Condition::KillsAlive;
}

int ConditionClass::GetMobPriority(int lvl, int minLvl) const {
  return engine::toIntTowardZero(GetResult(lvl, minLvl));
}

// --- Objects left behind ---

Targets SpawnedObjectData::SpawnObjects(Ref<Controller> source, Ref<SceneObject> target,
                                        const DamageStruct* damage, Peers peers) const {
  Targets copies;
  engine::Random& random = engine::random();
  const int count =
      spawnCount.y > spawnCount.x ? random.range(spawnCount.x, spawnCount.y) : spawnCount.x;
  for (int i = 0; i < count; ++i) {
    engine::Vec3 place = target->position();
    if (randomOffset != 0) place += random.inDisc() * randomOffset;
    const Ref<SceneObject> copy = engine::spawn(spawnedPrefab, engine::Place{place});
    if (!copy) break;
    copies.push_back(copy);
    if (setParentFaction) joinFaction(*copy, source->_creature->faction, damage);
    if (destroyTimer.x <= 0) continue;
    const float seconds = random.range(destroyTimer.x, destroyTimer.y);
    removeAfter(*copy, seconds);
    if (peers == Peers::AreTold) traces::tell(*spawnedPrefab, *copy, seconds);
  }
  return copies;
}

void SpawnedObjectData::joinFaction(SceneObject& copy, c::Factions faction,
                                    const DamageStruct* damage) const {
  if (const Ref<Creature> creature = copy.get<Creature>()) {
    creature->faction = faction;
    return;
  }
  if (const Ref<TrapDamageContinus> trap = copy.get<TrapDamageContinus>()) {
    trap->faction = faction;
    if (damage)
      trap->damage = damageOnlySameType ? damageFor(*trap, *damage) : static_cast<float>(*damage);
  }
  if (const Ref<Container> container = copy.get<Container>()) container->ignoreFaction = faction;
  if (const auto surface = copy.get<TilemapTrigger_CustomMoveSpeed>())
    surface->ignoreFaction = faction;
}

std::string SpawnedObjectData::GetObjectTitle() const {
  if (!spawnedPrefab) return "_NONE_";
  const Ref<TrapDamageContinus> trap = spawnedPrefab->get<TrapDamageContinus>();
  return trap ? engine::texts::translate("Objects/Traps/" + trap->TrapID) : "-??\?-";
}

// --- Value, time and effect at a level ---

float SkillDamageInjectContainer::GetResult(int lvl) const {
  const InjectorValue* custom = valueAt(customValues, lvl, lastInjectorLevel);
  return (custom ? *custom : defaultValue).Get(lvl);
}

float SkillDamageInjectContainer::GetResultTime(int lvl) const {
  return baseTime + addTimePerLvl * static_cast<float>(std::max(0, lvl - GetMinLvl()));
}

Ref<Debuff> SkillDamageInjectContainer::GetDebuff(Ref<Debuff> sourceDebuff, int lvl) const {
  const Ref<Debuff> copy = engine::makeAsset<Debuff>();
  copy->CopyEffect(*sourceDebuff);
  if (const float value = GetResult(lvl); value > 0) copy->_value = value;
  if (const float time = GetResultTime(lvl); time != 0) copy->_time = copy->_timeReal = time;
  return copy;
}

// --- Whether it applies ---

bool SkillDamageInjectContainer::CheckLvl(int lvl) const {
  return IsEnabled && lvl >= GetMinLvl() && lvl <= GetMaxLvl();
}

int SkillDamageInjectContainer::GetMaxLvl() const {
  int last = defaultValue.lvlsInterval.y;
  for (const InjectorValue& value : customValues) last = std::max(last, value.lvlsInterval.y);
  const bool isOpen = last == 0 || last == lastSkillLevel || last == lastInjectorLevel;
  return isOpen ? 100 : last;
}

bool SkillDamageInjectContainer::CheckTarget(Ref<SceneObject> target, int lvl,
                                             Ref<SceneObject> source) const {
  return CheckLvl(lvl) &&
         std::all_of(conditions.begin(), conditions.end(), [&](const ConditionClass& condition) {
           return !condition.CheckLvl(lvl) ||
                  condition.Check(condition.self && source ? source : target, lvl, GetMinLvl());
         });
}

bool SkillDamageInjectContainer::HasTargetCondition() const {
  return std::any_of(conditions.begin(), conditions.end(), [](const ConditionClass& condition) {
    return condition.condition != Condition::Chance;
  });
}

bool SkillDamageInjectContainer::CheckKilled(const Targets& targets, int lvl, int& counter) const {
  if (!CheckLvl(lvl)) return false;
  if (conditions.empty()) counter = static_cast<int>(targets.size());
  bool countsKills = false;
  for (const ConditionClass& condition : conditions) {
    if (!condition.CheckLvl(lvl)) continue;
    if (!condition.CheckKilled(targets, lvl, GetMinLvl(), counter)) return false;
    countsKills |= condition.countsKills();
  }
  return countsKills;
}

bool SkillDamageInjectContainer::CheckEquals(const SkillDamageInjectContainer& otherInj) const {
  if (mainType != otherInj.mainType) return false;
  switch (mainType) {
    case InjectGlobalType::Standart:
      return injectType == otherInj.injectType;
    case InjectGlobalType::Projectile:
      return injectAmmoType == otherInj.injectAmmoType;
    case InjectGlobalType::Summon:
      return injectSummon == otherInj.injectSummon;
  }
  return false;
}

std::string SkillDamageInjectContainer::GetIndex() const {
  return std::string(IsEnabled ? "" : "[DISABLED!]") +
         (indexInList < 0 ? "-- ON ACTIVATE #" + std::to_string(-indexInList)
                          : " - INJECTOR #" + std::to_string(indexInList));
}
