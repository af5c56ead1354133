#pragma once

#include "tools/bake/drawing/picture.h"
#include "tools/bake/fields.h"

namespace bake {

class Icons;

// Draws a recipe. "draw" names the painter; without it, the recipe is for an icon.
Picture paint(const Fields& recipe, Icons& icons);

Picture paintGlyph(const Fields& recipe, Icons& icons);

// Draws pictures other than icons.
using Painter = Picture (*)(const Fields& recipe, Icons& icons);
struct NamedPainter {
  const char* name;
  Painter paint;
};

}  // namespace bake
