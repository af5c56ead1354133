#pragma once

#include <string>
#include <vector>

#include "game/foundation/constants.h"

// What a player does between two raids, by the operations of the windows' buttons.
namespace errands {

// In the fortress: whatever he can pay, his first wishes before the cheapest. With the prices.
std::vector<std::string> build();

bool hasFirstWishes();

// On the hero screen: points for whatever costs fewest, better gear, then potions.
void equip(CharacterClasses hero);

}  // namespace errands
