#pragma once

#include "engine/scene/scene_object.h"

namespace engine {

// A loaded scene: its objects without a parent.
class Scene final : public Object {
 public:
  const std::string& name() const { return name_; }
  std::span<SceneObject* const> roots() const { return roots_; }
  double loadedAt() const { return loadedAt_; }  // game time

 private:
  friend struct Lifecycle;
  friend class SceneObject;
  std::string name_;
  std::vector<SceneObject*> roots_;
  double loadedAt_ = 0;
  bool unloading_ = false;
};

// Names of scenes are compared without regard to case.
namespace scenes {

bool exists(std::string_view name);
std::vector<std::string> names();  // of all that exist, sorted
Ref<Scene> loaded(std::string_view name);
bool isUnloading(const Ref<Scene>& scene);

// Replaces all scenes at the end of the frame. An unknown name throws.
void load(std::string_view name);
void cancelLoad();              // if the requested scene has not been loaded yet
extern std::string lastResort;  // loaded in place of a scene whose file is broken; empty: none

// A scene that is loaded in addition to others, over several frames. It waits until `activate` is
// true.
struct Loading {
  bool done = false;
  bool failed = false;  // its file is broken: done, but nothing was loaded
  float progress = 0;
  bool activate = true;
};
std::shared_ptr<Loading> loadInBackground(std::string_view name);
void unload(const Ref<Scene>& scene);
// An empty scene, made by code.
Ref<Scene> create(std::string name);

// The scene to which new objects are added.
Ref<Scene> active();
void setActive(const Ref<Scene>& scene);

// Lets an object without parent survive all scene changes, or gives it back to a scene.
void keep(const Ref<SceneObject>& object);
void move(const Ref<SceneObject>& object, const Ref<Scene>& scene);

extern Event<Ref<Scene>> onLoaded, onUnloaded;

}  // namespace scenes

// Searches all loaded scenes. Results are sorted by age, oldest first.
template <class T>
std::vector<Ref<T>> findAll(SceneObject::Inactive inactive = SceneObject::Inactive::Skip);
template <class T>
Ref<T> findFirst(SceneObject::Inactive inactive = SceneObject::Inactive::Skip);
std::vector<Ref<SceneObject>> findByTag(std::string_view tag);
Ref<SceneObject> findByName(std::string_view name);

// Returns all live components of a class and of those derived from it.
std::vector<Component*> componentsOf(const std::type_info& info, SceneObject::Inactive inactive);

template <class T>
std::vector<Ref<T>> findAll(SceneObject::Inactive inactive) {
  std::vector<Ref<T>> all;
  for (Component* c : componentsOf(typeid(T), inactive)) all.push_back(Ref<T>(life::cast<T>(c)));
  return all;
}
template <class T>
Ref<T> findFirst(SceneObject::Inactive inactive) {
  std::vector<Component*> all = componentsOf(typeid(T), inactive);
  return all.empty() ? Ref<T>() : Ref<T>(life::cast<T>(all[0]));
}

}  // namespace engine
