#pragma once

#include <cstdlib>

// Returns how much a long test covers: `usual`, or `full` if the environment variable FULL is set.
inline int amount(int usual, int full) { return std::getenv("FULL") ? full : usual; }
