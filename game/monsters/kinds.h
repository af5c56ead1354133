// Kinds of monsters and companions. Their names are used in storage keys and translations.
#pragma once

#include "engine/core/types/values.h"

ENUM(MobClassess, animal = 0, undead = 1, humanoid = 2, mutant = 3, elemental = 4, demon = 5,
     OTHER = 6, mechanism = 7)

// upper: has an affix. hero: includes all captains.
ENUM(MobPriority, normal = 0, upper = 1, elite = 2, hero = 3, miniBoss = 4, boss = 5)

// Behaviours of companions.
ENUM(PetBehaviours, Normal = 0, Stop = 1, IgnoreEnemies = 2, Defence = 3, Angry = 4)

// The local axis that is a boss's front.
ENUM(GlobalDirection, Up = 0, Right = 1, Down = 2, Left = 3)

// Kinds of abilities that the AI can look up.
ENUM(BEHAVIORS_INVOKABLE, _DEF = 0, SHAKE_AND_DUST = 1, DESTROYABLE_ARMOR = 2, SLEEPING = 3,
     DROP_ITEM_FRIEND = 4)
