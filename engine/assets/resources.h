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

// The same by the class's name, "Mob" or "engine::Sprite".
Ref<Object> findObject(std::string_view path, std::string_view className);
std::vector<Ref<Object>> allOf(std::string_view className);

// Reads the folder's index; the files themselves are read when somebody asks for them. What was
// loaded before is forgotten.
void open(const std::string& contentFolder);

// For facilities whose assets come from elsewhere, such as pictures and sounds: after open().
// `make` runs when the asset is first asked for. An asset of the same path that content/ has too
// takes its place.
void offer(std::string path, std::string_view className, std::function<Asset*()> make);

// Mistakes in content, for the checker: file, line, field and what is wrong. They are logged too.
struct Mistake {
  std::string file;
  int line = 0;
  std::string field, message;
  friend bool operator==(const Mistake&, const Mistake&) = default;
};
const std::vector<Mistake>& mistakes();
// Loads every scene, template, asset and text table, so that all mistakes are known.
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
