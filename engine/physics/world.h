#pragma once

#include <memory>
#include <vector>

#include "engine/physics/collider.h"

class b2Body;
class b2World;

namespace engine {

class ShapeIndex;

// What the physics world knows about an object with a body or colliders. Exists from the time when
// one of these is first enabled until the last one is destroyed.
struct PhysicsNode {
  explicit PhysicsNode(SceneObject& o) : object(o) {}

  SceneObject& object;
  Body* body = nullptr;
  std::vector<Collider*> colliders;

  // At the object's position, for its body or for colliders without one. A body's `solid` also has
  // the shapes of the colliders below it.
  b2Body* solid = nullptr;
  struct Shape {
    b2Fixture* shape;
    int leaf;
  };
  std::vector<Shape> indexed;  // the shapes of `solid`, while it is enabled
  Vec2 at;                     // last position given to `solid`
  float degrees = 0;
  Vec2 scale{1, 1};  // scale for which the shapes were built

  int layer = 0;
  std::size_t parts = 0;     // number of components when `listens` was determined
  std::uint8_t listens = 0;  // see reports.h
  bool changed = false;      // waits for Physics::update
};

// The physics world behind all steps and queries. Components only note their changes, which are
// applied before the next step or query.
struct Physics {
  static b2World& world();
  static const ShapeIndex& shapes();
  static void followTilemaps();  // updates colliders whose cells changed
  static void step(float seconds);
  static void forget();

  // To be called when components are added, removed or changed
  static void add(Body& body);
  static void add(Collider& collider);
  static void remove(Body& body);
  static void remove(Collider& collider);
  static void change(SceneObject& object);
  static void changeBelow(SceneObject& object);  // including itself
  static void moved(SceneObject& object);
  static void push(Body& body);            // after its velocity was set
  static void updateSettings(Body& body);  // after its mass, drag or freedom was set
  // Ends all contacts for good, even if the shapes return before the next step.
  static void dropShapes(Collider& collider);
  static void refreshFilter(Collider& collider);

  // Whether the component takes part: enabled, not destroyed, and not in a preview.
  static bool isIn(const Component& component);
  static PhysicsNode* nodeOf(const SceneObject& object);
  static b2Body* solidOf(const Collider& collider);  // null: not in the world
  static bool isCompound(const Collider& c) { return c.shapes_.size() > 1; }
  // Moves the object for drawing only; no other code notices.
  static void showAt(SceneObject& object, Vec3 localPosition);
  // In world coordinates; valid until the next call.
  static const std::vector<Piece>& piecesOf(const Collider& collider);

 private:
  struct World;
  static std::unique_ptr<World> made;
  static World& get();

  static PhysicsNode& nodeFor(SceneObject& object);
  static void change(PhysicsNode& node);
  static void update();
  static void refresh(PhysicsNode& node);
  static PhysicsNode* nearestBodyAbove(const PhysicsNode& node);
  static bool place(PhysicsNode& node, const Body* body);
  static void enable(PhysicsNode& node, bool on);
  static void build(Collider& collider, PhysicsNode& home, const Affine& place);
  static void index(PhysicsNode& node, b2Fixture& shape);
  static void refreshIndex(PhysicsNode& node);
  static void dropIndexed(PhysicsNode& node);
  static void drop(b2Fixture& shape);
  static void dropSolid(PhysicsNode& node);
  static void dropIfEmpty(PhysicsNode& node);
  static void updateMovedShapes(SceneObject& object, bool carried);
  static void writeBack(PhysicsNode& node);
};

}  // namespace engine
