#pragma once

#include <vector>

#include "engine/scene/game.h"
#include "game/combat/forward.h"

// Monsters that hunt the heroes who stand on the present floor, under a hail of arrows. It lasts as
// long as it is refilled before every frame.
class Crowd {
 public:
  static constexpr int monsters = 100, arrows = 100;

  Crowd();
  void refill();  // heals, and replaces what fell or hit
  int hunting() const;

 private:
  engine::Vec2 somewhere();  // in sight of the heroes
  void addMonster(int kind);
  void addArrow();

  std::vector<engine::Vec2> places_;
};

// A catacomb floor on which two heroes stand in such a crowd.
struct CrowdedFloor {
  explicit CrowdedFloor(bool pictures);

  engine::Game game;
  std::optional<Crowd> crowd;
};
