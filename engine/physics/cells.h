#pragma once

#include <vector>

#include "engine/core/maths.h"

namespace engine {

// Which cells of a map are filled. Cell (x, y) covers x to x + 1 and y to y + 1.
struct CellGrid {
  Int2 corner, size;
  std::vector<std::uint8_t> filled;  // by rows, bottom first

  bool has(Int2 cell) const {
    int x = cell.x - corner.x, y = cell.y - corner.y;
    return x >= 0 && y >= 0 && x < size.x && y < size.y && filled[std::size_t(y * size.x + x)];
  }
};

// Returns the outline of each connected area, counter-clockwise, and of each hole in it, clockwise.
// Only corners are listed. The offset moves the outlines outward.
std::vector<std::vector<Vec2>> outlines(const CellGrid& cells, float offset = 0);

// Returns the filled cells as few large rectangles, so that bodies do not catch on seams.
std::vector<Rect> boxes(const CellGrid& cells);
// The same as counter-clockwise polygons, with a bevel at every corner that touches no other cell.
std::vector<std::vector<Vec2>> bevelledBoxes(const CellGrid& cells, float bevel);

}  // namespace engine
