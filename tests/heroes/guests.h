#pragma once

#include <set>
#include <string>

#include "friends_game.h"

// Runs the tables of tests for cards as a guest. Call only within friends_game::playAsGuest.
namespace guests {

enum class Table { Usables, Perks, Weapons, Armour, Rings, Artifacts, Curses, Skills, Companions };

// Runs the rows with these names; empty: all rows.
void check(Table table, const std::set<std::string>& sample = {});

}  // namespace guests
