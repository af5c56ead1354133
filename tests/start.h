#pragma once

#include <string>

// Runs the game until the curtain has opened on this scene; false: not within 20 seconds.
bool arrivesAt(const std::string& scene);

// From the start of the program to the first screen, as a new player whose system speaks English.
void startNewGame();
