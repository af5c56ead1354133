/*
 * Models wearable items as a base class plus one class for each kind of gear. The base keeps what
 * all gear shares, such as quality, title colours, the granted skill and effect levels, while the
 * derived classes add damage, armour or ring data. Effect lists live in the derived classes
 * because their element types differ, so shared code reaches them through virtual methods such as
 * GetAllEffects and ChangeQuality. Copy is static in each class and isn't dispatched, so the
 * caller has to name the right class.
 */
#pragma once

#include <string>
#include <vector>

#include "game/foundation/dictionary.h"
#include "game/heroes/forward.h"
#include "game/items/item.h"
#include "game/skills/forward.h"
#include "game/skills/kinds.h"

// These declarations fix only the size of each enum. The defaults below name enumerators such as
// Qualities::COMMON1, so the full definitions must arrive through an include before the classes.
enum class CharacterStats : int;
enum class EquipmentSlots : int;
enum class Qualities : int;
enum class WeaponGrip : int;
enum class WeaponTypes : int;
enum class WeaponTypesAdditional : int;

using ItemEffectIntDictionary = SerializedDictionary<engine::Ref<ItemEffect>, int>;

// Something to wear. The classes below are for the different kinds.
class SO_ItemEquip : public SO_Item {
 public:
  // InGameTitle builds a translation key from the enumerator's name, so renaming one also changes
  // which text a cursed item looks up.
  NESTED_ENUM(Genders, He = 0, She = 1, It = 2, They = 3)

  // Title colours of the four highest qualities
  static constexpr engine::Colour rare1_color = {0.9f, 0.6f, 0, 1};
  static constexpr engine::Colour rare2_color = {1, 0.15f, 0, 1};
  static constexpr engine::Colour rare3_color = {0.9f, 0, 0.75f, 1};
  static constexpr engine::Colour rare4_color = {0, 0.9f, 1, 1};

  // Random quality: first a threshold for the roll, then another chance, then a pause in seconds
  static constexpr float QualityThresholdLegendary = 0.9985f;
  // The thresholds must keep falling from legendary to uncommon, or a band disappears. For a roll
  // spread evenly from 0 to 1, the bands are 0.0015 for legendary, 0.004 for epic, 0.028 for rare
  // and 0.141 for uncommon, which leaves 0.8255 for common.
  static constexpr float QualityThresholdEpic = 0.9945f;
  static constexpr float QualityThresholdRare = 0.9665f;
  static constexpr float QualityThresholdUncommon = 0.8255f;
  static constexpr float QualityGateLegendary = 0.1f;
  static constexpr float QualityGateEpic = 0.3f;
  static constexpr float QualityGateRare = 0.4f;
  static constexpr float LegCooldownBase = 600;
  static constexpr float EpCooldownBase = 350;

  // Effects that are always removed, and those that weapons cannot have by default
  static constexpr const char* effectsBlacklist[] = {"AE CustomSkill Spec - Hide",
                                                     "AE CustomSkill Spec - Summon Nightmare"};
  static constexpr const char* effectsBlacklist_ONLY_DEFS[] = {"Weapon Effect - Damage Fire",
                                                               "Weapon Effect - Frost"};

  // Also decides the title: at COMMON1 the effect's ending is left out, except for rings.
  Qualities Quality = Qualities::COMMON1;
  EquipmentSlots EquipSlot = EquipmentSlots::Rings;
  std::string Stats;
  engine::Ref<engine::Picture> EquipSprite;
  int customEquipLayer = -999;  // -999: the usual one
  int maxDurability = 0;
  bool canBeRare = true;
  Genders gender = Genders::He;  // for the grammar of the title
  bool useRandomQuality = true;  // when it drops
  bool initialized = false;      // quality and effects are final
  int upgradeProgress = 0;
  int emptySlotsCount = 0;
  int removedEffectsCount = 0;
  engine::Ref<engine::Sound> sfx_equip;
  engine::Ref<engine::Sound> sfx_unequip;
  // Levels are kept beside the effect lists and not inside them, with the effect reference as the
  // key. Code that swaps or removes an effect has to keep both in step.
  ItemEffectIntDictionary effectsLvl;

  // The skill that it gives
  engine::Ref<CharacterSkill> defaultSkill;
  CharacterStats defSkillStat = CharacterStats::_null;  // sets the skill's level
  SkillType defSkillType = SkillType::SpeedAttack;

