#pragma once

#include <string>

#include "engine/scene/game.h"
#include "tests/play/player/hands.h"

class Character;

// What the hero does instead of fighting back.
enum class Prey { Stands, WalksAway, PressesAgainstIt };

// A hall with an invulnerable hero, and one monster at a time.
class PreyHall {
 public:
  PreyHall();

  // Returns the longest time, in seconds, for which the monster left the hero alone after he had
  // shot it. For monsters that die in their own attack, the time ends with that.
  double longestPeace(const std::string& monster, Prey prey, double seconds);

 private:
  engine::Game game_{{.content = "content", .baked = "baked", .headless = true, .seed = 1}};
  engine::Ref<Character> hero_;
  Hands hands_;
};
