#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/foundation/replace_text.h"
#include "game/items/kinds.h"
#include "game/monsters/forward.h"
#include "game/skills/forward.h"

// A value that grows with the skill's level.
struct InjectorValue {
  float baseValue = 0;  // at the interval's first level
  float perLvlMod = 0;
  engine::Int2 lvlsInterval = {0, 50};

  float Get(int lvl) const;
};

// A condition for the targets of an injector: the target of a hit, or the creatures that it killed.
struct ConditionClass {
  NESTED_ENUM(ConditionType, NONE = 0, MonsterType = 1, Chance = 2, KillsCount = 3, KillsType = 4,
              KillsAlive = 5, ArmorType = 6, ExceptType = 7, HP_percent = 8, MonsterPriority = 9)

  ConditionType condition = ConditionType::NONE;
  bool self = false;  // checks the caster instead of the target
  bool armorTypeAnyPhys = false;
  c::ArmorTypes armorType = c::ArmorTypes::None;
  bool customValue = false;  // compares the armour with the value instead of 0
  float condValue = 0;       // at the injector's first level
  float condPerLvlMod = 0;
  std::vector<InjectorValue> customValues;
  std::vector<MobClassess> mobClasses;
  bool lessValue = false;     // health must be below the value, instead of at least the value
  engine::Int2 lvlsInterval;  // y below 1: all levels

  // `minLvl` is the injector's first level.
  bool CheckLvl(int lvl) const;
  bool Check(engine::Ref<engine::SceneObject> target, int lvl, int minLvl) const;
  bool CheckKilled(const std::vector<engine::Ref<engine::SceneObject>>& targets, int lvl,
                   int minLvl, int& counter) const;
  float GetResult(int lvl, int minLvl) const;
  bool countsKills() const;
  int GetMobPriority(int lvl, int minLvl) const;
  const std::vector<MobClassess>& GetMobClasses() const { return mobClasses; }
};

// Objects that an injector spawns.
struct SpawnedObjectData {
  engine::Ref<engine::SceneObject> spawnedPrefab;  // empty: none
  engine::Int2 spawnCount = {1, 1};                // x is inclusive, y exclusive; at least x
  float randomOffset = 0;                          // from the target
  engine::Vec2 destroyTimer;                       // between x and y seconds; 0: never removed
  bool setParentFaction = false;
  bool damageOnlySameType = false;  // a trap only gets its own type of damage

  // Whether other players' games are told of the objects, or create them themselves.
  enum class Peers { AreTold, MakeTheirOwn };
  std::vector<engine::Ref<engine::SceneObject>> SpawnObjects(
      engine::Ref<Controller> source, engine::Ref<engine::SceneObject> target,
      const DamageStruct* damage = nullptr, Peers peers = Peers::AreTold) const;
  engine::Ref<engine::SceneObject> GetPrefab() const { return spawnedPrefab; }
  std::string GetObjectTitle() const;

 private:
  // Creatures join the caster's side, and other things spare it. A trap also gets the damage.
  void joinFaction(engine::SceneObject& copy, c::Factions faction,
                   const DamageStruct* damage) const;
};

// Something that a skill adds to its hits, projectiles or summons.
struct SkillDamageInjectContainer {
  using InjectorValue = ::InjectorValue;
  NESTED_ENUM(InjectGlobalType, Standart = 0, Projectile = 1, Summon = 2)
  NESTED_ENUM(InjectTypes, NONE = 0, AddDamagePercent = 1, AddDamageValue = 2, ReplaceDmgType = 3,
              MultiplyRange = 4, IgnoreArmor = 5, AddTargetDebuff = 6, Vampire_HP = 7,
              Vampire_ST = 8, DestroyShield = 9, AddDamage_FromShieldDefence = 10, AddBuffSelf = 11,
              PowerAttack = 12, AddTargetStatEffect = 13, ArmorDamage = 14, Explosion = 15,
              CritChance = 16, DmgPercentOnHide = 17, SpawnObject = 18, PushTarget = 19,
              InstantKill = 20, DebuffsExplosion = 21, DamagePercentPerTick = 22)
  NESTED_ENUM(InjectAmmoTypes, NONE = 0, MaxTargetsThrow = 1, MaxNeighbours = 2, MultiShoot = 3,
              ProjectileScale = 4, ProjectileSpeedMultiplier = 5, AddDmgOnThrow = 6,
              DamageFromDistance = 7)
  NESTED_ENUM(InjectSummonTypes, NONE = 0, SummonCreature = 1, MaxSummons = 2, SummonLvl = 3,
              SummonLvlEachFloors = 4, Lifetime = 5)
  NESTED_ENUM(StatEffects, Bleed = 0, Poison = 1, Petrification = 2)

