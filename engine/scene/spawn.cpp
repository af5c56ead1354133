/*
 * Creates objects, copies models and passes on requests to destroy. New objects take one path: the
 * scene is chosen from the parent or else is the active one, the object is made outside it, and
 * Lifecycle::move puts it in. Templates skip that last step and so stay without a scene.
 */
#include "engine/assets/tree_loader.h"
#include "engine/core/later.h"
#include "engine/scene/lifecycle.h"
#include "engine/ui/rect_transform.h"

namespace engine {

namespace {

// Nothing can be created in a scene that is being unloaded, nor while scenes change.
bool isClosed(const SceneObject* parent, const Scene* scene) {
  // Without a scene there are two cases: a parent that is part of a template, which may grow, or
  // no parent and no active scene, where nothing can be created.
  return scene ? Lifecycle::isUnloading(*scene) : !parent;
}

}  // namespace

Ref<SceneObject> Lifecycle::spawn(SceneObject& model, const Place* place, SceneObject* parent) {
  Scene* scene = parent ? parent->scene_ : activeScene();
  if (isClosed(parent, scene)) return {};
  SceneObject& made = *TreeBuilder::copy(model);
  // templateName removes an existing mark, so a copy of a copy does not collect a second one.
  made.name = model.templateName() + " (Clone)";
  if (place) {
    // The place is complete before `move`, so callbacks that run there see the final one.
    made.localPosition_ = place->position;
    made.localAngle_ = place->angle;
    if (parent) {
      Vec2 at = parent->toWorld().inverse().point(place->position);
      made.localPosition_ = {at.x, at.y, place->position.z - parent->position().z};
      made.localAngle_ -= parent->angle();
    }
    // A rectangle's x and y come from `rect_`, so setting localPosition_ alone would not place it.
    if (made.rect_) made.rect_->moveTo(made.localPosition_, parent);
  }
  move(made, parent, scene);
  return Ref<SceneObject>(&made);
}

Ref<SceneObject> createObject(std::string name, Ref<SceneObject> parent) {
  Scene* scene = parent ? parent->scene().get() : Lifecycle::activeScene();
  if (isClosed(parent.get(), scene)) return {};
  SceneObject& made = Lifecycle::make(std::move(name));
  Lifecycle::move(made, parent.get(), scene);
  return Ref<SceneObject>(&made);
}

Ref<SceneObject> createTemplate(std::string name) {
  return Ref<SceneObject>(&Lifecycle::make(std::move(name)));
}

Ref<SceneObject> spawn(const Ref<SceneObject>& model, Ref<SceneObject> parent) {
  return Lifecycle::spawn(*model, nullptr, parent.get());
}
Ref<SceneObject> spawn(const Ref<SceneObject>& model, Place place, Ref<SceneObject> parent) {
  return Lifecycle::spawn(*model, &place, parent.get());
}

void destroy(const Ref<SceneObject>& object) {
  if (object) Lifecycle::destroy(*object);
}
void destroy(const Ref<SceneObject>& object, double seconds, Clock clock) {
  if (seconds <= 0) return destroy(object);
  if (object)
    delayed::add(
        Ref<Object>(object), {}, seconds, [object] { destroy(object); }, clock);
}
void destroy(const Ref<Component>& component) {
  if (component) Lifecycle::removeLater(*component);
}

}  // namespace engine
