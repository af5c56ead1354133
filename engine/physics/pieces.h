#pragma once

#include <span>
#include <vector>

#include "engine/core/maths.h"

namespace engine {

// What colliders are made of: a circle, or a convex polygon with its corners counter-clockwise.
struct Piece {
  static constexpr int mostCorners = 8;
  Vec2 corners[mostCorners];
  int count = 1;  // 1: a circle
  float radius = 0;

  bool isCircle() const { return count == 1; }
  Rect bounds() const;
};

bool holds(const Piece& piece, Vec2 point);
Vec2 nearest(const Piece& piece, Vec2 point);  // the point itself when the piece holds it
bool overlap(const Piece& a, const Piece& b);

// Where a circle that flies along a unit vector meets the piece. One that touches it already meets
// it at once when it flies closer, and not at all when it flies off or the piece holds its centre.
struct Meeting {
  float distance;
  Vec2 point, normal;
};
bool meets(const Piece& piece, Vec2 from, float radius, Vec2 direction, float length,
           Meeting& meeting);

// Adds the shapes, seen through the place, but for what is squeezed flat.
void addCircle(Vec2 centre, float radius, const Affine& place, std::vector<Piece>& to);
// Any simple polygon, in either direction; hollow ones are cut up.
void addPolygon(std::span<const Vec2> corners, const Affine& place, std::vector<Piece>& to);

}  // namespace engine
