#pragma once

#include <mutex>
#include <string>
#include <unordered_map>

#include "tools/bake/drawing/pixels.h"

namespace bake {

// The package of flat icons, each a square of 512 units. Read when it is first needed.
class Icons {
 public:
  static constexpr float box = 512;

  explicit Icons(std::string file) : path(std::move(file)) {}

  // Returns how much of each pixel the icon covers. It is drawn `size` pixels large, with a margin.
  Field coverage(const std::string& name, int size, int margin);

 private:
  void load();

  std::string path;
  std::once_flag loaded;
  std::unordered_map<std::string, std::string> bodies;
};

}  // namespace bake
