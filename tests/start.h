#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/foundation/constants.h"

// Runs the game until this scene is shown, for up to 20 seconds. Returns whether it is. Fails the
// test if a missing scene was replaced with another one.
bool arrivesAt(const std::string& scene);

// Returns the log's message about a scene that was not found, or an empty text.
std::string missingScene();

// Goes from the start of the program to the fortress, as a new English-speaking player who has
// finished the first dungeon. The first tutorial is skipped or about to start.
void startNewGame(bool hearsLessons = false);
// Marks the tutorials of the fortress and the hero screen as finished.
void skipLessons();

// The hero and the destination of a run.
struct Raid {
  CharacterClasses hero = CharacterClasses::WARRIOR;
  std::optional<CharacterClasses> second = {};  // with a gamepad
  std::string place = {};              // its button on the world map; empty: the preselected one
  std::function<void()> prepare = {};  // called on the hero screen
};
// Starts a run from the fortress, by mouse only.
void beginRaid(const Raid& raid = {});

// Stores what a player has after some weeks: all classes, useful buildings, and weapons.
void storeProgress();

// Adds the values of a store that was saved as JSON.
void storeValuesOf(const char* file);
