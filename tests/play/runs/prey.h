#pragma once

#include <string>

#include "engine/scene/game.h"
#include "tests/play/player/hands.h"

class Character;

// Somebody who does not fight back.
enum class Prey { Stands, WalksAway, PressesAgainstIt };

// A hall with a hero who bears everything, and one monster at a time.
class PreyHall {
 public:
  PreyHall();

  // Seconds: the longest time that it left him alone, after he had struck it from afar. What dies
  // of its own blow has done enough.
  double longestPeace(const std::string& monster, Prey prey, double seconds);

 private:
  engine::Game game_{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  engine::Ref<Character> hero_;
  Hands hands_;
};
