#pragma once

#include <vector>

// The classes chosen by the players on this screen, as the numbers used in keys of the store.
int classOfPlayer(int player);
std::vector<int> localClasses();  // of all local players

// On a split screen, the first player's hero leads: the map and its floors, the level of bosses,
// the statistics and the companion from the camp are theirs.
int classOfLeader();

// New players choose one of the first classes, which is then the only one available, for free.
constexpr int firstClasses = 3;
void startWithClass(int heroClass);

// In online games, there is only one player per screen.
constexpr int onlyPlayer = 0;
