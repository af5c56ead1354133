#pragma once

#include "game/dungeon/forward.h"

class Floor;
struct Dung;

// What each cell of a floor is and was, and what lies there, however it came: chance has painted
// it, rooms have cleared some of it, heroes have dug, and pools are dry where something stood.
void saveCells(const Generation& generator, Dung& record);
void restoreCells(Floor& floor, const Dung& record);  // whose floor is laid already
void restoreGround(Generation& generator, const Dung& record);
