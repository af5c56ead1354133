#pragma once

#include <set>
#include <string>

// The game's own keys. An item's name is a key in the same store.
extern std::set<std::string> storedKeys;

// Reports items whose names are unfit for keys.
void checkItems();
