#pragma once

#include "tools/bake/drawing/painters.h"

namespace bake {

constexpr int cellPx = 128;    // pixels per cell of the map
constexpr int sheetCells = 8;  // after which a sheet repeats

// A seamless sheet of stones. sheet: floor, top, face, cap or cobble; floor: the land's colour;
// laid: dressed, herringbone or slabs, for floor and face; moss: plants in the joints.
Picture paintStones(const Fields& recipe, Icons&);

// A seamless sheet of grass.
Picture paintGrass(const Fields& recipe, Icons&);

}  // namespace bake
