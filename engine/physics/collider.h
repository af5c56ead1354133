#pragma once

#include "engine/core/component.h"

class b2Fixture;

namespace engine {

struct Piece;

// A shape that blocks others or, as a trigger, only reports them. It belongs to the nearest body on
// its object or above; without one it does not move.
class Collider : public Component {
 public:
  bool isTrigger() const { return isTrigger_; }
  void isTrigger(bool on);
  Vec2 offset() const { return offset_; }
  void offset(Vec2 o);
  // Colliders of the same group, other than 0, do not report each other. Solid ones still block.
  int group() const { return group_; }
  void group(int g);
  Ref<Body> body() const;

  // In world coordinates, even if the object is inactive
  Rect bounds() const;
  bool contains(Vec2 worldPoint) const;

  void enabled() override;
  void disabled() override;
  void destroyed() override;

 protected:
  friend struct Physics;
  void shapeChanged();
  // Adds the pieces that the shape consists of, transformed by `place`.
  virtual void addPieces(const Affine& place, std::vector<Piece>& to) const = 0;

  Vec2 offset_;
  int group_ = 0;
  bool isTrigger_ = false;
  std::vector<b2Fixture*> shapes_;  // in the physics world
};

class CircleCollider : public Collider {
 public:
  float radius() const { return radius_; }  // multiplied by the object's larger scale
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

// Makes the filled cells of its object's tilemap solid. It is updated at the end of each frame.
class CompositeCollider : public Collider {
 public:
  // Bevel of the corners that stick out, so that bodies slide round them into narrow passages. In
  // cells, less than 0.5; takes effect when the tilemap changes next.
  float bevel = 0;

  void rebuild();  // now, not at the end of the frame
  // Returns the outlines in local coordinates, moved outward by the offset. Walls are
  // counter-clockwise.
  std::vector<std::vector<Vec2>> paths(float offset = 0) const;

  void enabled() override;

 private:
  friend struct Physics;
  void addPieces(const Affine& place, std::vector<Piece>& to) const override;
  std::vector<std::vector<Vec2>> shapes_;
  std::uint32_t version_ = ~0u;  // of the tilemap when they were built
};

}  // namespace engine
