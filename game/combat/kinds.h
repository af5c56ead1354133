// Small enums that other folders hold without knowing creatures or auras.
#pragma once

#include "engine/core/types/values.h"

// What a creature stands on.
ENUM(FloorSurfaceTypes, Ground = 0, SpiderWeb = 1, Water = 2, Snow = 3, Ice = 4, Ivy = 5, Bones = 6)

ENUM(BloodType, _none = 0, normal = 1, poison = 2, plasma = 3)

// Flags: whom an aura reaches. Allies and enemies are seen from its owner.
ENUM(AuraTargetType, Characters = 1, Allies = 2, Enemies = 4, All = 7, AllAllies = 3,
     AllEnemies = 4)

ENUM(AuraActivationCondition, Always = 0, OnBlock = 1, OnCast = 2, OnLowHealth = 3)
