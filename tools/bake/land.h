#pragma once

#include "tools/bake/drawing/painters.h"

namespace bake {

// A landscape from above: grass, water, roads, woods, and the things in it.
Picture paintLand(const Fields& recipe, Icons& icons);

}  // namespace bake
