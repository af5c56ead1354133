#pragma once

#include "game/dungeon/forward.h"

class Floor;
struct Dung;

// Saves what each cell was and is, and which tiles it has. These cannot be calculated again, since
// they depend on chance, rooms, digging heroes and objects in pools.
void saveCells(const Generation& generator, Dung& record);
void restoreCells(Floor& floor, const Dung& record);  // after the floor has been laid out
void restoreGround(Generation& generator, const Dung& record);
