#pragma once

#include <functional>

class Character;

// Two players on one screen share purse and loot: the better of their gifts counts. 0: nobody is
// there.
float bestGift(const std::function<float(const Character&)>& gift);
