#pragma once

#include <vector>

#include "engine/scene/game.h"
#include "game/combat/forward.h"

// A catacomb floor on which two heroes stand among a hundred monsters that hunt them, under a hail
// of a hundred arrows. It lasts as long as it is refilled before every frame.
class Crowd {
 public:
  static constexpr int monsters = 100, arrows = 100;

  explicit Crowd(bool pictures);
  void refill();  // heals, and replaces what fell or hit
  int hunting() const;

  engine::Game game;

 private:
  engine::Vec2 somewhere();  // in sight of the heroes
  void addMonster(int kind);
  void addArrow();

  std::vector<engine::Vec2> places_;
};
