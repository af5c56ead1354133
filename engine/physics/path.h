#pragma once

#include "engine/core/component.h"

namespace engine {

// Where creatures can walk: nodes on whole coordinates, one cell apart.
class PathGrid : public Component {
 public:
  static Ref<PathGrid> Instance;

  LayerMask obstacles;     // colliders on these layers close the nodes that they cover
  float clearance = 0.4f;  // cells round a node that must be free

  void resize(Vec2 centre, Int2 size);  // nodes; all walkable until a scan
  void scan();
  void scan(Rect box);       // now
  void scanLater(Rect box);  // at the end of the frame; several are done at once
  void setWalkable(Int2 node, bool walkable);
  bool isWalkable(Int2 node) const;
  bool contains(Int2 node) const;
  Int2 nearestWalkable(Vec2 position) const;
  // Way points from near a to near b; empty: no way. Straight stretches are merged.
  std::vector<Vec2> find(Vec2 a, Vec2 b) const;
  bool connected(Vec2 a, Vec2 b) const;  // quick: no search

  void created() override;

 private:
  Vec2 centre_;
  Int2 size_;
  std::vector<std::uint8_t> closed_;
};

// Walks its object along a path of the grid. Switches that it never changes itself: canMove,
// canTurn.
class PathAgent : public Component {
 public:
  bool canMove = true, canTurn = true, canSearch = true;
  float maxSpeed = 1;        // cells a second
  float turningSpeed = 360;  // degrees a second
  float radius = 0.4f;
  float endDistance = 0.2f;  // near enough
  float slowdownDistance = 0.6f;
  float repathSeconds = 0.5f;
  bool stayInGrid = false;

  Vec2 destination() const { return destination_; }
  void destination(Vec2 goal);  // infinite: none
  Vec2 velocity() const { return velocity_; }
  bool hasPath() const { return !path_.empty(); }
  bool reachedEnd() const;
  float remainingDistance() const;
  void clearPath();
  void searchNow();

  void disabled() override;

 private:
  friend struct Physics;
  Vec2 destination_{infinity, infinity}, velocity_;
  std::vector<Vec2> path_;
  std::size_t next_ = 0;
  double searchedAt_ = -1;
};

}  // namespace engine
