// Kinds of places, screens and input that the run controller tells apart.
#pragma once

#include "engine/core/types/values.h"

ENUM(LocationTypes, generatedDungeon = 0, generatedSurfaceLocation = 1, generatedSublocation = 2,
     staticLocation = 3, staticDungeon = 4, staticSurfaceLocation = 5, bossArena = 6)

ENUM(InputTypes, STICK = 0, ARROWS = 1, GAMEPAD = 2, PC = 3, _ALL = 4)

// How the entries of a guaranteed-loot list are picked.
ENUM(GuaranteedLootPickMode, DropAll = 0, RandomCount = 1, FixedRandomCount = 2)

// The sides of a generated room: towards smaller x, larger y, larger x, smaller y.
ENUM(RoomSides, w = 0, n = 1, e = 2, s = 3)
