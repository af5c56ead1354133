#pragma once

#include "tools/bake/drawing/picture.h"
#include "tools/bake/fields.h"

namespace bake {

class Icons;

// Draws what a recipe describes. "draw" names the painter; without it the recipe is a glyph.
Picture paint(const Fields& recipe, Icons& icons);

Picture paintGlyph(const Fields& recipe, Icons& icons);

// A painter of pictures that are not glyphs.
using Painter = Picture (*)(const Fields& recipe, Icons& icons);
struct NamedPainter {
  const char* name;
  Painter paint;
};

}  // namespace bake
