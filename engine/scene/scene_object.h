#pragma once

#include <span>
#include <typeinfo>

#include "engine/core/component.h"

namespace engine {

struct PhysicsNode;

// A thing in a scene: a name, a place, components, and children that move along with it. Templates
// are such trees, too, but searches do not find them, and their components get no callbacks.
class SceneObject final : public Object {
 public:
  // Identity
  std::string name;
  std::string tag = "Untagged";
  int layer = 0;  // physics layer, see layers.h
  // The name without "(Clone)", which is that of its template.
  std::string templateName() const;
  bool isTemplate() const;
  // Empty for templates.
  Ref<Scene> scene() const;

  // Activity. setActive calls all callbacks before it returns.
  bool isActive() const { return active_; }
  bool isActiveInHierarchy() const { return activeInHierarchy_; }
  void setActive(bool on);

  // Place: in the world, and relative to the parent. Angles are degrees about the z axis.
  Vec3 position() const;
  void position(Vec3 world);
  float angle() const;
  void angle(float world);
  Vec3 localPosition() const { return rect_ ? placeInRect() : localPosition_; }
  void localPosition(Vec3 position);
  float localAngle() const { return localAngle_; }
  void localAngle(float degrees);
  Vec2 localScale() const { return localScale_; }
  void localScale(Vec2 scale);
  void localScale(float scale) { localScale({scale, scale}); }
  Vec2 worldScale() const;
  const Affine& toWorld() const;  // from local to world coordinates
  Vec2 pointToWorld(Vec2 local) const { return toWorld().point(local); }
  Vec2 pointToLocal(Vec2 world) const { return toWorld().inverse().point(world); }
  Vec2 forward() const { return Vec2::fromAngle(angle()); }  // the local x axis
  // Increases when the object has moved since its world place was last used, also by its parents.
  std::uint32_t placeVersion() const { return placeVersion_; }

  // Hierarchy
  enum class Keep : int { WorldPlace, LocalPlace };
  Ref<SceneObject> parent() const { return Ref<SceneObject>(parent_); }
  void setParent(Ref<SceneObject> parent, Keep keep = Keep::WorldPlace);  // empty: becomes a root
  std::span<SceneObject* const> children() const { return children_; }    // copy it before changing
  int childCount() const { return int(children_.size()); }
  Ref<SceneObject> child(int index) const;
  Ref<SceneObject> child(std::string_view path) const;  // "weapon" or "body/hand/weapon"
  int siblingIndex() const;
  void siblingIndex(int index);                     // past the end: the last
  bool isBelow(const SceneObject& ancestor) const;  // itself counts

  // Components, in the order in which they were added. Searches go depth first, the object
  // itself first, and also find classes that derive from T or implement it.
  enum class Inactive : int { Skip, Include };
  template <class T>
  T& add() {
    return static_cast<T&>(add(typeid(T)));
  }
  Component& add(const std::type_info& info);
  Component& add(const Type& type);
  void remove(Component& component);
  std::span<Component* const> components() const { return components_; }
  template <class T>
  Ref<T> get() const {
    for (Component* c : components_)
      if (T* found = life::cast<T>(c)) return Ref<T>(found);
    return {};
  }
  template <class T>
  std::vector<Ref<T>> getAll() const {
    std::vector<Ref<T>> all;
    for (Component* c : components_)
      if (T* found = life::cast<T>(c)) all.push_back(Ref<T>(found));
    return all;
  }
  template <class T>
  Ref<T> getInChildren(Inactive inactive = Inactive::Skip) const {
    if (inactive == Inactive::Skip && !activeInHierarchy_ && !isTemplate()) return {};
    if (Ref<T> own = get<T>()) return own;
    for (SceneObject* child : children_)
      if (Ref<T> below = child->getInChildren<T>(inactive)) return below;
    return {};
  }
  template <class T>
  std::vector<Ref<T>> getAllInChildren(Inactive inactive = Inactive::Skip) const {
    std::vector<Ref<T>> all;
    collect(inactive, all);
    return all;
  }
  template <class T>
  Ref<T> getInParents() const {
    for (const SceneObject* o = this; o; o = o->parent_)
      if (Ref<T> found = o->get<T>()) return found;
    return {};
  }

