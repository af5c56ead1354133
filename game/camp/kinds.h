// Companions, their bonuses, and quests. Numbers are stored in saves, names are parts of keys.
#pragma once

#include "engine/core/types/values.h"

// _MAX is the number of companions.
ENUM(Pets, dog = 0, lynx = 1, golem = 2, bug = 3, porc = 4, arma = 5, _MAX = 6)

ENUM(PetBonusTypes, Immortal_Timeout = 10, Immortal_HpMaxRegPercent = 11, Immortal_Count = 12,
     GoldCollect_speedBonus = 20, GoldCollect_priceBonus = 21, VampirePower = 25,
     StunAttack_Chance = 30, StunAttack_Time = 31, SaveChar_Distance = 35, GetAggro_mod = 40,
     AttackIgnoreArmor = 45, IgnoreTrapsOutOfBattle = 50, IgnoreRunes = 51,
     DebuffTime_HunterSign = 60, ChanceDebuffOnGetDmg_HunterSign = 65, PushOnAttackMe = 70)

ENUM(QuestTypes, KILLING_MONSTERS = 0, KILLING_MONSTERS_CLASS = 1, FIND_ITEM = 2, MOVE_TO_FLOOR = 3,
     TELL_WITH_NPC = 4)
