#pragma once

#include <vector>

#include "engine/scene/game.h"
#include "game/combat/forward.h"

// Monsters that hunt the heroes on the current floor, and many arrows. refill() replaces losses.
class Crowd {
 public:
  static constexpr int monsters = 100, arrows = 100;

  Crowd();
  void refill();  // heals them, and replaces dead monsters and arrows that have hit
  int hunting() const;

 private:
  engine::Vec2 somewhere();  // near the heroes
  void addMonster(int kind);
  void addArrow();

  std::vector<engine::Vec2> places_;
};

// A floor of the catacombs with two heroes in such a crowd.
struct CrowdedFloor {
  explicit CrowdedFloor(bool pictures);

  engine::Game game;
  std::optional<Crowd> crowd;
};