  // Effects
  virtual std::vector<engine::Ref<ItemEffect>> GetAllEffects() const;
  // GetAllEffects returns a new vector on each call, and this builds one just to measure it. In a
  // loop, keep the result in a local variable, and never pair begin() and end() from two separate
  // calls.
  int EffectsCount() const { return int(GetAllEffects().size()); }
  virtual int NormalEffectsCount() const;  // number of effects for this quality
  virtual bool HasDefaultEffects() const;
  bool isInitialized() const { return initialized; }
  // Clears only the flag. The quality, the effects and their levels stay as they are until
  // something else changes them.
  void ResetInitialization() { initialized = false; }
  void SetInitialized(bool value) { initialized = value; }
  // The returned bool tells a missing entry apart from a stored level, so check it before using
  // level.
  bool TryGetEffectLevel(engine::Ref<ItemEffect> effect, int& level) const;
  static int ClampEffectLevel(engine::Ref<ItemEffect> effect, int level);
  float GetEffectCustomValue(engine::Ref<ItemEffect> effect) const;
  // The class named in the call decides which fields are copied, not the real type of the object.
  // Calling this one with a reference to a weapon doesn't reach SO_ItemWeapon::Copy.
  static engine::Ref<SO_ItemEquip> Copy(engine::Ref<SO_ItemEquip> item,
                                        engine::Ref<SO_ItemEquip> itemOut = {});

  // Quality
  void RandomQuality();
  // Callers that hold only a base reference get the version for the real kind. An override has to
  // keep exactly these three parameters; the override keyword in the derived classes turns a
  // mismatch into a compile error.
  virtual void ChangeQuality(Qualities quality, bool AddEffects, bool addPrice);
  void InitializeEffects();
  static float GetRingQualityMult(int ringEff);
  static float GetRingCooldownMult(int ringEff);
  static float GetRingAdjustedThreshold(float baseThreshold, float ringMult);
  static float GetRingAdjustedLegendaryGate(float ringMult);
  engine::Ref<SO_ItemEquip> LoadResourcesEquipTemplate() const;
  bool RestoreBaseCombatStatsFromResourcesTemplate();
  void UpdateProgress(int mod);
  int NextQualityProgress() const;

  // The list of effects
  virtual void NormalizeEffects();
  void AddEffectLevels();
  static int GenerateEffectLevelWithDecreasingProbability(int maxLevel);

  std::string ItemPrice() const;
  int GetPriceWithQuality(Qualities quality) const;
};

// Accessors here come in pairs with one name: without an argument they read, with one they write.
// The fields are public too, so a direct write bypasses whatever limits a setter applies.
class SO_ItemWeapon : public SO_ItemEquip {
 public:
  float _damage = 0;
  float _damageMin = 0;
  float _damageMax = 0;
  c::DamageTypes damageTypeMain = c::DamageTypes::Phys_slash;
  float damageSecondaryMin = 0;
  float damageSecondaryMax = 0;
  c::DamageTypes damageTypeSecondary = c::DamageTypes::_none;
  int CriticalChance = 0;  // percent
  // At this scale the range of -5 to 5 corresponds to -1 to 1 in SpeedAttack(). Mixing up the two
  // scales gives an error of a factor of five.
  float _speedAttack = 0;  // five times SpeedAttack()

  // Who uses it, and how
  CharacterClasses characterClass = CharacterClasses::WARRIOR;
  bool replaceSkillOnlyOtherClass = true;
  WeaponTypes weaponType = WeaponTypes::melee;
  WeaponTypesAdditional weaponTypeAdditional = WeaponTypesAdditional::sword;
  WeaponGrip gripType = WeaponGrip::OneHanded;

  // The visual of its effect in the hand
  engine::Vec2 childEffect_offset;
  float childEffect_rotation = 0;  // degrees
  float childEffect_size = 0;

  std::vector<engine::Ref<ItemEffectWeapon>> defaultEffects;
  std::vector<engine::Ref<ItemEffectWeapon>> effects;
  std::vector<engine::Ref<ItemEffectWeapon>> allPossibleEffects;

  int _CriticalChanceReal() const { return CriticalChance; }
  void _CriticalChanceReal(int value);  // 0 to 20
  float _SpeedAttackReal() const { return _speedAttack; }
  void _SpeedAttackReal(float value);  // -5 to 5
  float SpeedAttack() const { return _speedAttack * 0.2f; }
  // Writes the field directly: SpeedAttack(0.5) stores 2.5, which reads back as 0.5. No limit is
  // applied here, so the stored value stays within -5 to 5 only for arguments from -1 to 1.
  void SpeedAttack(float value) { _speedAttack = value * 5; }

