#pragma once

#include <string>

#include "game/ui/kit/display.h"

class GameManager;

// What the run controller's screens say and hear.
namespace display {

std::string floorTitle(const GameManager& run, bool quiet);  // quiet: "lv.3", not "Lv.3"
void describePause(GameManager& run);    // where it was opened, and how far he has come
void readMenuButtons(GameManager& run);  // as the screen state wants
void clickSound(const GameManager& run);
void putSettingsAway(GameManager& run);                // closes all pages and questions in them
bool tellOfLostGamepad(GameManager& run, int player);  // pauses if possible; false: try again later
void tellOfFoundGamepad(GameManager& run, int player);
// With two players, makes a window react only to the one who opened it.
void reserveWindows(GameManager& run);

}  // namespace display