  // What it does. `mainType` decides which of the three types is used.
  int indexInList = 0;  // for developers; below 0: in another injector's `onActivate`
  InjectTypes injectType = InjectTypes::NONE;
  bool showEffect = false;
  InjectAmmoTypes injectAmmoType = InjectAmmoTypes::NONE;
  InjectSummonTypes injectSummon = InjectSummonTypes::NONE;

  // How it appears in the skill's description
  engine::LocalText customDescription;  // empty: the usual line
  std::vector<ReplaceText> replaceTexts;
  bool percentValue = false;
  bool showDescriptionLine = true;
  bool isMainLine = false;

  InjectGlobalType mainType = InjectGlobalType::Standart;
  bool ammoInject = false;  // not read
  bool bigDescr = false;    // not read

  // Effects and objects
  std::vector<engine::Ref<Debuff>> addDebuffsToTarget;
  engine::Ref<Buff> addBuffSelf;
  bool _buffShowPopup = false;
  bool _hideInStatsPreview = false;
  SpawnedObjectData spawnObjData;

  // Value and time
  bool _useMainDmgType = true;  // the main type of the hit instead of _damageType
  c::DamageTypes _damageType = c::DamageTypes::_none;
  InjectorValue defaultValue;  // its levels are also those of the injector
  bool useRandomDebuff = false;
  bool _multiplyValue_KillCount = false;
  float baseTime = 0;  // seconds at the first level
  float addTimePerLvl = 0;
  bool _multiplyTime_KillCount = false;
  StatEffects statEffect = StatEffects::Bleed;
  std::vector<InjectorValue> customValues;     // replace defaultValue at some levels
  std::vector<InjectorValue> debuffValuesAlt;  // one per debuff of a projectile
  std::vector<InjectorValue> debuffTimeAlt;

  std::vector<ConditionClass> conditions;
  bool useConditionsInCustomDescr = false;
  std::string valuePrefix;
  engine::LocalText valuePostfix;
  engine::LocalText customTip;
  std::vector<SkillDamageInjectContainer> onActivate;  // applied together with this one
  bool IsEnabled = true;
  engine::Ref<engine::Picture> customIconPreview;
  ItemsClasses itemClass = ItemsClasses::Alternative;  // the kind of shield whose defence is used

  // Value, time and effect for a level
  float GetResult(int lvl) const;
  float GetResultTime(int lvl) const;
  engine::Ref<Debuff> GetDebuff(engine::Ref<Debuff> sourceDebuff, int lvl) const;  // returns a copy

  // Whether it applies. `counter` is the number of kills that match.
  bool CheckLvl(int lvl) const;
  bool CheckTarget(engine::Ref<engine::SceneObject> target, int lvl,
                   engine::Ref<engine::SceneObject> source) const;
  bool HasTargetCondition() const;
  bool CheckKilled(const std::vector<engine::Ref<engine::SceneObject>>& targets, int lvl,
                   int& counter) const;
  bool CheckEquals(const SkillDamageInjectContainer& otherInj) const;
  int GetMinLvl() const { return defaultValue.lvlsInterval.x; }
  int GetMaxLvl() const;

  const SpawnedObjectData& GetSpawnedObjectData() const { return spawnObjData; }
  bool UseMainDmgType() const { return _useMainDmgType; }
  c::DamageTypes DamageType() const { return _damageType; }
  bool MultiplyValue_KillCount() const { return _multiplyValue_KillCount; }
  bool MultiplyTime_KillCount() const { return _multiplyTime_KillCount; }
  const std::vector<engine::Ref<Debuff>>& GetDebuffsForTarget() const { return addDebuffsToTarget; }
  engine::Ref<Buff> GetBuffsSelf() const { return addBuffSelf; }
  bool BuffShowPopup() const { return _buffShowPopup; }
  bool HideInStatsPreview() const { return _hideInStatsPreview; }

  // For the data editor
  std::string GetIndex() const;
  engine::Colour EnabledColor() const { return {1, float(IsEnabled), float(IsEnabled), 1}; }
};
