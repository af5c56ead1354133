#pragma once

#include <vector>

#include "engine/core/types/values.h"
#include "game/combat/forward.h"
#include "game/heroes/kinds.h"
#include "game/skills/effects/injector.h"

// A condition on the caster.
struct ConditionSelfClass {
  NESTED_ENUM(ConditionType, NONE = 0, Chance = 1, CharClass = 2, HP_percent = 3, ST_percent = 4,
              OverlapCreatures = 5)

  ConditionType condition = ConditionType::NONE;
  float condValue = 0;
  bool valueIsGreater = false;  // the caster's percentage must be above condValue, not below
  bool valueIsEquals = false;   // or equal
  std::vector<CharacterClasses> charClasses;

  // Creatures around the caster
  bool onlyOtherFaction = false;  // misleading name: only those of the caster's own faction
  std::vector<MobClassess> mobClasses;
  bool dynamicRange = false;  // uses the attack range instead of `range`
  float range = 0;

  // `injects` are those of the level block, or null.
  bool Check(engine::Ref<Controller> source, int lvl,
             const std::vector<SkillDamageInjectContainer>* injects) const;
};

// A change to the caster while a skill is active.
struct SkillState {
  NESTED_ENUM(StateTypes, NONE = 0, HpRegenMod = 1, StRegenMod = 2, MovementSpeed = 3,
              FightSpeed = 4, BuffOnEnter = 5, BuffWhileActive = 6, CustomEffectWhileActive = 7,
              HP_reg_value = 8, ST_reg_value = 9)

  StateTypes stateType = StateTypes::NONE;
  bool showDescriptionLine = true;
  bool isMainLine = false;
  bool bigDescr = false;  // not read
  InjectorValue defaultValue;
  float baseTime = 0;  // seconds at the first level
  float addTimePerLvl = 0;
  std::vector<InjectorValue> customValues;  // replace defaultValue at some levels
  engine::Ref<Buff> selfEffect;
  bool showPopup = false;
  PerkEffectTypes customEffect{};
  engine::LocalText customLocalization;
  engine::Ref<engine::Picture> customIcon;
  std::vector<ConditionSelfClass> conditions;

  void OnEnter(engine::Ref<Controller> source, int lvl, float animationSpeed) const;
  void OnExit(engine::Ref<Controller> source, int lvl) const;  // undoes the changes of OnEnter
  bool CheckConditions(engine::Ref<Controller> source, int lvl) const;

  float GetResult(int lvl) const;
  float GetResultTime(int lvl) const;
  int GetMinLvl() const { return defaultValue.lvlsInterval.x; }
  int GetMaxLvl() const;
  engine::Ref<Buff> GetBuff() const { return selfEffect; }
  PerkEffectTypes GetCustomEffect() const { return customEffect; }

 private:
  // For values that are simply added and subtracted. `sign` is 1 or -1.
  void apply(Controller& source, float value, int sign) const;
};
