#pragma once

#include "engine/core/asset.h"
#include "engine/scene/scene_object.h"

namespace engine {

class TextAsset : public Asset {
 public:
  std::string text;
};

// Everything that lies under content/, by its path without extension. Lookup trims, turns "\"
// into "/" and tries the whole path, then the last segment. The same path gives the same object.
// Names come from saves, peers and maps too: they are keys of this index, never file paths.
namespace resources {

// None when it is missing or of another class. T is an asset class, SceneObject for a template,
// or a component class: then the template whose root bears it.
template <class T>
Ref<T> find(std::string_view path);
// All assets of a class, or all templates whose root has the component; in a stable order.
template <class T>
std::vector<Ref<T>> all();
bool exists(std::string_view path);
// Of an asset or a template; empty for what was made while playing.
std::string pathOf(const Object& resource);

Ref<Object> findObject(std::string_view path, const std::type_info& kind);
std::vector<Ref<Object>> allOf(const std::type_info& kind);

template <class T>
Ref<T> find(std::string_view path) {
  return as<T>(findObject(path, typeid(T)));
}
template <class T>
std::vector<Ref<T>> all() {
  std::vector<Ref<T>> found;
  for (const Ref<Object>& o : allOf(typeid(T))) found.push_back(as<T>(o));
  return found;
}

}  // namespace resources
}  // namespace engine
