#pragma once

#include "tools/bake/drawing/painters.h"

// Damaged versions of icons. Their recipes are those of the intact icon with some more fields.
namespace bake {

Picture paintCracked(const Fields& recipe, Icons& icons);  // "cracks": their number
// Breaks the icon into "pieces", of which "kept" are left, with "spread" times their distances.
Picture paintWreck(const Fields& recipe, Icons& icons);

}  // namespace bake
