#pragma once

#include <string>

#include "game/monsters/forward.h"

enum class MobUppers : int;

std::string fullName(MobUppers affix, const Mob& mob);  // "Ghostly Rat", "Rato espectral"
std::string titleOf(MobUppers affix, const Mob& mob);   // "Ghostly", "Vampire"
