#pragma once

#include "engine/core/component.h"

namespace engine {

// A shape that others bump into, or, as a trigger, only notice. It belongs to the nearest body at
// or above its object; without one it stands still.
class Collider : public Component {
 public:
  bool isTrigger() const { return isTrigger_; }
  void isTrigger(bool on);
  Vec2 offset() const { return offset_; }
  void offset(Vec2 o);
  // Two colliders of one group, other than 0, never report or block each other.
  int group() const { return group_; }
  void group(int g);
  Ref<Body> body() const;
  virtual Rect bounds() const = 0;  // in the world, also while the object is inactive
  bool contains(Vec2 worldPoint) const;
  Vec2 closestPoint(Vec2 worldPoint) const;
  bool touches(const Collider& other) const;

  void created() override;
  void enabled() override;
  void disabled() override;
  void destroyed() override;

 protected:
  friend struct Physics;
  void shapeChanged();

  Vec2 offset_;
  int group_ = 0;
  bool isTrigger_ = false;
  std::vector<void*> made_;
};

class CircleCollider : public Collider {
 public:
  float radius() const { return radius_; }
  void radius(float r);
  Rect bounds() const override;

 private:
  friend struct Physics;
  float radius_ = 0.5f;
};

class BoxCollider : public Collider {
 public:
  Vec2 size() const { return size_; }
  void size(Vec2 s);
  Rect bounds() const override;

 private:
  friend struct Physics;
  Vec2 size_{1, 1};
};

class PolygonCollider : public Collider {
 public:
  const std::vector<Vec2>& points() const { return points_; }
  void points(std::vector<Vec2> corners);
  Rect bounds() const override;

 private:
  friend struct Physics;
  std::vector<Vec2> points_;
};

// The filled cells of a tilemap as one solid thing.
class CompositeCollider : public Collider {
 public:
  void rebuild();  // now, instead of at the end of the frame
  // The outlines of the filled cells, moved outward by the offset; counter-clockwise round a wall.
  std::vector<std::vector<Vec2>> paths(float offset = 0) const;
  Rect bounds() const override;

 private:
  friend struct Physics;
};

}  // namespace engine
