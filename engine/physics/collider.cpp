/*
 * Describes shapes in the local space of their object and tells Physics when they change. In
 * addPieces, each kind of shape turns its fields into pieces placed by the given transform; bounds
 * and contains work on the pieces they get from Physics, whatever the kind. The polygons of a
 * tilemap are cached and rebuilt when the map's version differs.
 */
#include "engine/physics/collider.h"

#include "engine/core/types/type.h"
#include "engine/physics/body.h"
#include "engine/physics/cells.h"
#include "engine/physics/pieces.h"
#include "engine/physics/world.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene.h"

COMPONENT(engine::Collider, isTrigger_, offset_, group_)
COMPONENT(engine::CircleCollider, radius_)
COMPONENT(engine::BoxCollider, size_)
COMPONENT(engine::PolygonCollider, points_)
COMPONENT(engine::CompositeCollider, bevel)

namespace engine {

void Collider::enabled() { Physics::add(*this); }
void Collider::disabled() { Physics::change(object()); }
void Collider::destroyed() { Physics::remove(*this); }
void Collider::shapeChanged() { Physics::change(object()); }

void Collider::isTrigger(bool on) {
  if (on == isTrigger_) return;
  isTrigger_ = on;
  Physics::dropShapes(*this);  // so that it reports its contacts again
  shapeChanged();
}
void Collider::offset(Vec2 o) {
  offset_ = o;
  shapeChanged();
}
void Collider::group(int g) {
  if (g == group_) return;
  group_ = g;
  Physics::refreshFilter(*this);
}

Ref<Body> Collider::body() const { return object().getInParents<Body>(); }

Rect Collider::bounds() const {
  const std::vector<Piece>& pieces = Physics::piecesOf(*this);
  // Without pieces, the result is an empty rectangle at the offset point. Otherwise the first
  // piece replaces that point, which may lie outside the shape and would stretch the bounds.
  Vec2 low = object().pointToWorld(offset_), high = low;
  if (!pieces.empty()) low = pieces[0].bounds().min(), high = pieces[0].bounds().max();
  for (const Piece& piece : pieces) {
    Rect r = piece.bounds();
    low = {std::min(low.x, r.x), std::min(low.y, r.y)};
    high = {std::max(high.x, r.max().x), std::max(high.y, r.max().y)};
  }
  return Rect::between(low, high);
}

bool Collider::contains(Vec2 p) const {
  const std::vector<Piece>& pieces = Physics::piecesOf(*this);
  return std::any_of(pieces.begin(), pieces.end(),
                     [&](const Piece& piece) { return holds(piece, p); });
}

// --- Circle, box, polygon ---

void CircleCollider::radius(float r) {
  if (r == radius_) return;
  radius_ = r;
  shapeChanged();
}
void CircleCollider::addPieces(const Affine& place, std::vector<Piece>& to) const {
  addCircle(offset_, radius_, place, to);
}

void BoxCollider::size(Vec2 s) {
  size_ = s;
  shapeChanged();
}
void BoxCollider::addPieces(const Affine& place, std::vector<Piece>& to) const {
  Vec2 low = offset_ - size_ / 2, high = offset_ + size_ / 2;
  addPolygon(std::array{low, Vec2{high.x, low.y}, high, Vec2{low.x, high.y}}, place, to);
}

void PolygonCollider::points(std::vector<Vec2> corners) {
  points_ = std::move(corners);
  shapeChanged();
}
void PolygonCollider::addPieces(const Affine& place, std::vector<Piece>& to) const {
  // The offset is applied first, so the object's rotation and scale act on it too.
  addPolygon(points_, place * Affine{1, 0, 0, 1, offset_}, to);
}

// --- Tilemaps ---

// Tiles are centred on integer coordinates.
constexpr Vec2 halfCell{0.5f, 0.5f};

void CompositeCollider::enabled() {
  // The polygons must be up to date before the base class adds the collider to Physics.
  rebuild();
  Collider::enabled();
}

void CompositeCollider::rebuild() {
  const Tilemap* map = get<Tilemap>().get();
  if (!map) return;
  if (map->version() == version_) return;
  version_ = map->version();
  // These polygons stay in cell coordinates. Their name hides the base class's shapes_, which
  // holds the fixtures.
  shapes_ = bevelledBoxes(map->filled(), bevel);
  shapeChanged();
}

void Physics::followTilemaps() {
  for (Component* c : componentsOf(typeid(CompositeCollider), SceneObject::Inactive::Skip))
    if (c->isEnabled()) static_cast<CompositeCollider*>(c)->rebuild();
}

std::vector<std::vector<Vec2>> CompositeCollider::paths(float offset) const {
  Ref<Tilemap> map = get<Tilemap>();
  if (!map) return {};
  // Traced anew from the current map, so tile changes that rebuild has not seen yet are included.
  std::vector<std::vector<Vec2>> all = outlines(map->filled(), offset);
  for (std::vector<Vec2>& path : all)
    for (Vec2& corner : path) corner -= halfCell;
  return all;
}

void CompositeCollider::addPieces(const Affine& place, std::vector<Piece>& to) const {
  // Copies each polygon, so that the shift does not build up in the cache. Cell 2 covers 2 to 3
  // but its tile covers 1.5 to 2.5, hence the half cell.
  for (std::vector<Vec2> shape : shapes_) {
    for (Vec2& corner : shape) corner += offset_ - halfCell;
    addPolygon(shape, place, to);
  }
}

}  // namespace engine
