#pragma once

#include <limits>

// The gold of a run. Gems are in GameManager. In a shared run, nothing changes while the player is
// away.
namespace purse {

// For coins that were found. Bonuses are added, up to `most` coins in total, and all friends get
// the same. Returns the sum gained.
int earn(int coins, int most = std::numeric_limits<int>::max());
void receive(int coins);  // for sales, gifts and friends' finds: no bonus, and not shared
void spend(int coins);
bool collectMachineLoot();  // pays for loot that a fortress machine gathered; false: none

// Whether the second player's bar is full, but not shown yet.
bool hasPendingPerk();

}  // namespace purse
