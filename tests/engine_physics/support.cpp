/*
 * Builds the objects of the physics tests from a Thing: an ear, a body if it moves, and a circle.
 * Colliders that were found are turned into names in the same order.
 */
#include "support.h"

#include "engine/core/types/type.h"

COMPONENT(Ear)
COMPONENT(PatientEar)
COMPONENT(Saviour)

Ref<SceneObject> make(const Thing& thing, const Ref<SceneObject>& parent) {
  Ref<SceneObject> o = createObject(thing.name, parent);
  o->position(thing.at);
  o->layer = thing.layer;
  o->add<Ear>();
  // A child without a body moves with its parent's.
  if (thing.moves) o->add<Body>();
  auto& circle = o->add<CircleCollider>();
  circle.radius(thing.radius);
  circle.isTrigger(thing.solid == Solid::No);
  circle.group(thing.group);
  return o;
}
Ref<SceneObject> make(const Thing& thing) { return make(thing, {}); }

std::vector<std::string> names(const std::vector<Ref<Collider>>& found) {
  std::vector<std::string> all;
  for (const Ref<Collider>& c : found) all.push_back(c->object().name);
  return all;
}
