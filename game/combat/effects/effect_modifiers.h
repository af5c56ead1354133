/*
 * Numbers the modifiers so that each value serves directly as an index into one array of integer
 * totals. The plain, scaled and yes-or-no accessors share the same bounds-checked lookup, so they
 * are different readings of one stored integer. The type does not record which reading suits a
 * slot, so writers and readers of a modifier must agree on it.
 */
#pragma once

#include <array>

#include "engine/core/types/values.h"

// The values run from 0 to 92 without a gap because they are array indexes. A new kind numbered 93
// needs the array below enlarged to 94, or at() throws std::out_of_range when it is used.
ENUM(ModifierType, HpMod = 0, MpMod = 1, DamageMod = 2, XpMod = 3, ArmorModPhys = 4,
     ArmorModMagic = 5, ArmorModElem = 6, DamageResist = 7, DefenceMod = 8, HpRegMod = 9,
     StRegMod = 10, AntiRegen = 11, DebuffDamage = 12, DebuffGetDamageMod = 13, DamageModFire = 14,
     DamageModIce = 15, DamageModElectr = 16, DamageModMagic = 17, DamageModDark = 18,
     DamageModLight = 19, DamageModValue = 20, MoveSpeedMod = 21, RangeMod = 22,
     MirrorDamageMod = 23, MirrorDamageArrows = 24, GetGoldModEffect = 25, BuffItemsPriceMod = 26,
     BuffPoisonResist = 27, BuffStoneResist = 28, IgnoreDefencePhys = 29, IgnoreDefenceMagic = 30,
     IgnoreDefenceElemental = 31, RingChanceToIgnoreDamage = 32, RingChanceToRessurectShadow = 33,
     RingChanceToRessurectShadowLive = 34, RingAdditionalHP = 35, RingAdditionalHPMax = 36,
     RingShieldRestoreTime = 37, PerkAutoBlockDeathDmgTimer = 38, RingXpPercentMod = 39,
     RingRestoreHpPercentMod = 40, RingRestoreMpPercentMod = 41, RingPushAttackPercentMod = 42,
     RingMaxWeaponDmgChance = 43, RingMaxHpPercentMod = 44, RingMaxMpPercentMod = 45,
     RingMaxDamagePercentMod = 46, RingResistPoisAndPert = 47, RingMirrorFireDamage = 48,
     RingStatBonusSTR = 49, RingStatBonusINT = 50, RingStatBonusEND = 51, RingDefMod = 52,
     RingSlowModForArmor = 53, RingDmgModForSkillPoint = 54, RingDefModForSkillPoint = 55,
     RingMinAndMaxWeapDmgMod = 56, RingAuraEnemiesSlow = 57, RingDefModForArmor = 58,
     RingAuraDmgPercentForUndead = 59, RingAuraDmgPercentForHumanoid = 60, RageKilledCount = 61,
     CombatMadKilledCount = 62, TerrorValue = 63, TerrorHitsCount = 64, DamageModPercent = 65,
     GetDamageModPercent = 66, ChanceInvertDamage = 67, ReduceTrapsDmg = 68, EmptyBowlMax = 69,
     EmptyBowlCount = 70, EmptyBowlMod = 71, EmptyBowlDmgCounter = 72, FightSpeedMod = 73,
     CoinsPrice = 74, BonfireRegEffects = 75, ArmorDamage = 76, ReplaceDmgHoly = 77,
     ChargeSpeedMod = 78, DebuffDamageIsPoison = 79, MaxDefence = 80, RageDamageMod = 81,
     CombatMadness = 82, BattleHpOnKill = 83, NecroLife = 84, NecroRessurection = 85,
     MonsterRessurection = 86, ExplOnDie = 87, ZombieStench = 88, GetGoldNow = 89,
     ShieldAddDamage = 90, ShieldHeal = 91, GhostIgnore = 92)

// The sums of all effects on a creature, one slot per modifier: percentages, amounts, or 0 and 1.
class EffectModifiers {
 public:
  // The braces start every total at 0, so a creature without effects reads as unmodified.
  std::array<int, 93> modifiers{};

  int GetModifier(ModifierType type) const { return modifiers.at(slot(type)); }
  void SetModifier(ModifierType type, int value) { modifiers.at(slot(type)) = value; }
  // A negative value takes a contribution back: 10 + 15 - 15 leaves the other source's 10, which
  // SetModifier would overwrite.
  void AddModifier(ModifierType type, int value) { modifiers.at(slot(type)) += value; }

  // A total of 25 reads as 0.25; the float divisor keeps the fraction that integer division would
  // drop.
  float GetFloatModifier(ModifierType type) const { return GetModifier(type) / 100.f; }
  bool GetBoolModifier(ModifierType type) const { return GetModifier(type) != 0; }
  // Stores exactly 1 or 0, so false also discards whatever several sources had added up.
  void SetBoolModifier(ModifierType type, bool flag) { SetModifier(type, flag); }

 private:
  static std::size_t slot(ModifierType type) { return static_cast<std::size_t>(type); }
};
