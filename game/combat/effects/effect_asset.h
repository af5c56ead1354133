#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "game/combat/forward.h"
#include "game/foundation/constants.h"
#include "game/foundation/replace_text.h"

ENUM(BuffTypes, HP_reg = 0, ST_reg = 1, HP_mod = 2, ST_mod = 3, damageMod = 4, HP_add = 5,
     MP_add = 6, XP_mod = 7, Ressurection = 8, FullDefence = 9, Rage = 10, BattleMad = 11,
     RaptureOfBattle = 12, HealMe = 13, DieExplosion = 14, PoisonDamage = 15, Lvl_mod = 16,
     MaxPets = 17, Control = 18, Antidot = 19, Gold_mod = 20, Gold_GetMe = 21, AddInvSlots = 22,
     ThrowKnife = 23, GetWeapon_Torch = 24, ArmorDefence_Mod = 25, DamageMirror = 26,
     DamageModMulti = 27, UndeadStunOnAttack = 28, PushOnEnemyAttack = 29, LifeAura = 30,
     Blood = 31, XP_Mod_Temp = 32, XP_And_Armor_Temp = 33, Light = 34, WeaponEff_IgnoreShield = 35,
     WeaponEff_Devouring = 36, WeaponEff_Murderer = 37, WeaponEff_Range = 38,
     WeaponEff_Paralysis = 39, WeaponEff_Bum = 40, WeaponEff_Duel = 41,
     WeaponEff_AddDamageValue = 42, ItemEff_STmod = 43, ItemEff_HPmod = 44, ItemEff_DamageMod = 45,
     ItemEff_SpeedMod_OutOfBattle = 46, ItemEff_SpeedMod_InBattle = 47, ItemEff_DefencePersent = 48,
     ItemEff_DamagePersent = 49, ItemEff_ArrowsDefence = 50, ItemEff_ArrowsMirror = 51,
     ItemEff_Bloodsucker = 52, XP_valuePersent = 53, Usable_ResAndHealPets = 54,
     Usable_SummonCreatureByStat = 55, ItemEff_AddItemsPrice = 56, ItemEff_XPmod = 57,
     ItemEff_AddGoldPrice = 58, ItemEff_Stench = 59, PoisonDefence = 60, StoneDefence = 61,
     CustomSkill_Spd = 62, CustomSkill_Str = 63, CustomSkill_Spec = 64, AddDefenseAndDamage = 65,
     ItemEff_Terror = 66, ItemUniqueEff_GhostIgnore = 67, OpenPortal = 68,
     ChangeDamageForWeaponType = 69, CustomDash_Shadow_Long = 70, ArmorUnq_SummonsLvlModifier = 71,
     WeaponUnq_RessurectSkeleton = 72, CritChance = 73, FullHp_MpReg = 74, MoveSpeed = 75,
     DebuffTimerReduce = 76, LessMpOnLowHP = 77, HealthItemsEffs = 78, ReduceSkillsPrice = 79,
     _OnSpawnedCreatureDie_HealAndBuff = 80, DamageMirrorExpl = 81, FightSpeed = 82,
     ShieldGetDamage_CounterAddDmg = 83, ShieldGetDamage_CounterAddDmgAndExpl = 84,
     ShieldOnBlock_AddDmg = 85, ReplaceDmgType_Holy = 86, ReduceDebuffsTime_Instantly = 87,
     damageModRage = 88, Rage_FightSpeed = 89, FightSpeedRage = 90, ChanceIgnoreDamage = 91,
     RaptureOfBattle_RegHP = 92, RaptureOfBattle_OnFullHP_Crit = 93, CritChance_Rapture = 94,
     HPReg_Rapture = 95, Mad_GetAndDealDamagePercent = 96, BattleMad_DodgeChanceOnKIll = 97,
     DodgeChance_Mad = 98, BattleMad_AttackRangeOnKIll = 99, AttackRange_Mad = 100,
     TeleportPoint = 101, addDmgTypePercent = 102, RicochetChance = 103,
     DuplicateProjectileChance = 104, FollowTargetProjectile = 105, ThrowTarget = 106,
     ReduceMpForDmgType = 107, SpeedMoveAndFight = 108, TeleportStartPoint = 109,
     SpeedMoveAndFight_Passive = 110, XP_mod_rest = 111, HiddenPower = 112, StrongBones = 113,
     CritChanceDefence = 114, damageMod_Elemental = 115)

ENUM(DebuffTypes, Poison = 0, ItemBroken = 1, Slowly = 2, Control = 3, Stun = 4, HunterSign = 5,
     Pertification = 6, NecroLife = 7, NecroRessurection = 8, MP_Seal = 9, Bleeding = 10,
     CantRegen = 11, JustDamage_Physical = 12, JustDamage_Fire = 13, ZombieStenchDebuff = 14,
     TerrorDebuff = 15, MonsterRessurection = 16, Frost = 17, MonsterMirrorPlayer = 18,
     SlowlySpeedAndAttack = 19, WeaknessReduceDmg = 20, DefenceIgnore_Phys = 21,
     DefenceIgnore_Magic = 22, DefenceIgnore_Elemental = 23, FightSpeedReduce = 24,
     VampireOnKill = 25, DamageOtherOnKill = 26, Madness = 27, HealOnDie_Source = 28,
     HealOnDie_SourceAndSummons = 29, AntiRegen = 30, FireEffect = 31, SlowlyFull = 32,
     Dummy_AdrenalineReload = 128)

