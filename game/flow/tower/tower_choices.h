#pragma once

#include <algorithm>
#include <iterator>

#include "game/foundation/keys/progress.h"
#include "game/foundation/prefs.h"

// The choices in the lists of the tower's window.
namespace tower {

struct Size {
  int least, most;  // number of floors in one place
};
inline constexpr Size sizes[] = {{1, 3}, {1, 5}, {1, 7}, {3, 5}, {3, 7}, {1, 1},  {2, 2},
                                 {3, 3}, {4, 4}, {5, 5}, {7, 7}, {8, 8}, {10, 10}};
inline Size sizeOf(int stored) {
  return stored >= 0 && stored < int(std::size(sizes)) ? sizes[stored] : Size{3, 3};
}

struct Start {
  int floor;
  int cleared;  // number of floors that count as cleared
  int bosses;   // number of bosses that count as met, which determines the next boss's level
};
inline constexpr Start starts[] = {{1, 0, 0},    {5, 5, 2},    {10, 10, 6},
                                   {25, 25, 11}, {50, 50, 17}, {100, 100, 35}};
inline Start startOf(int stored) {
  return stored > 0 && stored < int(std::size(starts)) ? starts[stored] : starts[0];
}

inline bool isReached(int floor) {
  return floor <= 1 || FileBasedPrefs::GetInt(keys::obsidianTowerEndless) >= floor;
}

}  // namespace tower
