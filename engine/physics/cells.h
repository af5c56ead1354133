#pragma once

#include <vector>

#include "engine/core/maths.h"

namespace engine {

// Which cells of a map are filled. Cell (x, y) covers x to x + 1 and y to y + 1.
struct CellGrid {
  Int2 corner, size;
  std::vector<std::uint8_t> filled;  // rows from below; none outside

  bool has(Int2 cell) const {
    int x = cell.x - corner.x, y = cell.y - corner.y;
    return x >= 0 && y >= 0 && x < size.x && y < size.y && filled[std::size_t(y * size.x + x)];
  }
};

// The outlines of all that hangs together: counter-clockwise round filled cells, clockwise round a
// hole, corners only. The offset moves them outward.
std::vector<std::vector<Vec2>> outlines(const CellGrid& cells, float offset = 0);

// The filled cells as few rectangles, so that nothing catches on seams.
std::vector<Rect> boxes(const CellGrid& cells);
// The same as counter-clockwise shapes, cut back at every corner that touches no other cell.
std::vector<std::vector<Vec2>> bevelledBoxes(const CellGrid& cells, float bevel);

}  // namespace engine
