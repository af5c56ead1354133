/*
 * Keeps a Box2D world up to date with the bodies and colliders of the scene. A change only flags
 * an object's node and lists it; `update` works off the list when the world or the shape index is
 * next asked for. For a listed node, `refresh` finds the solid that carries its colliders, places
 * it, builds or drops shapes, and enables it. After a step, positions and speeds go from the
 * solids back to the objects, and `writing` keeps this from counting as a new change. A shape is
 * known to its collider, its solid and the index at once, so the functions that drop one must
 * clear all three.
 */
#include "engine/physics/world.h"

#include <box2d/box2d.h>

#include "engine/core/log.h"
#include "engine/core/profile_scope.h"
#include "engine/physics/body.h"
#include "engine/physics/layers.h"
#include "engine/physics/moved.h"
#include "engine/physics/pieces.h"
#include "engine/physics/reports.h"
#include "engine/physics/shape_index.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/lifecycle.h"

namespace engine {

namespace {

b2Vec2 toBox2D(Vec2 v) { return {v.x, v.y}; }
bool same(Vec2 a, b2Vec2 b) { return a.x == b.x && a.y == b.y; }

// Relies on `place`, which stores the node's address in the solid it creates.
PhysicsNode& nodeOf(b2Body& solid) {
  return *reinterpret_cast<PhysicsNode*>(solid.GetUserData().pointer);
}

struct Filter : b2ContactFilter {
  bool ShouldCollide(b2Fixture* first, b2Fixture* second) override {
    const Collider &a = colliderOf(*first), &b = colliderOf(*second);
    // Colliders of one group ignore each other only if at least one is a trigger; two others still
    // go by their layers.
    if (a.group() && a.group() == b.group() && (a.isTrigger() || b.isTrigger())) return false;
    return layers::collide(a.object().layer, b.object().layer);
  }
};

// Fills in the shape by hand: for tiny ones, Box2D's own functions would abort the program.
void assign(b2PolygonShape& shape, const Piece& piece) {
  shape.m_count = piece.count;
  shape.m_centroid.SetZero();
  for (int i = 0; i < piece.count; ++i) {
    // The corners have to run counterclockwise: a side along (1, 0) gets the normal (0, -1), which
    // points outward only if the inside is on the left.
    Vec2 a = piece.corners[i], side = (piece.corners[(i + 1) % piece.count] - a).unit();
    shape.m_vertices[i] = toBox2D(a);
    shape.m_normals[i] = {side.y, -side.x};
    shape.m_centroid += 1.f / float(piece.count) * toBox2D(a);
  }
}
void assign(b2CircleShape& shape, const Piece& piece) {
  shape.m_p = toBox2D(piece.corners[0]);
  shape.m_radius = piece.radius;
}

constexpr float noise = 1e-5f;  // rounding error of positions

bool near(Vec2 a, b2Vec2 b) { return std::abs(a.x - b.x) < noise && std::abs(a.y - b.y) < noise; }

// Corners are compared in order, so the same polygon starting at another corner counts as
// different. The shape must be of the piece's kind, because the casts go by the piece alone.
bool fits(const b2Shape& shape, const Piece& piece) {
  if (piece.isCircle()) {
    auto& circle = static_cast<const b2CircleShape&>(shape);
    return std::abs(circle.m_radius - piece.radius) < noise && near(piece.corners[0], circle.m_p);
  }
  auto& polygon = static_cast<const b2PolygonShape&>(shape);
  if (polygon.m_count != piece.count) return false;
  for (int i = 0; i < piece.count; ++i)
    if (!near(piece.corners[i], polygon.m_vertices[i])) return false;
  return true;
}

}  // namespace

struct Physics::World {
  b2World box{{0, 0}};
  Filter filter;
  ShapeIndex shapes;
  std::vector<PhysicsNode*> nodes;    // in the order of creation
  std::vector<PhysicsNode*> changed;  // parents usually first
  SceneObject* writing = nullptr;     // object that is getting the position of its body

