// What a fight reckons with, without its dice: so that screens show the very same numbers.
#pragma once

#include "game/combat/damage.h"
#include "game/heroes/forward.h"

class Creature;

// A hero's lvl is what he has not spent yet. At least 1 for him: a new one has none stored.
int shownLevel(const Creature& creature);
// What he keeps of it when he has spent points: with fewer free ones the next level comes sooner,
// but not at once.
float keptExperience(float experience, int freePoints);
void bankExperience(Character& hero);  // at once and in silence, for his bar fills no further
DamageStruct ownDamage(const Character& hero);  // without weapons, on average
// With weapons and elements. luck: 0 is the weakest blow, 1 the strongest.
DamageStruct blowDamage(const Character& hero, float luck = 0.5f);
ArmorStruct armourAgainstHits(const Character& hero);
// What armour, items, perks and agility add to his pace, in percent.
float addedSpeed(Character& hero);
// In percent, on plain ground and with no skill in use.
float pace(Character& hero);
