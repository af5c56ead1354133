#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "game/foundation/constants.h"
#include "tests/play/player/style.h"

class Player;
namespace engine {
class Game;
}

// A run from the fortress on, played by events of the devices alone until the hero dies or
// arrives on a floor.
struct Journey {
  std::uint64_t seed = 1;
  CharacterClasses hero = CharacterClasses::WARRIOR;
  std::string place = {};  // its button on the world map; empty: the catacombs
  bool isNew = false;      // the player has nothing yet but what a new game gives
  Style style = styles::veteran;
  int lastFloor = 5;      // counted on past a boss, who belongs to the floor before him
  double minutes = 30;    // of play, at most
  double patience = 1e9;  // see Player
  bool endsRun = false;   // who is still alive then gives up; the result is read and checked
  bool draws = true;      // off: faster, but the longest frame says less
  std::function<void()> prepare = {};                        // on the hero screen
  std::function<void(const Player&, long frame)> look = {};  // after each frame
  std::function<bool(const Player&)> isDone = {};            // he goes home

  struct End {
    int floor = 0;
    bool died = false;
    double minutes = 0;
    float damage = 0;  // that the hero took
    int kills = 0;
    double longestFrame = 0;  // milliseconds of CPU, but for the first second on a floor
    std::vector<std::string> faults;

    std::string text() const;  // begins with "fault" if there was any
  };
  End play() const;  // in a game of its own
  End play(engine::Game& game) const;
};
