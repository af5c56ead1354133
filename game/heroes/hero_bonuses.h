#pragma once

#include <functional>

class Character;

// Two players on one screen share gold and loot, so the better bonus counts. 0 without heroes.
float bestBonus(const std::function<float(const Character&)>& gift);

// Bonuses for random loot. In a shared run, the host's game needs them for its rolls.
enum class Luck : int { Quality, Drops, Bag };  // Quality in percent, others as a share of a roll
float luckOf(const Character& hero, Luck kind);
float bestLuck(Luck kind);  // the best of all players
