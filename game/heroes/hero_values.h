// The values used in fights, without random parts, so that screens can show the same numbers.
#pragma once

#include "game/combat/damage.h"
#include "game/heroes/forward.h"

class Creature;

// Returns the level shown to players, at least 1. A hero's `lvl` only counts unspent levels.
int shownLevel(const Creature& creature);
// Returns the experience that remains after spending points. With fewer free points, the next level
// needs less, but must not come at once.
float keptExperience(float experience, int freePoints);
void bankExperience(Character& hero);           // at once, without animation
DamageStruct ownDamage(const Character& hero);  // average, without weapons
// Returns the damage with weapons and elements. luck: 0 for the weakest hit, 1 for the strongest.
DamageStruct blowDamage(const Character& hero, float luck = 0.5f);
ArmorStruct armourAgainstHits(const Character& hero);
// The change in speed due to armour, items, perks and agility, in percent.
float addedSpeed(Character& hero);
// Returns the speed in percent, on normal ground and without using a skill.
float pace(Character& hero);
