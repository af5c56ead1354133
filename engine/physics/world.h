#pragma once

#include <memory>
#include <vector>

#include "engine/physics/collider.h"

class b2Body;
class b2World;

namespace engine {

class ShapeIndex;

// What the physics world knows of an object with a body or colliders. It exists from the first
// time that one of them is switched on until the last one is destroyed.
struct PhysicsNode {
  explicit PhysicsNode(SceneObject& o) : object(o) {}

  SceneObject& object;
  Body* body = nullptr;
  std::vector<Collider*> colliders;

  // Stands at the object's place: for its body, or for colliders that no body carries. It also has
  // the shapes of colliders below a body.
  b2Body* solid = nullptr;
  struct Shape {
    b2Fixture* shape;
    int leaf;
  };
  std::vector<Shape> indexed;  // the solid's shapes, while it takes part
  Vec2 at;                     // where it was put last
  float degrees = 0;
  Vec2 scale{1, 1};  // for which its shapes were made

  int layer = 0;
  std::size_t parts = 0;     // how many components it had when `listens` was found out
  std::uint8_t listens = 0;  // see reports.h
  bool changed = false;      // waits for Physics::update
};

// The world behind all queries and steps. Components only note that something changed; the world
// follows before anybody looks at it.
struct Physics {
  static b2World& world();
  static const ShapeIndex& shapes();
  static void followTilemaps();  // whose cells changed
  static void step(float seconds);
  static void forget();

  // Components that come, go or change
  static void add(Body& body);
  static void add(Collider& collider);
  static void remove(Body& body);
  static void remove(Collider& collider);
  static void change(SceneObject& object);
  static void changeBelow(SceneObject& object);  // itself included
  static void moved(SceneObject& object);
  static void push(Body& body);    // its velocities are new
  static void settle(Body& body);  // its mass, drag and what it may do are new
  // Contacts end for good, even if the shapes are back before the next step.
  static void dropShapes(Collider& collider);
  static void filterAgain(Collider& collider);

  // Takes part: switched on, not destroyed, no preview.
  static bool isIn(const Component& component);
  static PhysicsNode* nodeOf(const SceneObject& object);
  static b2Body* solidOf(const Collider& collider);  // none: it is not in the world
  static bool isCompound(const Collider& c) { return c.shapes_.size() > 1; }
  // Changes what pictures see of its place, and nothing else.
  static void showAt(SceneObject& object, Vec3 localPosition);
  // In world axes; valid until the next call.
  static const std::vector<Piece>& piecesOf(const Collider& collider);

 private:
  struct World;
  static std::unique_ptr<World> made;
  static World& get();

  static PhysicsNode& nodeFor(SceneObject& object);
  static void change(PhysicsNode& node);
  static void update();
  static void refresh(PhysicsNode& node);
  static PhysicsNode* homeAbove(const PhysicsNode& node);
  static bool place(PhysicsNode& node, const Body* body);
  static void enable(PhysicsNode& node, bool on);
  static void build(Collider& collider, PhysicsNode& home, const Affine& place);
  static void index(PhysicsNode& node, b2Fixture& shape);
  static void indexAgain(PhysicsNode& node);
  static void dropIndexed(PhysicsNode& node);
  static void drop(b2Fixture& shape);
  static void dropSolid(PhysicsNode& node);
  static void dropIfEmpty(PhysicsNode& node);
  static void walkMoved(SceneObject& object, bool carried);
  static void writeBack(PhysicsNode& node);
};

}  // namespace engine
