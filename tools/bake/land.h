#pragma once

#include "tools/bake/drawing/painters.h"

namespace bake {

// A stretch of country seen from above: grass, water, roads, woods and what stands there.
Picture paintLand(const Fields& recipe, Icons& icons);

}  // namespace bake
