#pragma once

#include <box2d/b2_body.h>
#include <box2d/b2_dynamic_tree.h>
#include <box2d/b2_fixture.h>

#include <vector>

#include "engine/core/types/values.h"
#include "engine/physics/collider.h"
#include "engine/scene/scene_object.h"

namespace engine {

inline Collider& colliderOf(b2Fixture& shape) {
  return *reinterpret_cast<Collider*>(shape.GetUserData().pointer);
}

// Finds shapes for queries. Only shapes that stand still are in a tree. The few moving ones
// (creatures, missiles, and the circles in which they notice others) are in a list: in a crowd they
// overlap, and every query about a wall would have to visit all of them.
class ShapeIndex {
 public:
  static constexpr int moves = -1;  // returned instead of a leaf

  int add(b2Fixture& shape) {
    if (!isMoving(shape)) return still_.CreateProxy(shape.GetAABB(0), &shape);
    moving_.push_back({&shape, &colliderOf(shape).object()});
    return moves;
  }
  void remove(b2Fixture& shape, int leaf) {
    if (leaf != moves) return still_.DestroyProxy(leaf);
    moving_.erase(std::ranges::find(moving_, &shape, &Moving::shape));
  }
  // Call this when the shape or its body has changed.
  int update(b2Fixture& shape, int leaf) {
    if (isMoving(shape) != (leaf == moves)) {
      remove(shape, leaf);
      return add(shape);
    }
    if (leaf != moves) still_.MoveProxy(leaf, shape.GetAABB(0), {0, 0});
    return leaf;
  }

  // Visits all shapes on the given layers that touch the box, and perhaps others.
  template <class Visitor>
  void inBox(const b2AABB& box, LayerMask layers, Visitor visit) const {
    struct Found {
      const b2DynamicTree& tree;
      LayerMask layers;
      Visitor& visit;
      bool QueryCallback(int leaf) {
        auto& shape = *static_cast<b2Fixture*>(tree.GetUserData(leaf));
        if (isOn(colliderOf(shape).object(), layers)) visit(shape);
        return true;
      }
    } found{still_, layers, visit};
    still_.Query(&found, box);
    for (const Moving& one : moving_)
      if (isOn(*one.object, layers)) visit(*one.shape);
  }

  // The same for a ray. The visitor returns the part of the ray that is still of interest.
  template <class Visitor>
  void onRay(b2RayCastInput ray, LayerMask layers, Visitor visit) const {
    struct Found {
      const b2DynamicTree& tree;
      LayerMask layers;
      Visitor& visit;
      float left;
      float RayCastCallback(const b2RayCastInput& ray, int leaf) {
        auto& shape = *static_cast<b2Fixture*>(tree.GetUserData(leaf));
        return left = isOn(colliderOf(shape).object(), layers) ? visit(ray, shape) : left;
      }
    } found{still_, layers, visit, ray.maxFraction};
    still_.RayCast(&found, ray);
    ray.maxFraction = found.left;
    for (const Moving& one : moving_)
      if (ray.maxFraction > 0 && isOn(*one.object, layers))
        ray.maxFraction = visit(ray, *one.shape);
  }

 private:
  struct Moving {
    b2Fixture* shape;
    const SceneObject* object;
  };
  static bool isOn(const SceneObject& object, LayerMask layers) {
    return layers.has(object.layer & 31);
  }
  static bool isMoving(const b2Fixture& shape) {
    return shape.GetBody()->GetType() != b2_staticBody;
  }

  b2DynamicTree still_;
  std::vector<Moving> moving_;
};

}  // namespace engine
