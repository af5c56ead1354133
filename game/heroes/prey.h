#pragma once

#include <string>

class Character;

// A hunter marks kinds of creatures in the bestiary; a perk adds those that today's quests want.
bool isPrey(const std::string& creatureID, const Character& hero);