  World() {
    // Box2D keeps this pointer, so a `World` must stay at its address; it is made on the heap and
    // not moved.
    box.SetContactFilter(&filter);
    box.SetAllowSleeping(false);
    box.SetContinuousPhysics(false);  // nothing is faster than 40 cells a second
    reports::attach(box);
  }
};

std::unique_ptr<Physics::World> Physics::made;

Physics::World& Physics::get() {
  if (!made) made = std::make_unique<World>();
  return *made;
}

// Pending changes are applied here, just before use. The code that applies them uses `made` or
// `get` instead, since calling this there would start a second `update` inside the first.
b2World& Physics::world() {
  if (!get().changed.empty()) update();
  return made->box;
}
const ShapeIndex& Physics::shapes() {
  world();
  return made->shapes;
}

void Physics::forget() {
  reports::forget();
  made.reset();
}

// --- What changed ---

bool Physics::isIn(const Component& c) {
  return Lifecycle::getsCallbacks(c) && !c.object().isIsolated();
}
PhysicsNode* Physics::nodeOf(const SceneObject& object) { return object.physics_; }
// The first shape can stand for all, because `build` drops a collider's old shapes before it uses
// another solid.
b2Body* Physics::solidOf(const Collider& c) {
  return c.shapes_.empty() ? nullptr : c.shapes_[0]->GetBody();
}

PhysicsNode& Physics::nodeFor(SceneObject& object) {
  if (!object.physics_) {
    object.physics_ = new PhysicsNode(object);
    // Noted now, so that `step` filters the contacts again only if the layer changes later.
    object.physics_->layer = object.layer;
    get().nodes.push_back(object.physics_);
    object.watchPlace();
  }
  return *object.physics_;
}

// The flag keeps a waiting node from being listed twice. `refresh` clears it, so a node that
// changes again during `update` gets another place at the end of the list.
void Physics::change(PhysicsNode& node) {
  if (node.changed) return;
  node.changed = true;
  get().changed.push_back(&node);
}
void Physics::change(SceneObject& object) {
  if (object.physics_) change(*object.physics_);
}
void Physics::changeBelow(SceneObject& object) {
  change(object);
  for (SceneObject* child : object.children_)
    if (child->placeWatched_) changeBelow(*child);
}

// A body also carries the colliders below it, so their shapes have to move to its solid.
void Physics::add(Body& body) {
  nodeFor(body.object()).body = &body;
  changeBelow(body.object());
}
void Physics::add(Collider& collider) {
  PhysicsNode& node = nodeFor(collider.object());
  auto found = std::find(node.colliders.begin(), node.colliders.end(), &collider);
  if (found == node.colliders.end()) node.colliders.push_back(&collider);
  // If it was disabled and enabled again before the next step, its contacts are reported again.
  if (b2Body* solid = solidOf(collider); solid && solid->IsEnabled()) dropShapes(collider);
  change(node);
}

void Physics::remove(Body& body) {
  PhysicsNode* node = body.object().physics_;
  if (!node || node->body != &body) return;
  node->body = nullptr;
  changeBelow(body.object());
  // Has to come last, as it may delete the node. It then also takes it off the list on which it
  // was just put.
  dropIfEmpty(*node);
}
void Physics::remove(Collider& collider) {
  PhysicsNode* node = collider.object().physics_;
  if (!node) return;
  dropShapes(collider);
  std::erase(node->colliders, &collider);
  dropIfEmpty(*node);
}
// Ends the node when it has neither body nor colliders. The solid goes first, because dropping it
// still reads the node's indexed shapes.
void Physics::dropIfEmpty(PhysicsNode& node) {
  if (node.body || !node.colliders.empty()) return;
  dropSolid(node);
  std::erase(made->nodes, &node);
  if (node.changed) std::erase(made->changed, &node);
  node.object.physics_ = nullptr;
  delete &node;
}

// Colliders below a body move with it, so their shapes need no update.
void Physics::updateMovedShapes(SceneObject& object, bool carried) {
  // `carried` says that an active body was met on the way down from the moved object. If a plain
  // parent moves, a body below it is marked, but a collider below that body is not: its place in
  // the solid is the same. A collider moved by itself starts with false and is marked.
  if (PhysicsNode* node = object.physics_) {
    bool carries = node->body && isIn(*node->body);
    if ((carries || !carried) && made->writing != &object) change(*node);
    carried |= carries;
  }
  for (SceneObject* child : object.children_)
    if (child->placeWatched_) updateMovedShapes(*child, carried);
}
void Physics::moved(SceneObject& object) {
  // Tests `made` instead of calling `get`, so that moving an object does not create the world.
  if (made) updateMovedShapes(object, false);
}

// --- Bringing the world up to date ---

void Physics::update() {
  std::vector<PhysicsNode*>& changed = made->changed;
  // A node that was already refreshed for the sake of one below it has lost its flag and is passed
  // over. An index stays valid when the vector grows; an iterator would not.
  for (std::size_t i = 0; i < changed.size(); ++i)  // it may grow
    if (changed[i]->changed) refresh(*changed[i]);
  changed.clear();
}

// Bodies that do not take part are passed over, so the result may be one further up, or null.
PhysicsNode* Physics::nearestBodyAbove(const PhysicsNode& node) {
  for (const SceneObject* o = node.object.parent_; o; o = o->parent_)
    if (o->physics_ && o->physics_->body && isIn(*o->physics_->body)) return o->physics_;
  return nullptr;
}

// Returns the transformation from a collider's object to the solid that has its shapes.
static Affine placeOn(const PhysicsNode& home, const PhysicsNode& node) {
  // The solid has the home object's position and angle itself, so both are taken out here and the
  // scale stays. With the home at (3, 0), turned by 90 degrees and scaled by 2, a child at (1, 0)
  // lies at (2, 0) in the solid, which puts it at (3, 2) in the world.
  Affine place = home.object.toWorld();
  place.shift = {};
  // Uses the angle last noted for the solid, so `place` must have run for the home node before.
  if (home.degrees != 0) place = Affine::make({}, -home.degrees, {1, 1}) * place;
  Affine below;
  for (const SceneObject* o = &node.object; o != &home.object; o = o->parent().get())
    below = Affine::make(o->localPosition(), o->localAngle(), o->localScale()) * below;
  return place * below;
}

// `home` is the node whose solid gets the shapes: this one if it has an active body, else the
// nearest body above, else this one again if a collider takes part.
void Physics::refresh(PhysicsNode& node) {
  node.changed = false;
  const Body* body = node.body && isIn(*node.body) ? node.body : nullptr;
  PhysicsNode* home = body ? &node : nearestBodyAbove(node);
  // The body above goes first, since the shapes need its solid and its angle.
  if (home && home != &node && home->changed) refresh(*home);
  if (home && home != &node && !home->solid) home = nullptr;  // its position is invalid
  bool any = std::any_of(node.colliders.begin(), node.colliders.end(),
                         [](const Collider* c) { return isIn(*c); });
  if (!home && any) home = &node;

  // The node had a solid of its own and now belongs to a body above.
  if (node.solid && home && home != &node) dropSolid(node);
  if (home == &node && !place(node, body)) home = nullptr;
  bool takesPart = home == &node && (!body || body->simulated());
  // Has to come before the loop, which keeps the shapes of inactive colliders only in a solid that
  // is already disabled.
  if (node.solid && !takesPart) enable(node, false);

  Affine on = home && any ? placeOn(*home, node) : Affine();
  for (Collider* c : node.colliders) {
    if (home && isIn(*c))
      build(*c, *home, on);
    else if (b2Body* solid = solidOf(*c); solid && solid->IsEnabled())
      dropShapes(*c);  // in a disabled solid, they stay until it is enabled
  }
  // Comes after building, so that contacts start with the finished shapes, and `enable` can index
  // them all together.
  if (takesPart) enable(node, true);
}

// Returns false if the object has no valid position.
bool Physics::place(PhysicsNode& node, const Body* body) {
  Vec2 at = node.object.position();
  float degrees = node.object.angle();
  // One test does for three numbers, since a sum that contains an infinity or a NaN is never
  // finite.
  if (!std::isfinite(at.x + at.y + degrees)) {
    log::error("a place that is no number", &node.object);
    return false;
  }
  float radians = degrees * degreesToRadians;
  b2BodyType type = body ? b2_dynamicBody : b2_staticBody;
  if (!node.solid) {
    b2BodyDef start;
    start.type = type;
    start.position = toBox2D(at);
    start.angle = radians;
    start.allowSleep = false;
    // Stays disabled until `refresh` has attached the shapes.
    start.enabled = false;
    start.userData.pointer = reinterpret_cast<std::uintptr_t>(&node);
    node.solid = made->box.CreateBody(&start);
    if (body) updateSettings(*node.body);
  } else if (node.solid->GetType() != type) {
    // Box2D deletes a body's contacts when its type changes, though here they go on.
    reports::Replacing replacing;
    node.solid->SetType(type);
    if (body) updateSettings(*node.body);
  }
  // The angle is compared in degrees, as it was given, so that converting it cannot make a
  // difference.
  if (!same(at, node.solid->GetPosition()) || degrees != node.degrees)
    node.solid->SetTransform(toBox2D(at), radians);
  // A move makes the boxes in the tree stale, and a change of type takes shapes from the tree to
  // the moving ones or back.
  refreshIndex(node);
  node.at = at;
  node.degrees = degrees;
  Vec2 scale = node.object.worldScale();
  if (scale.x != node.scale.x || scale.y != node.scale.y) {
    node.scale = scale;
    // A solid has no scale, so it is built into the shapes, also into those of colliders below.
    for (SceneObject* child : node.object.children_) changeBelow(*child);
  }
  return true;
}

void Physics::enable(PhysicsNode& node, bool on) {
  if (node.solid->IsEnabled() == on) return;
  if (on) {
    // Shapes of colliders that were switched off while the solid was disabled are still attached.
    // They go now, or they would start contacts.
    for (b2Fixture *shape = node.solid->GetFixtureList(), *next; shape; shape = next) {
      // Read first, because `drop` may destroy this shape.
      next = shape->GetNext();
      if (Collider& c = colliderOf(*shape); !isIn(c)) {
        std::erase(c.shapes_, shape);
        drop(*shape);
      }
    }
    // Updates colliders that were enabled below it in the meantime.
    for (SceneObject* child : node.object.children_) changeBelow(*child);
  }
  node.solid->SetEnabled(on);
  if (!on) return dropIndexed(node);
  // Has to follow SetEnabled: Box2D gives shapes their bounding boxes only in an enabled body, and
  // the index reads these.
  for (b2Fixture* shape = node.solid->GetFixtureList(); shape; shape = shape->GetNext())
    index(node, *shape);
}

void Physics::index(PhysicsNode& node, b2Fixture& shape) {
  node.indexed.push_back({&shape, made->shapes.add(shape)});
}
void Physics::refreshIndex(PhysicsNode& node) {
  // The leaf is stored again, because it changes when a shape goes between the tree and the list
  // of moving ones.
  for (auto& [shape, leaf] : node.indexed) leaf = made->shapes.update(*shape, leaf);
}
void Physics::dropIndexed(PhysicsNode& node) {
  for (const auto& [shape, leaf] : node.indexed) made->shapes.remove(*shape, leaf);
  node.indexed.clear();
}

void Physics::build(Collider& collider, PhysicsNode& home, const Affine& place) {
  reports::Replacing replacing;
  static std::vector<Piece> pieces;
  pieces.clear();
  collider.addPieces(place, pieces);
  std::vector<b2Fixture*>& shapes = collider.shapes_;
  // Shapes in the right solid are used again in order. With five shapes and three pieces, the last
  // two are dropped and the others compared; with two shapes and three pieces, one is added. In
  // another solid, none is kept.
  std::size_t kept = solidOf(collider) == home.solid ? pieces.size() : 0;
  while (shapes.size() > kept) {
    drop(*shapes.back());
    shapes.pop_back();
  }
  bool reshaped = false;
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    const Piece& piece = pieces[i];
    if (i < shapes.size()) {
      b2Shape* shape = shapes[i]->GetShape();
      // An unchanged shape is left alone, and so are its contacts.
      if (fits(*shape, piece)) continue;
      piece.isCircle() ? assign(*static_cast<b2CircleShape*>(shape), piece)
                       : assign(*static_cast<b2PolygonShape*>(shape), piece);
      reshaped = true;
      continue;
    }
    b2CircleShape circle;
    b2PolygonShape polygon;
    piece.isCircle() ? assign(circle, piece) : assign(polygon, piece);
    b2FixtureDef start;
    start.shape = piece.isCircle() ? static_cast<b2Shape*>(&circle) : &polygon;
    start.friction = 0;
    start.isSensor = collider.isTrigger_;
    start.userData.pointer = reinterpret_cast<std::uintptr_t>(&collider);
    // Box2D copies the shape, so the local ones above may go.
    shapes.push_back(home.solid->CreateFixture(&start));
    // In a disabled solid, `enable` does this later.
    if (home.solid->IsEnabled()) index(home, *shapes.back());
  }
  // Box2D only notices a changed shape after its body has been placed.
  if (!reshaped) return;
  home.solid->SetTransform(home.solid->GetPosition(), home.solid->GetAngle());
  refreshIndex(home);
}

