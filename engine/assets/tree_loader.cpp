/*
 * Builds, copies and deletes trees of objects by writing their links and fields directly. copy()
 * works in two passes: copyObjects first makes the whole tree and notes which copy belongs to
 * which model, then copyFields fills in the components. Only after the first pass does each
 * reference within the model have a counterpart to point to.
 */
#include "engine/assets/tree_loader.h"

#include "engine/assets/content.h"
#include "engine/core/types/fields.h"

namespace engine {

SceneObject* TreeBuilder::make(SceneObject* parent) {
  auto* object = new SceneObject;
  object->parent_ = parent;
  if (parent) parent->children_.push_back(object);
  return object;
}

Component& TreeBuilder::add(SceneObject& object, const Type& type) {
  auto* component = static_cast<Component*>(type.makeObject());
  component->object_ = &object;
  object.components_.push_back(component);
  // Runs with object_ and the list already set, but before enable() and copyFields, so in a copy
  // it sees a new component's defaults.
  component->attached();
  return *component;
}

void TreeBuilder::enable(Component& component, bool on) { component.enabled_ = on; }
void TreeBuilder::activate(SceneObject& object, bool on) { object.active_ = on; }

void TreeBuilder::place(SceneObject& object, Vec3 position, float angle, Vec2 scale) {
  object.localPosition_ = position;
  object.localAngle_ = angle;
  object.localScale_ = scale;
}

void TreeBuilder::markTemplate(SceneObject& tree) {
  tree.template_ = true;
  for (SceneObject* child : tree.children_) markTemplate(*child);
}

// Each list is emptied before its contents are deleted, so a destructor that looks at it finds no
// dangling pointers. The tree is not taken out of a parent's children_, so pass a root.
void TreeBuilder::discard(SceneObject* tree) {
  for (SceneObject* child : std::exchange(tree->children_, {})) discard(child);
  for (Component* component : std::exchange(tree->components_, {})) delete component;
  delete tree;
}

namespace {

struct Pair {
  const Component* model;
  Component* copy;
  const Type* type;
};

}  // namespace

static SceneObject* copyObjects(const SceneObject& model, SceneObject* parent,
                                CopiedObjects& copied, std::vector<Pair>& components) {
  SceneObject* copy = TreeBuilder::make(parent);
  copied.add(model, *copy);
  copy->name = model.name;
  copy->tag = model.tag;
  copy->layer = model.layer;
  TreeBuilder::activate(*copy, model.isActive());
  TreeBuilder::place(*copy, model.localPosition(), model.localAngle(), model.localScale());
  for (const Component* c : model.components()) {
    const Type& type = c->type();
    Component& made = TreeBuilder::add(*copy, type);
    TreeBuilder::enable(made, c->isEnabled());
    copied.add(*c, made);
    components.push_back({c, &made, &type});
  }
  for (const SceneObject* child : model.children()) copyObjects(*child, copy, copied, components);
  return copy;
}

SceneObject* TreeBuilder::copy(const SceneObject& model) {
  // Kept between calls to save allocations, so one copy must be finished before the next begins.
  static std::vector<Pair> components;
  components.clear();
  CopiedObjects copied;
  SceneObject* copy = copyObjects(model, nullptr, copied, components);
  for (const Pair& p : components) copyFields(*p.type, p.copy, p.model, &copied);
  return copy;
}

}  // namespace engine
