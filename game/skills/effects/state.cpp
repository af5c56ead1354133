/*
 * Changes a caster for as long as a skill is active and takes the changes back afterwards. OnEnter
 * checks the level and conditions, computes one value and keeps it in the controller's
 * enteredSkillStates; OnExit looks that entry up and reverses exactly what was applied. Kinds that
 * are plain sums go through apply with sign 1 or -1, while fight speed and buffs have their own
 * branches. The conditions also serve level blocks, which hand in their injectors so that the
 * reach can grow with them.
 */
#include "game/skills/effects/state.h"

#include "engine/animation/animator.h"
#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "game/combat/effects/effect_asset.h"
#include "game/dungeon/floor/cell_grid.h"
#include "game/monsters/mob.h"
#include "game/skills/caster.h"
#include "game/skills/effects/injections.h"
#include "game/skills/levels.h"

RECORD(ConditionSelfClass, condition, condValue, valueIsGreater, valueIsEquals, charClasses,
       onlyOtherFaction, mobClasses, dynamicRange, range)

RECORD(SkillState, stateType, showDescriptionLine, isMainLine, bigDescr, defaultValue, baseTime,
       addTimePerLvl, customValues, selfEffect, showPopup, customEffect, customLocalization,
       customIcon, conditions)

using engine::Ref;

namespace {

// Equality is decided by valueIsEquals alone, whatever the direction. With condValue 30,
// valueIsGreater false and valueIsEquals true, 12 and 30 pass and 31 fails.
bool passes(const ConditionSelfClass& condition, float percent) {
  if (percent == condition.condValue) return condition.valueIsEquals;
  return (percent > condition.condValue) == condition.valueIsGreater;
}

float reachOf(const ConditionSelfClass& condition, const Ref<Controller>& source, int lvl,
              const std::vector<SkillDamageInjectContainer>* injectors) {
  // A fixed range ignores the injectors and the reach factor.
  if (!condition.dynamicRange) return condition.range;
  float reach = source->_creature->attackRange;
  // Null when a SkillState asks. Otherwise the multipliers stack: an attack range of 2 with
  // results 1.5 and 2 gives 6, before reachFactor.
  if (injectors)
    for (const SkillDamageInjectContainer& injector : *injectors)
      if (injector.injectType == SkillDamageInjectContainer::InjectTypes::MultiplyRange)
        reach *= injector.GetResult(lvl);
  return reach * injections::reachFactor(source);
}

bool isCounted(const ConditionSelfClass& condition, const Creature& other, const Creature& caster) {
  if (condition.onlyOtherFaction && other.faction != caster.faction) return false;
  const auto* mob = dynamic_cast<const Mob*>(&other);
  // The class filter concerns mobs only: other creatures pass it, and an empty list lets every mob
  // class through.
  return !mob || condition.mobClasses.empty() ||
         std::ranges::count(condition.mobClasses, mob->mobClass);
}

// Without a cluster manager the count stays 0. Objects that are null or have no Creature are
// skipped.
int creaturesAround(const ConditionSelfClass& condition, Controller& source, float reach) {
  int count = 0;
  if (ClustersManager::Instance)
    for (const Ref<engine::SceneObject>& object :
         ClustersManager::Instance->GetObjectsInNearestCells(source.object().position(), reach))
      if (const Ref<Creature> other = object ? object->get<Creature>() : nullptr)
        count += isCounted(condition, *other, *source._creature);
  return count;
}

void setFightSpeed(Controller& source, float speed) {
  if (const Ref<engine::Animator> anim = source.EnsureAnim()) anim->set("speedAttack", speed);
}

// Every game adds and removes buffs that last as long as the skill. Others are sent by the owner.
void addBuff(const SkillState& state, Creature& creature, float value, float time, bool lasts) {
  // A timed buff ends here in a game where NetConfirm says no; a lasting one goes on regardless.
  if (!lasts && !creature.NetConfirm()) return;
  // A fresh copy, because the value and time set below must not change selfEffect, which later
  // uses copy again.
  const Ref<Buff> buff = engine::makeAsset<Buff>();
  buff->CopyEffect(*state.selfEffect);
  // A result of 0 means "keep the value of selfEffect", not "set it to 0".
  if (value != 0) buff->_value = value;
  if (lasts) buff->Passive = true;
  // A timed buff without a positive time keeps the time copied from selfEffect. A lasting one
  // takes the 0 passed by OnEnter.
  if (lasts || time > 0) buff->_time = buff->_timeReal = time;
  creature.AddEffect(buff, {.pop = state.showPopup, .fromNet = lasts});
}

}  // namespace

bool ConditionSelfClass::Check(Ref<Controller> source, int lvl,
                               const std::vector<SkillDamageInjectContainer>* injects) const {
  const Creature& creature = *source->_creature;
  switch (condition) {
    case ConditionType::Chance:
      // Every call rolls anew, so two checks during one use can differ.
      return engine::random().percentChance(condValue);
    case ConditionType::CharClass: {
      const Ref<Character> hero = heroOf(source);
      return hero && std::ranges::count(charClasses, hero->charClass);
    }
    case ConditionType::HP_percent:
      return passes(*this, creature.HP_persent());
    case ConditionType::ST_percent:
      return passes(*this, creature.ST_persent());
    case ConditionType::OverlapCreatures:
      // Reads condValue as a minimum count: 3 needs three creatures. valueIsGreater and
      // valueIsEquals play no part here.
      return static_cast<float>(creaturesAround(*this, *source,
                                                reachOf(*this, source, lvl, injects))) >= condValue;
    default:
      // NONE ends here too, so a condition left at its default blocks the state or level block
      // that holds it.
      return false;
  }
}

