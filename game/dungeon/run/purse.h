#pragma once

#include <limits>

// The gold of a run; gems are GameManager's. In a shared run nothing changes while nobody sits
// before the screen.
namespace purse {

// Found: his bonuses add to it, up to the most, and each friend gets as much. What he got in the
// end.
int earn(int coins, int most = std::numeric_limits<int>::max());
void receive(int coins);  // sold, given, or a friend's find: his alone, and no bonus
void spend(int coins);
bool earnGathered();  // by a machine of the fortress, on the floors before; false: nothing

// The second player's bar, which is full, is shown after the first one's.
bool isPerkToCome();

}  // namespace purse
