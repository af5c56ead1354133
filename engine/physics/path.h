#pragma once

#include "engine/core/component.h"

namespace engine {

// Shows where creatures can walk: a grid of nodes at integer coordinates, one cell apart.
class PathGrid : public Component {
 public:
  static Ref<PathGrid> Instance;

  LayerMask obstacles;     // solid colliders on these layers block nodes
  float clearance = 0.4f;  // cells around a node that must be free

  void resize(Vec2 centre, Int2 size);  // in nodes, all walkable until a scan
  // Find out which nodes are blocked.
  void scan();
  void scan(Rect box);       // now
  void scanLater(Rect box);  // at the end of the frame
  void finishScans();        // does now what scanLater put off
  void setWalkable(Int2 node, bool walkable);
  bool isWalkable(Int2 node) const { return contains(node) && !closed_[index(node)]; }
  bool contains(Int2 node) const;
  Int2 corner() const { return corner_; }  // the node with the smallest coordinates
  Int2 nearestWalkable(Vec2 position) const;
  // Returns waypoints from near a to near b, without unnecessary ones; empty if there is no path.
  std::vector<Vec2> find(Vec2 a, Vec2 b, float radius = 0.3f) const;
  bool connected(Vec2 a, Vec2 b) const;  // fast, since it does not search
  // Returns the goal or, if it cannot be reached, the reachable node nearest to it.
  Vec2 reachable(Vec2 from, Vec2 goal) const;
  // Whether a creature can walk straight from a to b.
  bool isClear(Vec2 a, Vec2 b, float radius = 0.3f) const;
  std::uint32_t version() const { return version_; }  // increases with every change
  int visitedNodes() const { return effort_; }        // nodes visited by the last search

  void created() override;

 private:
  friend struct PathSearch;
  std::size_t index(Int2 node) const {
    return std::size_t((node.y - corner_.y + 1) * (size_.x + 2) + node.x - corner_.x + 1);
  }
  Int2 node(std::size_t index) const;
  Int2 startNode(Vec2 position) const;
  template <class Test>
  Int2 nearest(Vec2 position, Test test) const;
  const std::vector<int>& regions() const;
  bool isFree(Vec2 a, Vec2 b) const;
  void changed();

  Int2 corner_, size_;
  std::vector<std::uint8_t> closed_;  // by rows, bottom first, with a closed border
  std::vector<Rect> later_;
  std::uint32_t version_ = 0;
  mutable std::vector<int> regions_;  // by node; nodes with the same number are connected
  mutable int effort_ = 0;
};

// Walks its object along a path on the grid. Only other code changes `canMove`, `canTurn` and
// `canSearch`.
class PathAgent : public Component {
 public:
  bool canMove = true, canTurn = true, canSearch = true;
  float maxSpeed = 1;        // cells a second
  float turningSpeed = 360;  // degrees a second
  float radius = 0.4f;       // distance from corners
  float endDistance = 0.2f;  // cells from the goal at which it stops
  float slowdownDistance = 0.6f;
  float repathSeconds = 0.5f;
  bool stayInGrid = false;

  Vec2 destination() const { return destination_; }
  void destination(Vec2 goal);  // infinite: no goal
  Vec2 velocity() const { return velocity_; }
  bool hasPath() const { return !path_.empty(); }
  const std::vector<Vec2>& path() const { return path_; }
  bool reachedEnd() const;
  float remainingDistance() const;  // infinite without a path
  void clearPath();
  void searchNow();  // in the next physics step

  void disabled() override;

 private:
  friend struct Walking;
  bool hasGoal() const;
  bool wantsSearch(double now) const;
  void search(const PathGrid& grid, double now);
  void dropPathAfterLeap();
  void follow(const PathGrid& grid);
  void walk(const PathGrid& grid, float delta);
  void move(Vec2 velocity, float delta);

  Vec2 destination_{infinity, infinity}, velocity_, last_;
  std::vector<Vec2> path_;
  std::size_t next_ = 0;
  double searchedAt_ = -1;
  std::uint32_t gridVersion_ = 0;
  bool lost_ = true;  // needs a new path
};

}  // namespace engine