// Box2D resets the body's mass whenever a shape is removed, so it is set again.
void Physics::drop(b2Fixture& shape) {
  // The caller has to take the pointer out of the collider's `shapes_`. The index entry goes
  // before the shape is destroyed, since queries follow it.
  b2Body* solid = shape.GetBody();
  PhysicsNode& node = engine::nodeOf(*solid);
  std::erase_if(node.indexed, [&](const PhysicsNode::Shape& known) {
    if (known.shape != &shape) return false;
    made->shapes.remove(shape, known.leaf);
    return true;
  });
  solid->DestroyFixture(&shape);
  if (node.body) updateSettings(*node.body);
}
void Physics::dropShapes(Collider& collider) {
  for (b2Fixture* shape : collider.shapes_) drop(*shape);
  collider.shapes_.clear();
}
void Physics::dropSolid(PhysicsNode& node) {
  if (!node.solid) return;
  reports::Replacing replacing;
  for (b2Fixture* shape = node.solid->GetFixtureList(); shape; shape = shape->GetNext()) {
    Collider& c = colliderOf(*shape);
    c.shapes_.clear();
    // Colliders of other objects lose their home and are marked to find a new one. Those of this
    // node are left to the caller.
    if (&c.object() != &node.object) change(c.object());
  }
  dropIndexed(node);
  made->box.DestroyBody(node.solid);
  node.solid = nullptr;
}

