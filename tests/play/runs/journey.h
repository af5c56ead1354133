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

// A run that starts in the fortress and is played by input events only, until the hero dies or
// arrives on `lastFloor`.
struct Journey {
  std::uint64_t seed = 1;
  CharacterClasses hero = CharacterClasses::WARRIOR;
  std::string place = {};  // its button on the world map; empty: the catacombs
  bool isNew = false;      // the player only has what a new game gives
  Style style = styles::veteran;
  int lastFloor = 5;                   // a boss's place counts as the floor before it
  double minutes = 30;                 // of game time, at most
  double patience = 1e9;               // see Player
  bool endsRun = false;                // survivors give up at the end, and the result is checked
  bool draws = true;                   // false: faster, but longestFrame says less
  std::function<void()> prepare = {};  // called on the hero screen
  std::function<void(const Player&, long frame)> look = {};  // called after each frame
  std::function<bool(const Player&)> isDone = {};            // true: the hero goes home

  struct End {
    int floor = 0;
    bool died = false;
    double minutes = 0;
    float damage = 0;  // damage to the hero
    int kills = 0;
    double longestFrame = 0;  // milliseconds of CPU time, without the first second on each floor
    std::vector<std::string> faults;

    std::string text() const;  // starts with "fault" if there was any
  };
  End play() const;  // in a game of its own
  End play(engine::Game& game) const;
};
