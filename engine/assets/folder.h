#pragma once

#include "engine/assets/resources.h"

namespace engine::resources {

// Like allOf, but only reads one folder, such as "Mobs/".
std::vector<Ref<Object>> allIn(std::string_view folder, std::string_view className);

template <class T>
std::vector<Ref<T>> allIn(std::string_view folder) {
  std::vector<Ref<T>> found;
  for (const Ref<Object>& o : allIn(folder, className<T>())) found.push_back(as<T>(o));
  return found;
}

}  // namespace engine::resources
