// What a level of a skill costs, and how far a hero may raise it.
#pragma once

#include "game/heroes/forward.h"

class SkillHolder;

// In level points. Away from a camp it is dearer, by less for a hero with the perk; he may be none.
int skillPrice(const SkillHolder& holder, const Character* hero);
// maxLvl: the level of his class's building.
bool isBelowCap(const SkillHolder& holder, int maxLvl);
// False: it cannot be bought, or he has too few points.
bool buySkillLevel(SkillHolder& holder, Character& hero);
