#pragma once

#include <set>
#include <vector>

#include "engine/core/types/values.h"

// Creatures find their ways in engine/physics/path_grid.cpp. The cheapest way over cells,
// straight or diagonal, also past blocked corners.
class AStarPathfinder {
 public:
  // From start to goal, both included; empty: there is none. The start need not be walkable.
  static std::vector<engine::Int2> FindPath(engine::Int2 start, engine::Int2 goal,
                                            const std::set<engine::Int2>& walkableTiles);
  static int ManhattanDistance(engine::Int2 a, engine::Int2 b);

 private:
  struct Node {
    engine::Int2 Position;
    const Node* Parent = nullptr;
    int G = 0;  // cost from the start
    int H = 0;  // least cells to the goal

    int F() const { return G + H; }
  };

  static std::vector<engine::Int2> ReconstructPath(const Node& node);
};
