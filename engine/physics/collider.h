#pragma once

#include "engine/core/component.h"

class b2Fixture;

namespace engine {

struct Piece;

// A shape that others bump into, or, as a trigger, only notice. It belongs to the nearest body at
// or above its object; without one it stands still.
class Collider : public Component {
 public:
  bool isTrigger() const { return isTrigger_; }
  void isTrigger(bool on);
  Vec2 offset() const { return offset_; }
  void offset(Vec2 o);
  // Two colliders of one group, other than 0, never report each other. Solid ones still block.
  int group() const { return group_; }
  void group(int g);
  Ref<Body> body() const;

  // In the world, also while the object is inactive
  Rect bounds() const;
  bool contains(Vec2 worldPoint) const;

  void enabled() override;
  void disabled() override;
  void destroyed() override;

 protected:
  friend struct Physics;
  void shapeChanged();
  // What it is made of, seen through the place.
  virtual void addPieces(const Affine& place, std::vector<Piece>& to) const = 0;

  Vec2 offset_;
  int group_ = 0;
  bool isTrigger_ = false;
  std::vector<b2Fixture*> shapes_;  // in the physics world
};

class CircleCollider : public Collider {
 public:
  float radius() const { return radius_; }  // grows with the larger scale of its object
  void radius(float r);

 private:
  friend struct Physics;
  void addPieces(const Affine& place, std::vector<Piece>& to) const override;
  float radius_ = 0.5f;
};

class BoxCollider : public Collider {
 public:
  Vec2 size() const { return size_; }
  void size(Vec2 s);

 private:
  friend struct Physics;
  void addPieces(const Affine& place, std::vector<Piece>& to) const override;
  Vec2 size_{1, 1};
};

class PolygonCollider : public Collider {
 public:
  const std::vector<Vec2>& points() const { return points_; }
  void points(std::vector<Vec2> corners);

 private:
  friend struct Physics;
  void addPieces(const Affine& place, std::vector<Piece>& to) const override;
  std::vector<Vec2> points_;
};

// The filled cells of its object's tilemap as one solid thing. It follows at the end of a frame.
class CompositeCollider : public Collider {
 public:
  // How far jutting corners are cut back, so that bodies slide round them into narrow ways. Cells,
  // less than half of one; it counts from the next change of the tilemap.
  float bevel = 0;

  void rebuild();  // now
  // The outlines of the filled cells in the object's own axes, moved outward by the offset;
  // counter-clockwise round a wall.
  std::vector<std::vector<Vec2>> paths(float offset = 0) const;

  void enabled() override;

 private:
  friend struct Physics;
  void addPieces(const Affine& place, std::vector<Piece>& to) const override;
  std::vector<std::vector<Vec2>> shapes_;
  std::uint32_t version_ = ~0u;  // of the tilemap when they were made
};

}  // namespace engine
