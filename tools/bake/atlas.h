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
  std::string colour, normal;  // files as baked_format.h describes them; normal may be empty
};

struct Atlas {
  std::vector<AtlasPage> pages;
  std::string pictures;  // JSON, the "pictures" of the index
};

// Lays pictures out on as few pages as it can. Equal pictures share their place.
Atlas buildAtlas(std::vector<AtlasEntry> entries);

}  // namespace bake
