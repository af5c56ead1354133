// The prices of skill levels, and their maximum.
#pragma once

#include "game/heroes/forward.h"

class SkillHolder;

// Returns the price in points. During a run, it is higher outside the camp, by less with a certain
// perk. `hero` may be null.
int skillPrice(const SkillHolder& holder, const Character* hero);
// maxLvl: level of the class's building.
bool isBelowCap(const SkillHolder& holder, int maxLvl);
// Returns false if it is impossible or too expensive.
bool buySkillLevel(SkillHolder& holder, Character& hero);
