#pragma once

#include "tools/bake/drawing/painters.h"

// What blows make of a glyph. The recipes are those of the whole thing, with a few fields more.
namespace bake {

Picture paintCracked(const Fields& recipe, Icons& icons);  // "cracks": how many
// It lies in "pieces", of which "kept" are left, "spread" times as far apart as they were.
Picture paintWreck(const Fields& recipe, Icons& icons);

}  // namespace bake
