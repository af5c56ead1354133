#pragma once

#include "engine/core/component.h"

namespace engine {

// Where creatures can walk: nodes on whole coordinates, one cell apart.
class PathGrid : public Component {
 public:
  static Ref<PathGrid> Instance;

  LayerMask obstacles;     // solid colliders on these layers close the nodes that they cover
  float clearance = 0.4f;  // cells round a node that must be free

  void resize(Vec2 centre, Int2 size);  // nodes; all walkable until a scan
  void scan();
  void scan(Rect box);       // now
  void scanLater(Rect box);  // at the end of the frame
  void finishScans();        // those for later, now
  void setWalkable(Int2 node, bool walkable);
  bool isWalkable(Int2 node) const { return contains(node) && !closed_[index(node)]; }
  bool contains(Int2 node) const;
  Int2 corner() const { return corner_; }  // the node with the smallest coordinates
  Int2 nearestWalkable(Vec2 position) const;
  // Way points from near a to near b; empty: no way. Straight stretches are merged.
  std::vector<Vec2> find(Vec2 a, Vec2 b, float radius = 0.3f) const;
  bool connected(Vec2 a, Vec2 b) const;  // quick: no search
  // The goal, or the node nearest to it that can be reached.
  Vec2 reachable(Vec2 from, Vec2 goal) const;
  // A creature can walk straight from a to b.
  bool isClear(Vec2 a, Vec2 b, float radius = 0.3f) const;
  std::uint32_t version() const { return version_; }  // grows with every change
  int lastEffort() const { return effort_; }          // nodes that the last search looked at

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
  std::vector<std::uint8_t> closed_;  // rows from below, with a closed frame round them
  std::vector<Rect> later_;
  std::uint32_t version_ = 0;
  mutable std::vector<int> regions_;  // by node: nodes of one number can reach each other
  mutable int effort_ = 0;
};

// Walks its object along a path of the grid. Switches that it never changes itself: canMove,
// canTurn.
class PathAgent : public Component {
 public:
  bool canMove = true, canTurn = true, canSearch = true;
  float maxSpeed = 1;        // cells a second
  float turningSpeed = 360;  // degrees a second
  float radius = 0.4f;       // how far it keeps from corners
  float endDistance = 0.2f;  // near enough
  float slowdownDistance = 0.6f;
  float repathSeconds = 0.5f;
  bool stayInGrid = false;

  Vec2 destination() const { return destination_; }
  void destination(Vec2 goal);  // infinite: none
  Vec2 velocity() const { return velocity_; }
  bool hasPath() const { return !path_.empty(); }
  const std::vector<Vec2>& path() const { return path_; }
  bool reachedEnd() const;
  float remainingDistance() const;  // infinite without a path
  void clearPath();
  void searchNow();  // in the next step

  void disabled() override;

 private:
  friend struct Walking;
  bool hasGoal() const;
  bool wantsSearch(double now) const;
  void search(const PathGrid& grid, double now);
  void noteLeap();
  void follow(const PathGrid& grid);
  void walk(const PathGrid& grid, float delta);
  void move(Vec2 velocity, float delta);

  Vec2 destination_{infinity, infinity}, velocity_, last_;
  std::vector<Vec2> path_;
  std::size_t next_ = 0;
  double searchedAt_ = -1;
  std::uint32_t gridVersion_ = 0;
  bool lost_ = true;  // the path no longer leads there
};

}  // namespace engine
