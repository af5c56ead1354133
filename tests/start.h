#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/foundation/constants.h"

// Runs the game until the curtain has opened on this scene; false: not within 20 seconds. Fails
// where the game had to take another scene in place of one that is missing.
bool arrivesAt(const std::string& scene);

// What the log says of a scene that was asked for and is not there; else nothing.
std::string missingScene();

// From the start of the program to the fortress, as a new player whose system speaks English and
// who has left the first dungeon behind. He needs no lessons, or hears the first one now.
void startNewGame(bool hearsLessons = false);
// The tutorials of fortress and hero screen are over. For tests that are about something else.
void skipLessons();

// Who goes down, and where.
struct Raid {
  CharacterClasses hero = CharacterClasses::WARRIOR;
  std::optional<CharacterClasses> second = {};  // of a player with a gamepad
  std::string place = {};  // its button on the world map; empty: the one that is chosen there
  std::function<void()> prepare = {};  // what he does on the hero screen
};
// From the fortress over the hero screen and the world map, by the mouse alone.
void beginRaid(const Raid& raid = {});

// What a player has after some weeks: all classes, the buildings that a run needs, and arms. For
// tests that are about something else.
void storeProgress();

// The values of a store that was written down as JSON.
void storeValuesOf(const char* file);