void Physics::refreshFilter(Collider& c) {
  for (b2Fixture* shape : c.shapes_) shape->Refilter();
  // Box2D only looks for new pairs after something has moved.
  if (b2Body* solid = solidOf(c)) solid->SetTransform(solid->GetPosition(), solid->GetAngle());
}

const std::vector<Piece>& Physics::piecesOf(const Collider& collider) {
  static std::vector<Piece> pieces;
  pieces.clear();
  collider.addPieces(collider.object().toWorld(), pieces);
  return pieces;
}

// --- Bodies ---

void Physics::push(Body& body) {
  // Without a solid nothing is lost: `place` hands over the velocity when it creates one.
  PhysicsNode* node = body.object().physics_;
  if (!node || node->body != &body || !node->solid) return;
  node->solid->SetLinearVelocity(toBox2D(body.velocity_));
  node->solid->SetAngularVelocity(body.spin_ * degreesToRadians);
}

// All bodies are dynamic for Box2D, because only these touch static triggers. Without a mass,
// nothing moves them.
void Physics::updateSettings(Body& body) {
  bool still = body.kind_ == Body::Kind::Static;
  if (still || body.freezePosition_) body.velocity_ = {};
  if (still || body.freezeRotation_) body.spin_ = 0;
  PhysicsNode* node = body.object().physics_;
  if (!node || node->body != &body || !node->solid) return;
  b2Body& solid = *node->solid;
  solid.SetFixedRotation(body.freezeRotation_);
  solid.SetLinearDamping(std::max(body.drag_, 0.f));
  // Takes away the mass set earlier, so static and frozen bodies are left without one.
  solid.ResetMassData();
  if (body.kind_ == Body::Kind::Dynamic && !body.freezePosition_) {
    // A mass of 0 or less counts as 0.001, with a rotational inertia of 0.00005.
    float mass = std::max(body.mass_, 0.001f);
    b2MassData data{mass, {0, 0}, mass * 0.05f};
    solid.SetMassData(&data);
  }
  push(body);
}

