#pragma once

#include <string>

#include "game/ui/kit/display.h"

class GameManager;

// Texts and input of the run controller's screens.
namespace display {

std::string floorTitle(const GameManager& run, bool quiet);  // quiet: "lv.3", not "Lv.3"
void describePause(GameManager& run);    // writes the location and the player's progress
void readMenuButtons(GameManager& run);  // handles the buttons for the current screen
void clickSound(const GameManager& run);
void putSettingsAway(GameManager& run);                // closes all pages and questions in them
bool tellOfLostGamepad(GameManager& run, int player);  // pauses if possible; false: try again later
void tellOfFoundGamepad(GameManager& run, int player);
// With two players on one screen, makes a window react only to the one who opened it.
void reserveWindows(GameManager& run);

}  // namespace display
