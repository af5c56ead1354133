#pragma once

#include <string>
#include <vector>

#include "game/foundation/constants.h"

// What a player does between two runs, using the functions of the windows' buttons.
namespace errands {

// In the fortress: buys everything affordable, and what players want first before the cheapest.
// Until his hero is available, he buys nothing else. Returns the names with their prices.
std::vector<std::string> build(CharacterClasses hero = CharacterClasses::WARRIOR);

bool hasFirstWishes();
const char* houseOf(CharacterClasses hero);  // the building's key

// On the hero screen: spends points on what costs least, then buys better equipment and potions.
void equip(CharacterClasses hero);

// The button of an item in the hero screen's shop.
std::string wareOf(const std::string& item);

}  // namespace errands
