#pragma once

#include <string>
#include <vector>

#include "tools/bake/drawing/picture.h"

namespace bake {

struct AtlasEntry {
  std::string name;
  Picture picture;
};

struct AtlasPage {
  std::string colour, normal;  // files as described in baked_format.h; normal may be empty
};

struct Atlas {
  std::vector<AtlasPage> pages;
  std::string pictures;  // JSON: the "pictures" of the index
};

// Puts pictures on as few pages as possible. Equal pictures share their place.
Atlas buildAtlas(std::vector<AtlasEntry> entries);

}  // namespace bake
