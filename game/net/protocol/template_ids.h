#pragma once

#include <string>
#include <vector>

// Templates whose copies travel as a number, which is their place here, counted from 1. So nothing
// is ever moved or removed, though some of them are still to be made; all others travel by name.
const std::vector<std::string>& netPrefabs();
