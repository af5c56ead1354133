#pragma once

class Character;
class Mob;

// Hunters choose their prey in the bestiary. A perk adds the targets of today's quests.
bool isPrey(const Mob& monster, const Character& hero);
