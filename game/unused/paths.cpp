/*
 * Holds two separate grid searches. AStarPathfinder takes a set of walkable cells and keeps its
 * open nodes sorted by cost. PathFinding takes a grid of flags, scans plain vectors for the best
 * node, and answers with just start and target when the way is far or the search grows long. Both
 * link each node to its parent and reverse that chain at the end. GetLastTargetPosition alone
 * keeps a value between calls.
 */
#include "game/unused/paths.h"

#include <algorithm>
#include <map>
#include <tuple>

using engine::Int2;
using engine::Vec2;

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
    // Equal totals go to the cell nearer the goal, then to the smaller position. The position also
    // keeps different cells from counting as duplicates in the set.
    return std::tuple(a->F(), a->H, a->Position) < std::tuple(b->F(), b->H, b->Position);
  };
  // The open set and the parent links hold pointers into this map, which stay valid while it
  // grows.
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
      // A closed cell is final: a step costs 10 or 14 but lowers H by at most 2, so no cheaper way
      // to it can turn up later.
      if (!walkableTiles.contains(cell) || closed.contains(cell)) continue;
      // A diagonal step costs 14 and the two straight steps that it replaces cost 20, so the
      // diagonal wins where it is open.
      const int cost = node.G + (step.x != 0 && step.y != 0 ? 14 : 10);
      const auto [found, isNew] = nodes.try_emplace(cell);
      Node& next = found->second;
      if (!isNew && cost >= next.G) continue;
      // The node has to leave the set before its values change, since the set finds it by them.
      if (!isNew) open.erase(&next);
      next = {cell, &node, cost, ManhattanDistance(cell, goal)};
      open.insert(&next);
    }
  }
  return {};
}

namespace {

constexpr std::size_t mostClosed = 50;
constexpr float farthestSquared = 80;

Vec2 rounded(Vec2 p) { return Int2{engine::toIntNearest(p.x), engine::toIntNearest(p.y)}; }

using Nodes = std::vector<std::shared_ptr<PathNode>>;

auto at(const Nodes& nodes, Vec2 position) {
  return std::ranges::find_if(nodes, [&](const auto& node) { return node->position == position; });
}

}  // namespace

std::vector<Vec2> PathNode::GetPathForNode() const {
  std::vector<Vec2> path;
  for (const PathNode* node = this; node; node = node->parent.get()) path.push_back(node->position);
  std::ranges::reverse(path);
  return path;
}

std::optional<std::vector<Vec2>> PathFinding::FindPath(const Grid<bool>& field, Vec2 startPoint,
                                                       Vec2 targetPoint, bool, bool) {
  const Vec2 start = rounded(startPoint), target = rounded(targetPoint);
  // An offset of (8, 4) gives exactly 80 and is still searched, while (9, 0) gives 81 and is not.
  const bool isFar = (target - start).squaredLength() > farthestSquared;
  Nodes closed, opened{std::make_shared<PathNode>()};
  opened[0]->position = start;
  opened[0]->H = float(GetDistance(start, target));
  while (!opened.empty()) {
    const auto best = std::ranges::min_element(opened, {}, [](const auto& n) { return n->F(); });
    const auto current = *best;
    if (current->position == target) return current->GetPathForNode();
    opened.erase(best);
    closed.push_back(current);
    // The pair is a straight line that ignores walls. A far target gets it after the first node, a
    // near one when the 51st node is closed. An empty optional means that the open nodes ran out
    // before that.
    if (closed.size() > mostClosed || isFar) return std::vector{start, target};
    for (const auto& neighbour : GetNeighbours(current, target, field)) {
      if (at(closed, neighbour->position) != closed.end()) continue;
      const auto known = at(opened, neighbour->position);
      if (known == opened.end()) {
        opened.push_back(neighbour);
      } else if ((*known)->G > neighbour->G) {
        (*known)->parent = current;
        (*known)->G = neighbour->G;
      }
    }
  }
  return {};
}

Nodes PathFinding::GetNeighbours(const std::shared_ptr<PathNode>& node, Vec2 target,
                                 const Grid<bool>& field) {
  constexpr Int2 ways[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, -1}, {-1, 1}, {1, -1}};
  const int x = int(node->position.x), y = int(node->position.y);
  bool atWall = false;
  // Looks for a blocked cell in the node's own cell and those around it. Cells outside the field
  // do not count as walls, and indices below 1 are not looked at.
  for (int i = std::max(x - 1, 1); i <= x + 1; ++i)
    for (int j = std::max(y - 1, 1); j <= y + 1; ++j)
      atWall |= field.contains(i, j) && !field(i, j);
  Nodes found;
  // The four straight ways come first in `ways`, so a node beside a wall gets only those and
  // cannot cut a corner.
  for (Int2 way : std::span(ways, atWall ? 4 : 8)) {
    const Int2 cell = Int2{x, y} + way;
    if (!field.contains(cell.x, cell.y) || !field(cell.x, cell.y)) continue;
    auto next = std::make_shared<PathNode>();
    next->position = cell;
    next->G = node->G + 1;
    next->H = float(GetDistance(cell, target));
    next->parent = node;
    found.push_back(std::move(next));
  }
  return found;
}

int PathFinding::GetDistance(Vec2 from, Vec2 to) {
  // From (1, 1) to (4, 3) this is 5. FindPath passes whole cells, so nothing is cut off there.
  return engine::toIntTowardZero(std::abs(to.x - from.x) + std::abs(to.y - from.y));
}

Vec2 PathFinding::GetLastTargetPosition(const Grid<bool>& field, Vec2 targetPoint) {
  static Vec2 oldPosition;
  const Vec2 cell = rounded(targetPoint);
  // A target in a wall or outside the field leaves the stored cell alone, so the answer is the
  // last open one from any earlier call.
  if (field.contains(int(cell.x), int(cell.y)) && field(int(cell.x), int(cell.y)))
    oldPosition = cell;
  return oldPosition;
}
