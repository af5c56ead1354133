#pragma once

#include <string>
#include <vector>

#include "game/foundation/constants.h"

// What a player does between two raids, by the operations of the windows' buttons.
namespace errands {

// In the fortress: whatever he can pay, his first wishes before the cheapest. With the prices. As
// long as his hero is not there he buys nothing else.
std::vector<std::string> build(CharacterClasses hero = CharacterClasses::WARRIOR);

bool hasFirstWishes();
const char* houseOf(CharacterClasses hero);  // its key

// On the hero screen: points for whatever costs fewest, better gear, then potions.
void equip(CharacterClasses hero);

// The button of an item in the shop of the hero screen.
std::string wareOf(const std::string& item);

}  // namespace errands
