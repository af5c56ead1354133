#pragma once

#include <string>
#include <vector>

#include "tools/bake/atlas.h"

namespace bake {

struct SheetSection {
  std::string title;
  std::vector<AtlasEntry> pictures;
};

// Draws all pictures side by side, with their names.
void drawSheet(const std::vector<SheetSection>& sections, const std::string& file);

}  // namespace bake
