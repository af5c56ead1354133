#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/scene/scene_object.h"

namespace engine {

class TextAsset : public Asset {
 public:
  std::string text;
};

// All files under content/, by path without extension. Lookup trims the path, turns "\" into "/",
// and tries the whole path, then its last segment. The same path always gives the same object. Some
// paths come from other players, so they are never used to open files.
namespace resources {

// Returns an empty reference if it is missing or of another class. T is an asset class, SceneObject
// for a template, or a component class, for a template whose root has that component.
template <class T>
Ref<T> find(std::string_view path);
// Returns all assets of a class, or all templates whose root has the component, in a fixed order.
template <class T>
std::vector<Ref<T>> all();
bool exists(std::string_view path);
// Returns the path of an asset or template; empty for those created at run time.
std::string pathOf(const Object& resource);

// The same, with the class given by name: "Mob" or "engine::Sprite".
Ref<Object> findObject(std::string_view path, std::string_view className);
std::vector<Ref<Object>> allOf(std::string_view className);

// Replaces everything by the resources in this folder. Files are only read when they are needed.
void open(const std::string& contentFolder);

// Adds an asset that does not come from content/, such as a picture or sound. `make` runs when it
// is first needed. Call this after open(). If content/ has an asset with the same path, that one is
// used.
void registerAsset(std::string path, std::string_view className, std::function<Asset*()> make);

// Mistakes in content, for the checker. They are also logged.
struct Mistake {
  std::string file;
  int line = 0;
  std::string field, message;
  friend bool operator==(const Mistake&, const Mistake&) = default;
};
const std::vector<Mistake>& mistakes();
// Loads every scene, template, asset and text table, to find all mistakes.
const std::vector<Mistake>& checkAll();
void report(Mistake mistake);

template <class T>
Ref<T> find(std::string_view path) {
  return as<T>(findObject(path, className<T>()));
}
template <class T>
std::vector<Ref<T>> all() {
  std::vector<Ref<T>> found;
  for (const Ref<Object>& o : allOf(className<T>())) found.push_back(as<T>(o));
  return found;
}

}  // namespace resources
}  // namespace engine
