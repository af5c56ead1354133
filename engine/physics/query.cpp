/*
 * Answers questions about points, areas, rays and moving circles against the shapes of the physics
 * world. Areas and moving circles go through search, which selects by bounding box and leaves the
 * exact test on pieces to its visitor. Rays go through cast or, for isBlocked, directly to the
 * index, and use the ray test of Box2D. One collider can own several shapes, and they arrive in no
 * particular order, so queries that return colliders merge duplicates themselves and settle ties
 * by id, where the lower id counts as older.
 */
#include "engine/physics/query.h"

#include <box2d/box2d.h>

#include "engine/core/profile_scope.h"
#include "engine/physics/pieces.h"
#include "engine/physics/shape_index.h"
#include "engine/physics/world.h"
#include "engine/scene/scene_object.h"

namespace engine::physics {

namespace {

constexpr float farthest = 1e5f;  // larger than any map

b2Vec2 toBox2D(Vec2 v) { return {v.x, v.y}; }
Vec2 fromBox2D(b2Vec2 v) { return {v.x, v.y}; }

// The call operator checks triggers only. The mask has to be handed to the index separately.
struct Wanted {
  LayerMask mask;
  Triggers triggers;

  bool operator()(const Collider& c) const {
    return triggers == Triggers::Include || !c.isTrigger();
  }
};

// Copies a shape in world coordinates. Everything that is not a circle is read as a polygon, so no
// other type of Box2D shape may get here. Box2D keeps polygon corners counter-clockwise, as the
// functions for pieces need them.
Piece pieceOf(b2Fixture& shape) {
  const b2Transform& place = shape.GetBody()->GetTransform();
  Piece piece;
  if (shape.GetType() == b2Shape::e_circle) {
    auto& circle = *static_cast<b2CircleShape*>(shape.GetShape());
    piece.corners[0] = fromBox2D(b2Mul(place, circle.m_p));
    piece.radius = circle.m_radius;
  } else {
    auto& polygon = *static_cast<b2PolygonShape*>(shape.GetShape());
    piece.count = polygon.m_count;
    for (int i = 0; i < piece.count; ++i)
      piece.corners[i] = fromBox2D(b2Mul(place, polygon.m_vertices[i]));
  }
  return piece;
}

// Calls the visitor for each shape with the wanted layers whose bounding box overlaps `box`.
template <class Visitor>
void search(Rect box, Wanted wanted, Visitor visit) {
  const ProfileScope effort(ProfileScope::Queries);
  const ShapeIndex& all = Physics::shapes();
  const b2AABB place{toBox2D(box.min()), toBox2D(box.max())};
  // Rejects boxes with coordinates that are not finite.
  if (!place.IsValid()) return;
  all.inBox(place, wanted.mask, [&](b2Fixture& shape) {
    Collider& c = colliderOf(shape);
    // Compares the boxes once more, so the visitor's shapes do not depend on how roughly the index
    // selects.
    if (wanted(c) && b2TestOverlap(shape.GetAABB(0), place)) visit(c, shape);
  });
}

// Returns all colliders with a shape that touches the piece, oldest first.
std::vector<Ref<Collider>> touching(const Piece& piece, Wanted wanted) {
  // Keeps its memory between calls. The visitor must therefore not call this function again, and
  // two threads must not run it at once.
  static std::vector<Collider*> found;
  found.clear();
  search(piece.bounds(), wanted, [&](Collider& c, b2Fixture& shape) {
    if (overlap(piece, pieceOf(shape))) found.push_back(&c);
  });
  // Brings the shapes of one collider together, which std::unique needs to remove duplicates.
  std::sort(found.begin(), found.end(), [](auto* a, auto* b) { return a->id() < b->id(); });
  found.erase(std::unique(found.begin(), found.end()), found.end());
  return {found.begin(), found.end()};
}

// A negative radius counts as zero, which makes the circle a point.
Piece circle(Vec2 centre, float radius) {
  Piece piece;
  piece.corners[0] = centre;
  piece.radius = std::max(radius, 0.f);
  return piece;
}

// Whether a compound collider contains the start of a ray, which then ignores all its shapes.
bool containsStart(const Collider& c, Vec2 start) {
  // A single shape needs no search, because neither Box2D's ray test nor meets reports a hit from
  // inside. With several shapes, the start can lie in one while the ray hits another.
  if (!Physics::isCompound(c)) return false;
  bool inside = false;
  search({start.x, start.y, 0, 0}, {LayerMask::all(), Triggers::Include},
         [&](Collider& other, b2Fixture& shape) {
           inside |= &other == &c && holds(pieceOf(shape), start);
         });
  return inside;
}

// Visits the wanted shapes that a ray hits, in any order. The visitor returns how much of the ray
// is still of interest.
template <class Visitor>
void cast(Vec2 start, Vec2 direction, float length, Wanted wanted, Visitor visit) {
  const ProfileScope effort(ProfileScope::Queries);
  direction = direction.unit();
  // Bounds endless rays, so that their end stays finite.
  length = std::min(length, farthest);
  Vec2 end = start + direction * length;
  // Box2D aborts the program for rays that have no length or are not finite.
  if (!std::isfinite(end.x + end.y) || !((end - start).squaredLength() > 0)) return;
  const auto meet = [&](const b2RayCastInput& ray, b2Fixture& shape) {
    Collider& c = colliderOf(shape);
    b2RayCastOutput met;
    // The search for the start comes last because it costs the most. Returning maxFraction leaves
    // the ray as long as it was.
    if (!wanted(c) || !shape.RayCast(&met, ray, 0) || containsStart(c, start))
      return ray.maxFraction;
    // The fraction refers to the whole ray: 0.3 of a ray of length 10 is a hit at distance 3.
    Vec2 way = fromBox2D(ray.p2 - ray.p1) * met.fraction;
    return visit(Hit{Ref<Collider>(&c), start + way, fromBox2D(met.normal), way.length()},
                 met.fraction);
  };
  Physics::shapes().onRay({toBox2D(start), toBox2D(end), 1}, wanted.mask, meet);
}

// Moves a circle and returns its first hit, ignoring the shapes of one body.
Hit sweep(Vec2 start, float radius, Vec2 direction, float length, Wanted wanted,
          const b2Body* without) {
  direction = direction.unit();
  // A negative length becomes zero, which still finds shapes the circle already touches and moves
  // closer to.
  length = std::clamp(length, 0.f, farthest);
  Hit first;
  float nearest = infinity;
  if (direction.x == 0 && direction.y == 0) return first;
  // Encloses the whole path. Radius 1 moving from (0,0) by 5 to the right gives low = (-1,-1) and
  // high = (4,-1) + (2,2) = (6,1).
  Rect a = circle(start, radius).bounds(), b = circle(start + direction * length, radius).bounds();
  Vec2 low{std::min(a.x, b.x), std::min(a.y, b.y)}, size{2 * radius, 2 * radius};
  Vec2 high = Vec2{std::max(a.x, b.x), std::max(a.y, b.y)} + size;
  search(Rect::between(low, high), wanted, [&](Collider& c, b2Fixture& shape) {
    // With a null `without`, no shape is skipped, as every fixture has a body.
    if (shape.GetBody() == without) return;
    Meeting met;
    if (!meets(pieceOf(shape), start, radius, direction, length, met)) return;
    // At equal distance, the oldest collider wins.
    if (met.distance > nearest || (met.distance == nearest && first.collider->id() < c.id()))
      return;
    // Starts another search, so it runs only for a hit that would win.
    if (containsStart(c, start)) return;
    nearest = met.distance;
    first = {Ref<Collider>(&c), met.point, met.normal, met.distance};
  });
  return first;
}

}  // namespace

Ref<Collider> atPoint(Vec2 point, LayerMask mask, Triggers triggers) {
  Collider* first = nullptr;
  search({point.x, point.y, 0, 0}, {mask, triggers}, [&](Collider& c, b2Fixture& shape) {
    // Compares ids first, which spares the exact test for colliders that cannot win.
    if ((!first || c.id() < first->id()) && holds(pieceOf(shape), point)) first = &c;
  });
  return Ref<Collider>(first);
}

std::vector<Ref<Collider>> allAtPoint(Vec2 point, LayerMask mask, Triggers triggers) {
  return touching(circle(point, 0), {mask, triggers});
}

std::vector<Ref<Collider>> inCircle(Vec2 centre, float radius, LayerMask mask, Triggers triggers) {
  return touching(circle(centre, radius), {mask, triggers});
}

std::vector<Ref<Collider>> inBox(Vec2 centre, Vec2 size, float angle, LayerMask mask,
                                 Triggers triggers) {
  Piece box;
  // The default count of 1 would mean a circle.
  box.count = 0;
  // The corners run counter-clockwise. The absolute size keeps it that way when one side is
  // negative. A size of (4,2) puts the first corner at (-2,-1) before turning.
  for (Vec2 corner : {Vec2{-1, -1}, Vec2{1, -1}, Vec2{1, 1}, Vec2{-1, 1}})
    box.corners[box.count++] =
        centre + (corner * Vec2{std::abs(size.x), std::abs(size.y)} / 2).turned(angle);
  return touching(box, {mask, triggers});
}

std::size_t inCircle(Vec2 centre, float radius, LayerMask mask, Triggers triggers,
                     std::span<Collider*> found) {
  std::size_t count = 0;
  Piece piece = circle(centre, radius);
  search(piece.bounds(), {mask, triggers}, [&](Collider& c, b2Fixture& shape) {
    // Finds the place by age, from the end. If the collider is already listed, it is the entry
    // just before that place.
    std::size_t at = count;
    while (at > 0 && found[at - 1]->id() > c.id()) --at;
    // The first test also covers an empty buffer and one full of older colliders.
    if (at == found.size() || (at > 0 && found[at - 1] == &c) || !overlap(piece, pieceOf(shape)))
      return;
    // In a full buffer the count stays and the youngest entry drops out: ids 2, 5, 9 and a new 4
    // become 2, 4, 5.
    if (count < found.size()) ++count;
    for (std::size_t i = count - 1; i > at; --i) found[i] = found[i - 1];
    found[at] = &c;
  });
  return count;
}

Hit ray(Vec2 from, Vec2 direction, float length, LayerMask mask, Triggers triggers) {
  Hit first;
  cast(from, direction, length, {mask, triggers}, [&](const Hit& hit, float left) {
    // The ray is cut at each hit, so later hits are not farther away and only equal distances need
    // a decision.
    bool younger =
        first && first.distance == hit.distance && first.collider->id() < hit.collider->id();
    if (!younger) first = hit;
    return left;
  });
  return first;
}

Hit line(Vec2 from, Vec2 to, LayerMask mask, Triggers triggers) {
  return ray(from, to - from, distance(from, to), mask, triggers);
}

bool isBlocked(Vec2 start, Vec2 end, LayerMask mask, LayerMask solid) {
  // Lines without length cannot be cast, and long ones must be cut, so both take the slower way
  // through the other queries.
  if (start == end || distance(start, end) > farthest)
    return atPoint(start, solid) || line(start, end, mask);
  const ProfileScope effort(ProfileScope::Queries);
  if (!std::isfinite(start.x + start.y + end.x + end.y)) return false;
  bool any = false;
  // Triggers block as well, since nothing filters them here.
  const auto meets = [&](const b2RayCastInput& ray, b2Fixture& shape) {
    Collider& c = colliderOf(shape);
    const int layer = c.object().layer & 31;
    const bool isSolid = solid.has(layer);
    b2RayCastOutput met;
    // A shape blocks if the ray hits it from outside, or if it is solid and contains the start.
    // For solid colliders containsStart is not needed, because a start inside blocks anyway.
    any =
        (mask.has(layer) && shape.RayCast(&met, ray, 0) && (isSolid || !containsStart(c, start))) ||
        (isSolid && b2TestOverlap(shape.GetAABB(0), {ray.p1, ray.p1}) &&
         holds(pieceOf(shape), start));
    // Zero ends the cast, as one obstacle is enough.
    return any ? 0 : ray.maxFraction;
  };
  // Includes the solid layers, so that shapes around the start are visited even if `mask` lacks
  // them.
  Physics::shapes().onRay({toBox2D(start), toBox2D(end), 1}, {mask.bits | solid.bits}, meets);
  return any;
}

std::vector<Hit> rayAll(Vec2 from, Vec2 direction, float length, LayerMask mask,
                        Triggers triggers) {
  std::vector<Hit> all;
  cast(from, direction, length, {mask, triggers}, [&](const Hit& hit, float) {
    auto known = std::find_if(all.begin(), all.end(),
                              [&](const Hit& h) { return h.collider == hit.collider; });
    if (known == all.end())
      all.push_back(hit);
    else if (hit.distance < known->distance)
      *known = hit;
    // Keeps the full length, so that shapes behind this hit are visited too.
    return 1.f;
  });
  std::sort(all.begin(), all.end(), [](const Hit& a, const Hit& b) {
    return a.distance != b.distance ? a.distance < b.distance : a.collider->id() < b.collider->id();
  });
  return all;
}

Hit castCircle(Vec2 from, float radius, Vec2 direction, float length, LayerMask mask,
               Triggers triggers) {
  return sweep(from, std::max(radius, 0.f), direction, length, {mask, triggers}, nullptr);
}

// Takes centre and radius from the collider's bounding box. If solidOf gives null, no body is
// ignored.
Hit castSelf(const CircleCollider& circle, Vec2 direction, float length, LayerMask mask,
             Triggers triggers) {
  Physics::world();
  Rect place = circle.bounds();
  return sweep(place.centre(), place.width / 2, direction, length, {mask, triggers},
               Physics::solidOf(circle));
}

}  // namespace engine::physics
