/*
 * Searches a set of walkable cells for the cheapest way with A*. Nodes live in a map, whose
 * elements never move, so the open set and the parent links can point at them. The search ends
 * when the goal is taken from the open set, and the path is then read backwards through the
 * parents.
 */
#include "game/unused/grid_path.h"

#include <algorithm>
#include <map>
#include <tuple>

using engine::Int2;

namespace {

constexpr Int2 Directions[] = {{0, 1}, {1, 0},  {0, -1}, {-1, 0},
                               {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};

}  // namespace

int AStarPathfinder::ManhattanDistance(Int2 a, Int2 b) {
  return std::abs(a.x - b.x) + std::abs(a.y - b.y);
}

std::vector<Int2> AStarPathfinder::ReconstructPath(const Node& node) {
  std::vector<Int2> path;
  for (const Node* step = &node; step; step = step->Parent) path.push_back(step->Position);
  std::ranges::reverse(path);
  return path;
}

std::vector<Int2> AStarPathfinder::FindPath(Int2 start, Int2 goal,
                                            const std::set<Int2>& walkableTiles) {
  const auto isCloser = [](const Node* a, const Node* b) {
    // The position breaks ties. Without it the set would treat two cells of equal cost as one and
    // drop the second.
    return std::tuple(a->F(), a->H, a->Position) < std::tuple(b->F(), b->H, b->Position);
  };
  std::map<Int2, Node> nodes{{start, {start, nullptr, 0, ManhattanDistance(start, goal)}}};
  std::set<const Node*, decltype(isCloser)> open({&nodes[start]}, isCloser);
  std::set<Int2> closed;
  while (!open.empty()) {
    const Node& node = **open.begin();
    open.erase(open.begin());
    closed.insert(node.Position);
    if (node.Position == goal) return ReconstructPath(node);
    for (Int2 step : Directions) {
      const Int2 cell = node.Position + step;
      if (!walkableTiles.contains(cell) || closed.contains(cell)) continue;
      const int cost = node.G + (step.x != 0 && step.y != 0 ? 14 : 10);
      const auto [found, isNew] = nodes.try_emplace(cell);
      Node& next = found->second;
      if (!isNew && cost >= next.G) continue;
      // The set is sorted by the node's values, so the node must leave it before they change.
      if (!isNew) open.erase(&next);
      next = {cell, &node, cost, ManhattanDistance(cell, goal)};
      open.insert(&next);
    }
  }
  return {};
}
