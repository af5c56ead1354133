#pragma once

#include <set>
#include <string>

// The game's own keys. The names of items are keys in the same store.
extern std::set<std::string> storedKeys;

// Reports items whose names cannot be used as keys.
void checkItems();