  // Damage: a random value from the range, or its middle
  float Damage() const;
  // The cast drops the fraction, so 7.9 is stored as 7. The minimum and maximum aren't touched, so
  // MiddleDamage gives the same result before and after.
  void Damage(float value) { _damage = float(int(value)); }
  float DamageSecondary() const;
  // Involves no chance, so repeated calls agree as long as the range is unchanged: 10 and 15 give
  // 12.5.
  float MiddleDamage() const { return (_damageMin + _damageMax) * 0.5f; }
  float MiddleDamageSecondary() const { return (damageSecondaryMin + damageSecondaryMax) * 0.5f; }

  // A vector of ItemEffectWeapon references doesn't convert to a vector of ItemEffect references,
  // so the override has to build a separate one. Adding to or erasing from the result leaves the
  // weapon's own lists unchanged.
  std::vector<engine::Ref<ItemEffect>> GetAllEffects() const override;
  int NormalEffectsCount() const override;
  bool HasDefaultEffects() const override;
  bool ItemContainsEffect(engine::Ref<ItemEffectWeapon> effect) const;
  bool ItemContainsEffect(WeaponEffects effect) const;
  static engine::Ref<SO_ItemWeapon> Copy(engine::Ref<SO_ItemWeapon> item,
                                         engine::Ref<SO_ItemWeapon> itemOut = {});
  void ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) override;
  static void AddRandomEffect(engine::Ref<SO_ItemWeapon> item, int count);
  void NormalizeEffects() override;
  // The modifiers are in percent.
  float GetDamageMain(float modToMaxChance, float minMod, float maxMod) const;
  float GetDamageAlt(float modToMaxChance, float minMod, float maxMod) const;
};

class SO_ItemBody : public SO_ItemEquip {
 public:
  engine::Ref<engine::Picture> _equipmentUpperR;
  engine::Ref<engine::Picture> _equipmentUpperL;
  bool hideNudeBody = false;
  bool hideUpperArms = false;
  bool hideDefArmEquipment = false;
  int Armor = 0;
  // Empty braces value-initialise the field, which for an enum means the enumerator numbered 0.
  // Renumbering that enum would change the default here and in the other classes that do the same.
  c::ArmorTypes ArmorType_main{};
  int Armor_alt = 0;
  c::ArmorTypes ArmorType_alt{};
  float Speed = 0;
  std::vector<engine::Ref<ItemEffectArmor>> defaultEffects;
  std::vector<engine::Ref<ItemEffectArmor>> effects;
  std::vector<engine::Ref<ItemEffectArmor>> allEffects;  // possible ones

  engine::Ref<engine::Picture> EquipUpperR() const { return _equipmentUpperR; }
  engine::Ref<engine::Picture> EquipUpperL() const { return _equipmentUpperL; }

  std::vector<engine::Ref<ItemEffect>> GetAllEffects() const override;
  int NormalEffectsCount() const override;
  bool HasDefaultEffects() const override;
  bool ItemContainsEffect(engine::Ref<ItemEffectArmor> effect) const;
  static engine::Ref<SO_ItemBody> Copy(engine::Ref<SO_ItemBody> item,
                                       engine::Ref<SO_ItemBody> itemOut = {});
  void ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) override;
  // The outcome comes back through success, so the caller must pass a variable for it. The
  // versions for weapons, shields and rings have no such report.
  static void AddRandomEffect(engine::Ref<SO_ItemBody> item, int count, bool& success);
  void NormalizeEffects() override;
};

// Repeats the armour fields and effect lists of SO_ItemBody without a common armour base. A change
// to how armour is stored therefore has to be made in both classes, and shared code must handle
// each type separately.
class SO_ItemHead : public SO_ItemEquip {
 public:
  int Armor = 0;
  c::ArmorTypes ArmorType_main{};
  int Armor_alt = 0;
  c::ArmorTypes ArmorType_alt{};
  float FOW_main = 0;  // how far the hero sees; 4 without a helmet
  float FOW_mod = 0;   // where the view fades out; 4.65 without a helmet
  bool hideNudeHead = false;
  std::vector<engine::Ref<ItemEffectArmor>> defaultEffects;
  std::vector<engine::Ref<ItemEffectArmor>> effects;
  std::vector<engine::Ref<ItemEffectArmor>> allEffects;  // possible ones

  std::vector<engine::Ref<ItemEffect>> GetAllEffects() const override;
  int NormalEffectsCount() const override;
  bool HasDefaultEffects() const override;
  bool ItemContainsEffect(engine::Ref<ItemEffectArmor> effect) const;
  static engine::Ref<SO_ItemHead> Copy(engine::Ref<SO_ItemHead> item,
                                       engine::Ref<SO_ItemHead> itemOut = {});
  void ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) override;
  static void AddRandomEffect(engine::Ref<SO_ItemHead> item, int count, bool& success);
  void NormalizeEffects() override;
};

