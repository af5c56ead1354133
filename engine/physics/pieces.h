#pragma once

#include <span>
#include <vector>

#include "engine/core/maths.h"

namespace engine {

// Colliders consist of these: a circle, or a convex polygon with counter-clockwise corners.
struct Piece {
  static constexpr int mostCorners = 8;
  Vec2 corners[mostCorners];
  int count = 1;  // 1: a circle
  float radius = 0;

  bool isCircle() const { return count == 1; }
  Rect bounds() const;
};

bool holds(const Piece& piece, Vec2 point);
Vec2 nearest(const Piece& piece, Vec2 point);  // the point itself if it lies inside
bool overlap(const Piece& a, const Piece& b);

// Finds where a circle that moves along a unit vector hits the piece. If it already touches the
// piece, it hits at once when moving closer, and not at all when moving away or from inside.
struct Meeting {
  float distance;
  Vec2 point, normal;
};
bool meets(const Piece& piece, Vec2 from, float radius, Vec2 direction, float length,
           Meeting& meeting);

// Add the pieces of a shape, transformed by `place`. Shapes scaled to zero are left out.
void addCircle(Vec2 centre, float radius, const Affine& place, std::vector<Piece>& to);
// Takes any simple polygon, in either direction. Concave ones are split.
void addPolygon(std::span<const Vec2> corners, const Affine& place, std::vector<Piece>& to);

}  // namespace engine