// Changes a creature, permanently or for some time. Assets never change: creatures hold copies of
// them, whose time runs down.
class IEffect : public engine::Asset {
 public:
  // Strength and time
  float _value = 0;     // usually a percentage or an amount, depending on the kind
  float _time = 0;      // seconds; 0: permanent, -1: passive, from another player's game
  float _timeReal = 0;  // seconds left
  c::DamageTypes _dmgType = c::DamageTypes::_none;
  c::ArmorTypes _armorType = c::ArmorTypes::None;

  // Visuals and sounds
  engine::Ref<engine::Picture> _icon;
  engine::Ref<engine::SceneObject> _OnUseGo;
  std::vector<engine::Ref<engine::Sound>> _OnUse_SFX;
  engine::Ref<engine::SceneObject> _OnRemoveGo;
  std::vector<engine::Ref<engine::Sound>> _OnRemove_SFX;
  bool _goAsChildParticles = false;    // _OnUseGo stays on the creature until the end
  bool _hidePopup = false;             // no floating text
  bool _ignoreInStatsPreview = false;  // no icon in the HUD

  // Texts
  engine::LocalText titleLocalized;
  engine::LocalText titlePostfixLocalized;
  std::string titlePostfix_prev;
  std::string titlePostfix_after;
  engine::LocalText descriptionLocalized;

  // For copies held by creatures
  engine::Ref<Controller> _source;  // the controller that caused it
  bool _instance = false;           // a copy, not the asset
  engine::Event<engine::Ref<Creature>> OnRemove;

  float value() const { return _value; }
  void value(float value) { _value = value; }
  float time() const { return _time; }
  void time(float seconds) { _time = seconds; }
  float timeReal() const { return _timeReal; }
  void timeReal(float seconds) { _timeReal = seconds; }
  engine::Ref<engine::Picture> icon() const { return _icon; }
  void icon(engine::Ref<engine::Picture> picture) { _icon = picture; }
  engine::Ref<engine::SceneObject> OnUseGo() const { return _OnUseGo; }
  void OnUseGo(engine::Ref<engine::SceneObject> object) { _OnUseGo = object; }
  const std::vector<engine::Ref<engine::Sound>>& OnUse_SFX() const { return _OnUse_SFX; }
  void OnUse_SFX(std::vector<engine::Ref<engine::Sound>> clips);
  engine::Ref<engine::SceneObject> OnRemoveGo() const { return _OnRemoveGo; }
  void OnRemoveGo(engine::Ref<engine::SceneObject> object) { _OnRemoveGo = object; }
  const std::vector<engine::Ref<engine::Sound>>& OnRemove_SFX() const { return _OnRemove_SFX; }
  void OnRemove_SFX(std::vector<engine::Ref<engine::Sound>> clips);
  bool goAsChildParticles() const { return _goAsChildParticles; }
  void goAsChildParticles(bool child) { _goAsChildParticles = child; }
  bool hidePopup() const { return _hidePopup; }
  void hidePopup(bool hide) { _hidePopup = hide; }
  engine::Ref<Controller> source() const { return _source; }
  void source(engine::Ref<Controller> controller) { _source = controller; }
  bool instance() const { return _instance; }
  void instance(bool copy) { _instance = copy; }
  c::DamageTypes damageType() const { return _dmgType; }
  void damageType(c::DamageTypes type) { _dmgType = type; }
  c::ArmorTypes armorType() const { return _armorType; }
  void armorType(c::ArmorTypes type) { _armorType = type; }
  bool ignoreInStatsPreview() const { return _ignoreInStatsPreview; }
  void ignoreInStatsPreview(bool ignore) { _ignoreInStatsPreview = ignore; }

 protected:
  void copyCommonFields(const IEffect& effect);
};

class Buff : public IEffect {
 public:
  BuffTypes buffType = BuffTypes::HP_reg;
  bool Passive = false;               // its icon shows no countdown
  bool _applyChildToWeapon = false;   // on heroes, _OnUseGo is attached to the weapon
  engine::Ref<Debuff> _debuffEffect;  // added together with the buff

  // Inserted into the texts
  ReplaceText replaceTitle;
  ReplaceText replaceDescription;
  CharacterStats targetStat = CharacterStats::_null;
  WeaponTypesAdditional targetWeaponType = WeaponTypesAdditional::sword;
  engine::Ref<engine::Asset> _customSO;  // a skill named in the description, or a buff to give
  engine::Colour _customColor;

  bool applyChildToWeapon() const { return _applyChildToWeapon; }
  void applyChildToWeapon(bool apply) { _applyChildToWeapon = apply; }

  // Copies everything except sounds, the object left at the end, damage type, text replacements,
  // linked asset and callbacks. Clone the asset to copy all of it.
  void CopyEffect(const Buff& buff);

  std::string GetTitle() const;
  std::string GetDescription() const;
  float shownValue() const;  // regeneration is shown per second
};

class Debuff : public IEffect {
 public:
  DebuffTypes debuffType = DebuffTypes::Poison;

  void CopyEffect(const Debuff& debuff);  // without the same fields as Buff::CopyEffect
};
