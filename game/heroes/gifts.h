#pragma once

#include <functional>

class Character;

// Two players on one screen share purse and loot: the better of their gifts counts. 0: nobody is
// there.
float bestGift(const std::function<float(const Character&)>& gift);

// What helps wherever loot is rolled. In a shared run the host's game does that, and hears of it.
enum class Luck : int { Quality, Drops, Bag };  // in percent, the others as a share of a roll
float luckOf(const Character& hero, Luck kind);
float bestLuck(Luck kind);  // of all who play
