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
void putSettingsAway(GameManager& run);                // with every page and question of theirs
bool tellOfLostGamepad(GameManager& run, int player);  // in a pause, if one is possible
void tellOfFoundGamepad(GameManager& run, int player);
// With two on one screen, a window hears only whoever has opened it.
void reserveWindows(GameManager& run);

}  // namespace display
