#pragma once

#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "engine/core/types/values.h"
#include "game/dungeon/floor/grid.h"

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

// A step of a searched path.
struct PathNode {
  engine::Vec2 position;
  float G = 0;  // steps from the start
  float H = 0;  // estimate to the target
  std::shared_ptr<PathNode> parent;

  float F() const { return G + H; }
  std::vector<engine::Vec2> GetPathForNode() const;
};

// Creatures find their ways in engine/physics/path_grid.cpp.
class PathFinding {
 public:
  static std::optional<std::vector<engine::Vec2>> FindPath(const Grid<bool>& field,
                                                           engine::Vec2 startPoint,
                                                           engine::Vec2 targetPoint,
                                                           bool limited = false,
                                                           bool debug = false);
  static std::vector<std::shared_ptr<PathNode>> GetNeighbours(const std::shared_ptr<PathNode>& node,
                                                              engine::Vec2 target,
                                                              const Grid<bool>& field);
  static int GetDistance(engine::Vec2 from, engine::Vec2 to);
  static engine::Vec2 GetLastTargetPosition(const Grid<bool>& field, engine::Vec2 targetPoint);
};
