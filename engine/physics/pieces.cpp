/*
 * Turns circles and polygons into convex pieces and answers geometric questions about them:
 * containment, nearest point, overlap and the first contact of a moving circle. A polygon is
 * transformed, brought into counter-clockwise order and freed of useless corners. If convex, it is
 * then cut into pieces directly, otherwise it is first split into triangles that are merged again
 * as far as possible. The questions depend on that order of corners, because they read the sign of
 * a cross product as inside or outside. Nothing is remembered between calls, and the output
 * vectors are only appended to.
 */
#include "engine/physics/pieces.h"

namespace engine {

namespace {

constexpr float shortest = 0.003f;  // length of an edge; Box2D fails below it
constexpr float smallest = 1e-5f;   // area

using Corners = std::vector<Vec2>;

// Projects p onto the line and clamps the result to the edge. From (0,0) to (4,0), the point (6,3)
// gives 24 / 16 = 1.5, clamped to 1, so (4,0). An edge without length returns a instead of
// dividing by zero.
Vec2 nearestOnEdge(Vec2 a, Vec2 b, Vec2 p) {
  Vec2 edge = b - a;
  float length = edge.squaredLength();
  return length > 0 ? a + edge * std::clamp(dot(p - a, edge) / length, 0.f, 1.f) : a;
}

Vec2 next(const Piece& piece, int i) { return piece.corners[i + 1 < piece.count ? i + 1 : 0]; }

// Whether an edge of a separates it from b.
bool hasSeparatingSide(const Piece& a, const Piece& b) {
  for (int i = 0; i < a.count; ++i) {
    Vec2 side = next(a, i) - a.corners[i];
    bool before = true;
    // Corners of b must lie strictly outside the edge, so pieces that merely touch are not
    // separated.
    for (int j = 0; j < b.count && before; ++j)
      before = cross(side, b.corners[j] - a.corners[i]) < 0;
    if (before) return true;
  }
  return false;
}

// Solves the quadratic equation for the distance along a unit vector and takes the nearer root.
// From (-5,0) towards (1,0), a circle of radius 1 at the origin gives b = -5, c = 24, root = 1 and
// at = 4. With b >= 0 the ray does not approach the centre. `at` may be written even if the result
// is false.
bool rayMeetsCircle(Vec2 centre, float radius, Vec2 from, Vec2 direction, float length, float& at) {
  Vec2 way = from - centre;
  float b = dot(way, direction), c = way.squaredLength() - radius * radius;
  float root = b * b - c;
  if (root < 0 || b >= 0) return false;
  at = -b - std::sqrt(root);
  return at >= 0 && at <= length;
}

// Positive for counter-clockwise corners, negative for clockwise ones, and zero for fewer than
// three.
float area(std::span<const Vec2> corners) {
  float sum = 0;
  for (std::size_t i = 2; i < corners.size(); ++i)
    sum += cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
  return sum / 2;
}

bool isConvex(const Corners& c) {
  for (std::size_t i = 0; i < c.size(); ++i) {
    Vec2 a = c[i], b = c[(i + 1) % c.size()], d = c[(i + 2) % c.size()];
    if (cross(b - a, d - b) < 0) return false;
  }
  return true;
}

// Removes corners that are too close to the next one or lie on a straight edge.
void removeUselessCorners(Corners& c) {
  for (std::size_t i = 0; i < c.size() && c.size() > 2;) {
    Vec2 a = c[(i + c.size() - 1) % c.size()], b = c[i], d = c[(i + 1) % c.size()];
    // For a nearly straight corner, the cross product divided by both lengths is about the
    // distance of b from the line through a and d, so the tolerance does not depend on the size of
    // the polygon.
    bool useless = distance(b, d) < shortest ||
                   std::abs(cross(b - a, d - b)) < 1e-5f * (distance(a, b) + distance(b, d));
    if (useless) {
      c.erase(c.begin() + std::ptrdiff_t(i));
      // The corner before has a new neighbour now and may have become useless itself.
      i = i ? i - 1 : 0;
    } else {
      ++i;
    }
  }
}

void addConvex(const Corners& c, std::vector<Piece>& to) {
  constexpr std::size_t most = Piece::mostCorners;
  // Fans out from corner 0. Neighbouring pieces share a diagonal, hence the step of most - 2:
  // twelve corners become 0, 1 to 7 and 0, 7 to 11.
  for (std::size_t first = 1; first + 1 < c.size(); first += most - 2) {
    Piece piece;
    piece.count = 0;
    piece.corners[piece.count++] = c[0];
    for (std::size_t i = first; i < std::min(first + most - 1, c.size()); ++i)
      piece.corners[piece.count++] = c[i];
    if (piece.count > 2 && area({piece.corners, std::size_t(piece.count)}) > smallest)
      to.push_back(piece);
  }
}

// Splits a polygon by cutting off one ear after the other.
std::vector<Corners> triangles(Corners c) {
  std::vector<Corners> all;
  while (c.size() > 3) {
    std::size_t n = c.size(), ear = n;
    for (std::size_t i = 0; i < n && ear == n; ++i) {
      Vec2 a = c[(i + n - 1) % n], b = c[i], d = c[(i + 1) % n];
      // Only a corner that turns left can be an ear, which requires counter-clockwise input.
      if (cross(b - a, d - b) <= 0) continue;
      bool free = true;
      for (std::size_t j = 0; j < n && free; ++j)
        free = j == i || j == (i + n - 1) % n || j == (i + 1) % n || cross(b - a, c[j] - a) < 0 ||
               cross(d - b, c[j] - b) < 0 || cross(a - d, c[j] - d) < 0;
      if (free) ear = i;
    }
    // The triangles found up to here are still used.
    if (ear == n) return all;  // it intersects itself
    all.push_back({c[(ear + n - 1) % n], c[ear], c[(ear + 1) % n]});
    c.erase(c.begin() + std::ptrdiff_t(ear));
  }
  all.push_back(c);
  return all;
}

// Merges b into a if they share an edge and the result is convex.
bool join(Corners& a, const Corners& b) {
  for (std::size_t i = 0; i < a.size(); ++i)
    for (std::size_t j = 0; j < b.size(); ++j) {
      // Both run counter-clockwise, so they pass a shared edge in opposite directions. Exact
      // comparison works because the parts copy their corners from one polygon and never move
      // them.
      if (!(a[i] == b[(j + 1) % b.size()] && a[(i + 1) % a.size()] == b[j])) continue;
      Corners both;
      // Takes all corners of a, starting behind the shared edge, then those of b that are not on
      // it. ABC and ACD become ABCD.
      for (std::size_t k = 1; k <= a.size(); ++k) both.push_back(a[(i + k) % a.size()]);
      for (std::size_t k = 2; k < b.size(); ++k) both.push_back(b[(j + k) % b.size()]);
      removeUselessCorners(both);
      if (both.size() > Piece::mostCorners || !isConvex(both)) return false;
      a = std::move(both);
      return true;
    }
  return false;
}

void addConcave(const Corners& corners, std::vector<Piece>& to) {
  std::vector<Corners> parts = triangles(corners);
  for (std::size_t i = 0; i < parts.size(); ++i)
    for (std::size_t j = i + 1; j < parts.size();)
      if (join(parts[i], parts[j])) {
        parts.erase(parts.begin() + std::ptrdiff_t(j));
        // The grown part may now fit to parts that were refused before, so the search starts
        // again.
        j = i + 1;
      } else {
        ++j;
      }
  for (const Corners& part : parts) addConvex(part, to);
}

}  // namespace

Rect Piece::bounds() const {
  if (isCircle()) return {corners[0].x - radius, corners[0].y - radius, 2 * radius, 2 * radius};
  Vec2 low = corners[0], high = corners[0];
  for (int i = 1; i < count; ++i) {
    low = {std::min(low.x, corners[i].x), std::min(low.y, corners[i].y)};
    high = {std::max(high.x, corners[i].x), std::max(high.y, corners[i].y)};
  }
  return Rect::between(low, high);
}

// The border counts as inside.
bool holds(const Piece& piece, Vec2 p) {
  if (piece.isCircle())
    return (p - piece.corners[0]).squaredLength() <= piece.radius * piece.radius;
  for (int i = 0; i < piece.count; ++i)
    if (cross(next(piece, i) - piece.corners[i], p - piece.corners[i]) < 0) return false;
  return true;
}

Vec2 nearest(const Piece& piece, Vec2 p) {
  if (holds(piece, p)) return p;
  // p lies outside here, so the vector has a length.
  if (piece.isCircle()) return piece.corners[0] + (p - piece.corners[0]).unit() * piece.radius;
  Vec2 best;
  float least = infinity;
  for (int i = 0; i < piece.count; ++i) {
    Vec2 on = nearestOnEdge(piece.corners[i], next(piece, i), p);
    float far = (p - on).squaredLength();
    if (far < least) least = far, best = on;
  }
  return best;
}

bool overlap(const Piece& a, const Piece& b) {
  if (a.isCircle() && b.isCircle()) {
    float reach = a.radius + b.radius;
    return (a.corners[0] - b.corners[0]).squaredLength() <= reach * reach;
  }
  if (a.isCircle()) return overlap(b, a);
  // A centre inside the polygon is its own nearest point, at distance zero, and thus overlaps.
  if (b.isCircle())
    return (nearest(a, b.corners[0]) - b.corners[0]).squaredLength() <= b.radius * b.radius;
  // Two convex polygons that are apart have a separating line along an edge of one of them, so
  // both must be tried.
  return !hasSeparatingSide(a, b) && !hasSeparatingSide(b, a);
}

// Shrinks the moving circle to a point and grows the piece by its radius instead: edges move
// outwards, and corners become circles. The nearest hit on these is the result.
bool meets(const Piece& piece, Vec2 from, float radius, Vec2 direction, float length,
           Meeting& meeting) {
  if (holds(piece, from)) return false;
  Vec2 touched = nearest(piece, from);
  if ((from - touched).squaredLength() <= radius * radius) {
    meeting = {0, touched, (from - touched).unit()};
    return dot(meeting.normal, direction) < 0;
  }
  float at;
  meeting.distance = infinity;
  auto round = [&](Vec2 centre, float size) {
    if (!rayMeetsCircle(centre, size, from, direction, length, at) || at >= meeting.distance)
      return;
    meeting = {at, {}, (from + direction * at - centre).unit()};
  };
  if (piece.isCircle()) {
    round(piece.corners[0], piece.radius + radius);
  } else {
    for (int i = 0; i < piece.count; ++i) {
      Vec2 a = piece.corners[i], side = next(piece, i) - a;
      Vec2 out = Vec2{side.y, -side.x}.unit();
      float closing = -dot(direction, out);
      if (closing > 0) {
        // For the edge from (0,0) to (4,0), a circle of radius 1 at (1,-5) moving by (0,1) has out
        // = (0,-1) and closing = 1, so at = 5 - 1 = 4. Beyond the ends of the edge, the corner
        // circles take over.
        at = (dot(from - a, out) - radius) / closing;
        float along = dot(from + direction * at - a, side);
        if (at >= 0 && at <= length && at < meeting.distance && along >= 0 &&
            along <= side.squaredLength())
          meeting = {at, {}, out};
      }
      round(a, radius);
    }
  }
  if (meeting.distance > length) return false;
  // The centre has stopped one radius away from the surface.
  meeting.point = from + direction * meeting.distance - meeting.normal * radius;
  return true;
}

void addCircle(Vec2 centre, float radius, const Affine& place, std::vector<Piece>& to) {
  // A circle stays a circle under uneven scaling and takes the larger factor: radius 1 scaled by 2
  // and 3 becomes 3.
  radius =
      std::abs(radius) * std::max(Vec2{place.a, place.b}.length(), Vec2{place.c, place.d}.length());
  if (radius < shortest) return;
  Piece piece;
  piece.corners[0] = place.point(centre);
  piece.radius = radius;
  to.push_back(piece);
}

void addPolygon(std::span<const Vec2> corners, const Affine& place, std::vector<Piece>& to) {
  Corners seen;
  for (Vec2 corner : corners) seen.push_back(place.point(corner));
  // Tested after the transform, since mirroring reverses the direction.
  if (area(seen) < 0) std::reverse(seen.begin(), seen.end());
  removeUselessCorners(seen);
  if (seen.size() < 3) return;
  isConvex(seen) ? addConvex(seen, to) : addConcave(seen, to);
}

}  // namespace engine
