#pragma once

#include <memory>
#include <optional>
#include <set>
#include <vector>

#include "engine/core/types/values.h"
#include "game/dungeon/floor/grid.h"

// Finds the cheapest path over cells, straight or diagonal, even past blocked corners. Replaced by
// engine/physics/path_grid.cpp.
class AStarPathfinder {
 public:
  // Returns the cells from start to goal, including both, or an empty list if there is no path. The
  // start does not have to be walkable.
  static std::vector<engine::Int2> FindPath(engine::Int2 start, engine::Int2 goal,
                                            const std::set<engine::Int2>& walkableTiles);
  static int ManhattanDistance(engine::Int2 a, engine::Int2 b);

 private:
  struct Node {
    engine::Int2 Position;
    const Node* Parent = nullptr;
    int G = 0;  // cost from the start: 10 per straight step, 14 per diagonal one
    int H = 0;  // Manhattan distance to the goal, in cells

    int F() const { return G + H; }
  };

  static std::vector<engine::Int2> ReconstructPath(const Node& node);
};

// A step of a path that PathFinding is searching.
struct PathNode {
  engine::Vec2 position;
  float G = 0;  // steps from the start
  float H = 0;  // estimate to the target
  std::shared_ptr<PathNode> parent;

  float F() const { return G + H; }
  std::vector<engine::Vec2> GetPathForNode() const;
};

// Replaced by engine/physics/path_grid.cpp.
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
