#pragma once

#include <set>
#include <string>

#include "friends_game.h"

// The tables of what cards promise, asked of a guest. Only within friends_game::playAsGuest.
namespace guests {

enum class Table { Usables, Perks, Weapons, Armour, Rings, Artifacts, Curses, Skills, Companions };

// All rows, or only those with these names.
void check(Table table, const std::set<std::string>& sample = {});

}  // namespace guests