// Something for the other hand: a shield, a quiver, a book, a second weapon.
class SO_ItemShield : public SO_ItemEquip {
 public:
  NESTED_ENUM(Types, _Def = 0, CrossBow = 1)

  engine::Ref<Buff> newPetsBuff;  // for companions that join while it is equipped
  // A float here, but an int for body and head items, so moving a value from a shield to those
  // drops its fraction.
  float Armor = 0;
  // As a share, 0.25 stops 25 of 100 points of damage.
  float DamageDefence = 0;  // share of the damage that it blocks
  CharacterClasses characterClass{};
  // Adds to characterClass and doesn't replace it, so a test of who can use the item has to
  // consider both fields.
  std::vector<CharacterClasses> characterClasses;  // other classes that can use it
  std::vector<engine::Ref<ItemEffectArmor>> defaultEffects;
  std::vector<engine::Ref<ItemEffectArmor>> effects;
  std::vector<engine::Ref<ItemEffectArmor>> allEffects;  // possible ones
  // Needed after Init, because a weapon's effects don't fit into the armour lists above. Their
  // levels have a dictionary of their own, next to the inherited effectsLvl. The title uses the
  // last entry of effects first and falls back to GetAllEffects only when that list is empty.
  std::vector<engine::Ref<ItemEffectWeapon>> effectsWeapon;
  SerializedDictionary<engine::Ref<ItemEffectWeapon>, int> effectsWeaponLvl;
  engine::Ref<engine::Picture> _altProjectileSprite;
  Types type = Types::_Def;

  engine::Ref<engine::Picture> AltProjectileSprite() const { return _altProjectileSprite; }
  void Init(engine::Ref<SO_ItemWeapon> item);  // turns this into the second weapon

  std::vector<engine::Ref<ItemEffect>> GetAllEffects() const override;
  int NormalEffectsCount() const override;
  bool HasDefaultEffects() const override;
  bool ItemContainsEffect(engine::Ref<ItemEffectArmor> effect) const;
  static engine::Ref<SO_ItemShield> Copy(engine::Ref<SO_ItemShield> item,
                                         engine::Ref<SO_ItemShield> itemOut = {});
  void ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) override;
  static void AddRandomEffect(engine::Ref<SO_ItemShield> item, int count);
  void NormalizeEffects() override;
};

// Adds no data, only a distinct type with its own Copy. A dynamic_cast to SO_ItemShield also
// succeeds for it, so code that treats the two differently must test for this class first.
class SO_ItemShield_Alt : public SO_ItemShield {
 public:
  static engine::Ref<SO_ItemShield_Alt> Copy(engine::Ref<SO_ItemShield_Alt> item,
                                             engine::Ref<SO_ItemShield_Alt> itemOut = {});
};

class SO_ItemRing : public SO_ItemEquip {
 public:
  engine::Ref<ItemEffectArtifact> DefaultRingEffect;
  std::vector<engine::Ref<ItemEffectArtifact>> AllRandomEffects;
  // Since these are copies, comparing their references with those in AllRandomEffects finds no
  // match.
  std::vector<engine::Ref<ItemEffectArtifact>>
      RingResultEffects;  // its own copies, each with its level

  std::vector<engine::Ref<ItemEffect>> GetAllEffects() const override;
  int NormalEffectsCount() const override;
  bool HasDefaultEffects() const override;
  // Hands back the ring's own copy through myEffect, because that copy carries the level while the
  // effect passed in may be a different object. Read myEffect only after a true result.
  bool ItemContainsEffect(engine::Ref<ItemEffectArtifact> effect,
                          engine::Ref<ItemEffectArtifact>& myEffect) const;
  static engine::Ref<SO_ItemRing> Copy(engine::Ref<SO_ItemRing> item,
                                       engine::Ref<SO_ItemRing> itemOut = {});
  void ChangeQuality(Qualities quality, bool AddEffects, bool addPrice) override;
  static void AddRandomEffect(engine::Ref<SO_ItemRing> item, int count);
  void NormalizeEffects() override;
};

// Overrides none of the virtual methods, so effects and quality follow the base class versions.
class SO_ItemAmulet : public SO_ItemEquip {
 public:
  static engine::Ref<SO_ItemAmulet> Copy(engine::Ref<SO_ItemAmulet> item,
                                         engine::Ref<SO_ItemAmulet> itemOut = {});
};

// Returns the equipped item of the same kind, or null.
engine::Ref<SO_Item> wornLike(const Character& hero, const engine::Ref<SO_Item>& item);
