#pragma once

class Character;
class Mob;

// A hunter marks kinds of creatures in the bestiary; a perk adds those that today's quests want.
bool isPrey(const Mob& monster, const Character& hero);
