// Kinds of items, equipment and effects. Saves store the numbers.
#pragma once

#include "engine/core/types/values.h"

// Because the numbers are saved, an existing value must keep its number and a new one needs a
// number that is not in use. ArtifactEffects has no written numbers, so position decides there:
// AddHP is 0 and AddMP is 1, and a value inserted between them would shift all later ones. New
// effects therefore belong at its end. The numbers here do not match those of EquipmentSlots, even
// for similar names: Shield is 3 in both, but Book is 5 here and 9 there, so convert by case and
// not by cast.
ENUM(ItemsClasses, Usable = 0, Melee = 1, Distance = 2, Shield = 3, Arrow = 4, Book = 5, Armor = 6,
     Helmet = 7, Amulet = 8, Ring = 9, Trash = 10, _OBLIVION = 11, _OBLIVIONGREAT = 12,
     _ADD_XP = 13, _ADD_XP_GREAT = 14, Alternative = 15, Key = 16)

ENUM(EquipmentSlots, Rings = 0, Head = 1, Amulet = 2, Shield = 3, Body = 4, Weapon = 5, Bow = 6,
     Arrows = 7, Staff = 8, Book = 9, Ring_1 = 10, Ring_2 = 11, Art_1 = 12, Art_2 = 13, Art_3 = 14)

// The kind of weapon that a hero class uses. `stuffs` are staffs and wands.
ENUM(WeaponTypes, melee = 0, bows = 1, stuffs = 2, meleeLunge = 3, _NONE = 99)

ENUM(WeaponGrip, OneHanded = 0, Bastard = 1, TwoHanded = 2)

ENUM(WeaponEffects, damageFire = 0, damagePoison = 1, damageMagic = 2, damageCurse = 3,
     damageMod_Undead = 4, damageMod_Demons = 5, vamp_hp = 6, vamp_mp = 7, destroyContainers = 8,
     slowly = 9, trauma = 10, stan = 11, xp_mod = 12, bossKilling = 13, murderer = 14,
     antimagic = 15, reaper = 16, pain = 17, hunter = 18, _addEffect = 19, _addEffectTarget = 20,
     addXpOnepunchman = 21, firstPunch = 22, giantSlayer = 23, frostChance = 24,
     damageMod_Animals = 25, ressurectSkeleton = 26, stunningChance = 27, DamageSummons = 28,
     IgnoreArmor = 29, MeleeZoneMod = 30, FullHpDmgMod = 31, damageMod_Humanoids = 32,
     damageElectro = 33, Chisel = 34, Torture = 35, Bloodletting = 36, _addBuffAfterKill_time = 37,
     ProjectileSpeed = 38)

ENUM(ArmorEffect, mirror = 0, stoneForce = 1, asceticism = 2, bloodAssassin = 3, life = 4,
     speed_inBattle = 5, speed_outBattle = 6, defence_undead = 7, defence_demons = 8,
     defence_animals = 9, defence_humanoid = 10, _addEffect = 11, defence_traps_15 = 12,
     getBuff_onGetCrit_andReduceCritDmg = 13, addGoldPercent = 14, addXpPercent = 15,
     bleedOnAttack = 16, _addPerkStats = 17, reinforcement_mainDefenceMod = 18,
     companionsDealAndGetDamage = 19, cursePulseDamageOnDebuff = 20)

// Effects of rings and artifacts.
ENUM(ArtifactEffects, AddHP, AddMP, AddDamage, AddSpeed_move, AddDropChance, AddStat,
     AddResist_Poison, AddResist_Pertification, AddSpherePower, RareAdd_HpReg, RareAdd_MpReg,
     RareReduceMpPrice_SpdAttack, RareReduceMpPrice_StrAttack, RareReduceMpPrice_SpecAttack,
     RareReduceMpPrice_Run, RareReduceMpPrice_Roll, _SpawnPet, _IgnoreArmorSpeed, _DamageMirror,
     _Minimap, _ViewRange, _DisableTeleportTraps, _MobsAlwaysPursuit, AddPetsEffect, AddArmor,
     ReduceViewRange, RingSteel_shieldAdditionalHP, RingShine_qualityChance, RingSmoke_spheres,
     RingBone_createShadows, RingEff_xpPercent, RingEff_HpRegPercent, RingEff_MpRegPercent,
     RingEff_pushAttackPercent, RingEff_maxWeaponDmgChance, RingEff_HpMaxPercent,
     RingEff_MpMaxPercent, RingEff_maxDamagePercent, RingSnake_ignoreDamage,
     RingGold_CoinsMagnetAndBonus, RingEff_resistPoisPertPercent, RingEff_fireShield,
     RingEff_ignoreMechanisms, RingEff_statPower, RingEff_HpAndMpModPercent, RingEff_UpDmg_DownDef,
     RingEff_UpDef_DownDmg, RingEff_UpDef_DownSpeed, RingEff_MinAndMaxWeaponDamage,
     RingEff_DisableMinAndMaxWeaponDamage, RingEff_AddDamageFromSkillPoints, RingEff_AuraSlow,
     RingEff_AuraAntiUndead, RingEff_AuraAntiHumanoid, RingEff_AddDefenceFromSkillPoints,
     AddCoinsPrice, _CompassShowHidden, AddDamageDealAndGetPercent, ChanceInvertDamage,
     ReduceTrapsDamage, TorchRegEffs, _EmptyBowlBlood, AutoCharge, ChargeSpeed, AddArmor_Magic,
     AddArmor_Elem, RingRainbow_AddSkillLvls, AddSpeed_Fight, AddAttackRange,
     RingRainbow_SkillTypeLvls)

// What picking up a drop does.
ENUM(DropEffect, NONE = 0, ADD_HP = 1, ADD_ST = 2, ADD_GOLD = 3, ITEM_EQUIP = 4, ITEM_USABLE = 5,
     ITEM_TRASH = 6, EXPLOSION = 7, EVENT = 8, ADD_CRYSTALL = 9, ADD_XP = 10, ADD_TOWER_MOD = 11,
     ADD_PET_SKILL = 12, SHOW_NOTE = 13)
