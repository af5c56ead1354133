#pragma once

#include <mutex>
#include <string>
#include <unordered_map>

#include "tools/bake/drawing/pixels.h"

namespace bake {

// The package of flat icons, each drawn in a square of 512 units. It is read when first needed.
class Icons {
 public:
  static constexpr float box = 512;

  explicit Icons(std::string file) : path(std::move(file)) {}

  // How much of each pixel of a square picture the icon covers. It is drawn `size` px large, with
  // the same margin on all sides.
  Field coverage(const std::string& name, int size, int margin);

 private:
  void load();

  std::string path;
  std::once_flag loaded;
  std::unordered_map<std::string, std::string> bodies;
};

}  // namespace bake