  // Calls the operation on every component whose class lists it. Returns false if there is none.
  bool send(std::string_view operation, const Argument& argument = {});

  // For previews: excludes the object and everything below it from drawing, physics, searches and
  // saves, while their components keep running.
  void setIsolated(bool on);
  bool isIsolated() const { return isolated_; }

  // From now on, physicsMoved() is called when the object or a parent is moved, isolated or
  // destroyed.
  void watchPlace();

 private:
  friend struct Lifecycle;
  friend struct TreeBuilder;
  friend class Component;
  friend struct Physics;
  friend struct Drawing;
  friend class RectTransform;

  SceneObject();
  ~SceneObject() override;

  template <class T>
  void collect(Inactive inactive, std::vector<Ref<T>>& all) const {
    if (inactive == Inactive::Skip && !activeInHierarchy_ && !isTemplate()) return;
    for (Component* c : components_)
      if (T* found = life::cast<T>(c)) all.push_back(Ref<T>(found));
    for (SceneObject* child : children_) child->collect(inactive, all);
  }
  Vec3 placeInRect() const;
  void placeChanged();
  void forgetPlace();
  std::vector<SceneObject*>* siblings() const;  // including itself; null for a template's root

  SceneObject* parent_ = nullptr;
  std::vector<SceneObject*> children_;
  std::vector<Component*> components_;
  Scene* scene_ = nullptr;

  Vec3 localPosition_;
  float localAngle_ = 0;
  Vec2 localScale_{1, 1};
  mutable Affine world_;
  mutable float worldZ_ = 0;
  mutable bool worldKnown_ = false;
  std::uint32_t placeVersion_ = 0;
  RectTransform* rect_ = nullptr;  // null outside the interface
  std::uint32_t order_;            // for callbacks: by age, but always after the parent

  bool active_ = true, activeInHierarchy_ = false;
  bool isolatedHere_ = false, isolated_ = false;
  bool placeWatched_ = false;       // by physics, here or below
  PhysicsNode* physics_ = nullptr;  // null without body and colliders
  enum class Life : std::uint8_t { Lives, Dying, Over };
  Life life_ = Life::Lives;  // dying: until its last callbacks have run
  bool template_ = false;    // set on every object of a template's tree
};

// Create, copy and destroy scene objects. The callbacks `created` and `enabled` run before the call
// returns. In a scene that is being unloaded, nothing is created, and the result is empty.
Ref<SceneObject> createObject(std::string name, Ref<SceneObject> parent = {});
// Creates the root of a template: a tree outside all scenes, whose components get no callbacks.
Ref<SceneObject> createTemplate(std::string name);
struct Place {
  Vec3 position;
  float angle = 0;
};
// Copies a template or a live object. The place is in the world; without one, the copy keeps the
// model's own, relative to the parent.
Ref<SceneObject> spawn(const Ref<SceneObject>& model, Ref<SceneObject> parent = {});
Ref<SceneObject> spawn(const Ref<SceneObject>& model, Place place, Ref<SceneObject> parent = {});
template <class T>
Ref<T> spawn(const Ref<T>& component, Place place, Ref<SceneObject> parent = {}) {
  Ref<SceneObject> made = spawn(Ref<SceneObject>(&component->object()), place, parent);
  return made ? made->template get<T>() : Ref<T>();
}

// Empties all references to the object and everything below it at once. Their last callbacks run at
// the end of the frame; then they are deleted.
void destroy(const Ref<SceneObject>& object);
void destroy(const Ref<SceneObject>& object, double seconds, Clock clock = Clock::Game);
void destroy(const Ref<Component>& component);

template <class T>
Ref<T> Component::get() const {
  return object_->get<T>();
}

}  // namespace engine