void Physics::writeBack(PhysicsNode& node) {
  Body& body = *node.body;
  const b2Body& solid = *node.solid;
  b2Vec2 speed = solid.GetLinearVelocity();
  body.velocity_ = {speed.x, speed.y};
  body.spin_ = solid.GetAngularVelocity() * radiansToDegrees;
  // The solid is the source of this move, so its node need not be marked. Bodies below it still
  // are, as they have solids of their own.
  made->writing = &node.object;
  if (b2Vec2 at = solid.GetPosition(); !same(node.at, at)) {
    node.at = {at.x, at.y};
    node.object.position({at.x, at.y, node.object.position().z});
  }
  if (body.spin_ != 0) {
    node.degrees = solid.GetAngle() * radiansToDegrees;
    node.object.angle(node.degrees);
  }
  made->writing = nullptr;
}

void Physics::step(float seconds) {
  if (!made) return;
  for (PhysicsNode* node : made->nodes) {
    if (node->layer != node->object.layer) {
      node->layer = node->object.layer;
      for (Collider* c : node->colliders) refreshFilter(*c);
    }
    if (std::size_t parts = node->object.components().size(); node->parts != parts) {
      // `parts` is 0 until the first look, so a new node does not count as a change.
      if (node->parts) reports::listenersChanged();
      node->parts = parts;
      node->listens = reports::listens(node->object);
    }
  }
  b2World& box = world();
  // Without time to pass, pending changes have still been applied above.
  if (seconds > 0) box.Step(seconds, 6, 2);
  for (PhysicsNode* node : made->nodes)
    if (node->body && node->solid && node->solid->IsEnabled() && isIn(*node->body))
      writeBack(*node);
}

void Physics::showAt(SceneObject& object, Vec3 localPosition) {
  object.localPosition_ = localPosition;
  object.forgetPlace();
}

void physicsMoved(SceneObject& object) { Physics::moved(object); }

void steps::simulate(float delta) {
  const ProfileScope effort(ProfileScope::Physics);
  Physics::step(delta);
}
void steps::forgetPhysics() { Physics::forget(); }

}  // namespace engine