// Stores the value on the caster, because the level may have changed when the skill ends.
void SkillState::OnEnter(Ref<Controller> source, int lvl, float animationSpeed) const {
  // Entering twice would otherwise add the change twice while only the newer value is remembered.
  // As this comes before the check, a failed re-entry leaves the state off.
  OnExit(source, lvl);
  if (!CheckConditions(source, lvl)) return;
  const float value = GetResult(lvl);
  // The key is the address of this state, so the object must not move between OnEnter and OnExit.
  // The entry is needed for every kind, since OnExit does nothing without it.
  source->enteredSkillStates[this] = value;
  apply(*source, value, 1);
  if (stateType == StateTypes::FightSpeed) {
    const Ref<Character> hero = heroOf(source);
    const float speed = hero ? hero->AttackSpeed(1, true) : source->_creature->AttackSpeed();
    // With an attack speed of 2, an animationSpeed of 1.5 gives 3, while 2.5 would give 5 and is
    // cut to 3.8.
    setFightSpeed(*source, std::clamp(speed * animationSpeed, 0.f, 3.8f));
  } else if (stateType == StateTypes::BuffOnEnter) {
    addBuff(*this, *source->_creature, value, GetResultTime(lvl), false);
  } else if (stateType == StateTypes::BuffWhileActive) {
    addBuff(*this, *source->_creature, value, 0, true);
  }
}

void SkillState::OnExit(Ref<Controller> source, int) const {
  const auto entered = source->enteredSkillStates.find(this);
  // Never entered, or already left: there is nothing to undo, so OnExit may be called at any time.
  if (entered == source->enteredSkillStates.end()) return;
  // Copied before the erase, which invalidates the iterator.
  const float value = entered->second;
  source->enteredSkillStates.erase(entered);
  apply(*source, value, -1);
  if (stateType == StateTypes::FightSpeed) {
    setFightSpeed(*source, source->_creature->AttackSpeed());
  } else if (stateType == StateTypes::BuffWhileActive) {
    // Otherwise, this would remove the buff of a potion drunk in the meantime.
    source->_creature->NormalizeEffects(selfEffect);
    source->_creature->RemoveEffect(selfEffect->buffType);
  }
}

void SkillState::apply(Controller& source, float value, int sign) const {
  Creature& creature = *source._creature;
  const auto times = static_cast<float>(sign);
  // Turns a percentage into an offset from 1: 150 adds 0.5 and 80 adds -0.2. With sign -1 the same
  // values give -0.5 and 0.2.
  const float factor = (value * 0.01f - 1) * times;
  switch (stateType) {
    case StateTypes::HpRegenMod:
      creature.hpRegModSkills += factor;
      break;
    case StateTypes::StRegenMod:
      creature.stRegModSkills += factor;
      break;
    case StateTypes::MovementSpeed:
      source.speedModBySkill += factor;
      break;
    case StateTypes::CustomEffectWhileActive:
      // Rounds before applying the sign, so that both directions use the same whole number: 2.7
      // adds 2 and later removes 2.
      if (auto* hero = dynamic_cast<Character*>(&creature))
        hero->PassiveSkills().AddParams(customEffect, engine::toIntTowardZero(value) * sign);
      break;
    case StateTypes::HP_reg_value:
      creature.hpReg_mod += value * times;
      break;
    case StateTypes::ST_reg_value:
      creature.stReg_mod += value * times;
      break;
    // FightSpeed and the buff kinds are handled by OnEnter and OnExit themselves.
    default:
      break;
  }
}

bool SkillState::CheckConditions(Ref<Controller> source, int lvl) const {
  // From level 25 on, the upper limit no longer applies. For levels 3 to 25, level 2 fails and
  // level 30 passes.
  if (lvl < GetMinLvl() || (lvl < lastSkillLevel && lvl > GetMaxLvl())) return false;
  return std::all_of(
      conditions.begin(), conditions.end(),
      [&](const ConditionSelfClass& condition) { return condition.Check(source, lvl, nullptr); });
}

float SkillState::GetResult(int lvl) const {
  // The first interval that holds the level wins, so the order of customValues matters where
  // intervals overlap.
  for (const InjectorValue& value : customValues)
    if (holdsLevel(value.lvlsInterval, lvl)) return value.Get(lvl);
  return defaultValue.Get(lvl);
}

float SkillState::GetResultTime(int lvl) const {
  // With baseTime 4, addTimePerLvl 0.5 and a first level of 3, level 7 gives 4 + 0.5 * 4 = 6.
  // Levels below the first count as the first.
  return baseTime + addTimePerLvl * static_cast<float>(std::max(0, lvl - GetMinLvl()));
}

int SkillState::GetMaxLvl() const {
  // Custom values can extend the range: a default ending at 10 and a custom interval from 11 to 20
  // give 20.
  int last = defaultValue.lvlsInterval.y;
  for (const InjectorValue& value : customValues) last = std::max(last, value.lvlsInterval.y);
  return last;
}
