#pragma once

#include <cstdlib>

// As much of a study as `./test --long` has time for; all of it with FULL=1 before that.
inline int amount(int usual, int full) { return std::getenv("FULL") ? full : usual; }
