// Small enums for other folders, which then need not include creatures or auras.
#pragma once

#include "engine/core/types/values.h"

// The surface on which a creature stands.
ENUM(FloorSurfaceTypes, Ground = 0, SpiderWeb = 1, Water = 2, Snow = 3, Ice = 4, Ivy = 5, Bones = 6)

ENUM(BloodType, _none = 0, normal = 1, poison = 2, plasma = 3)

// Flags for the creatures that an aura affects, from its owner's point of view.
ENUM(AuraTargetType, Characters = 1, Allies = 2, Enemies = 4, All = 7, AllAllies = 3,
     AllEnemies = 4)

ENUM(AuraActivationCondition, Always = 0, OnBlock = 1, OnCast = 2, OnLowHealth = 3)
