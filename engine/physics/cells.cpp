/*
 * Turns a grid of filled cells into geometry. outlines marks the cell sides that have no filled
 * neighbour, then walks them as closed loops; boxes covers the same cells with rectangles that do
 * not overlap, and bevelledBoxes makes a polygon of each of these. The grid is only read, and the
 * results use its coordinates.
 */
#include "engine/physics/cells.h"

namespace engine {

std::vector<std::vector<Vec2>> outlines(const CellGrid& cells, float offset) {
  // Each grid point can have up to two outgoing edges, which have the filled cell on their left.
  constexpr Int2 steps[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
  int columns = cells.size.x + 1, rows = cells.size.y + 1;
  std::vector<std::uint8_t> leaving(std::size_t(columns * rows));  // one bit for each of `steps`
  auto at = [&](Int2 p) -> std::uint8_t& { return leaving[std::size_t(p.y * columns + p.x)]; };
  for (int y = 0; y < cells.size.y; ++y)
    for (int x = 0; x < cells.size.x; ++x) {
      Int2 c = cells.corner + Int2{x, y};
      if (!cells.has(c)) continue;
      // A lone cell at the corner leaves (0, 0) rightward, (1, 0) upward, (1, 1) leftward and (0,
      // 1) downward, so the marks are 1, 2, 4 and 8.
      if (!cells.has(c + Int2{0, -1})) at({x, y}) |= 1;
      if (!cells.has(c + Int2{1, 0})) at({x + 1, y}) |= 2;
      if (!cells.has(c + Int2{0, 1})) at({x + 1, y + 1}) |= 4;
      if (!cells.has(c + Int2{-1, 0})) at({x, y + 1}) |= 8;
    }

  std::vector<std::vector<Vec2>> all;
  for (int y = 0; y < rows; ++y)
    for (int x = 0; x < columns; ++x)
      while (at({x, y})) {
        std::vector<std::pair<Int2, int>> path;  // corners and the directions after them
        Int2 p{x, y};
        int direction = at(p) & 1 ? 0 : at(p) & 2 ? 1 : at(p) & 4 ? 2 : 3;
        while (at(p) >> direction & 1) {
          at(p) &= std::uint8_t(~(1 << direction));
          if (path.empty() || path.back().second != direction) path.push_back({p, direction});
          p = p + steps[direction];
          // Turn left where possible, so that cells that only touch at a corner stay separate.
          for (int turn : {1, 0, 3})
            if (at(p) >> (direction + turn) % 4 & 1) {
              direction = (direction + turn) % 4;
              break;
            }
        }
        if (path.size() > 1 && path.front().second == path.back().second) path.erase(path.begin());
        std::vector<Vec2> corners;
        for (std::size_t i = 0; i < path.size(); ++i) {
          Int2 into = steps[path[(i + path.size() - 1) % path.size()].second];
          Int2 out = steps[path[i].second];
          Vec2 outward(float(into.y + out.y), float(-into.x - out.x));
          // The two directions, turned right, add up to a diagonal away from the filled side. At
          // (0, 0) of a lone cell they are (0, -1) and (1, 0), which gives (-1, -1), so an offset
          // of 0.1 moves the corner to (-0.1, -0.1).
          corners.push_back(Vec2(path[i].first + cells.corner) + outward * offset);
        }
        all.push_back(std::move(corners));
      }
  return all;
}

std::vector<Rect> boxes(const CellGrid& cells) {
  std::vector<Rect> all;
  std::vector<std::uint8_t> left = cells.filled;
  auto at = [&](int x, int y) -> std::uint8_t& { return left[std::size_t(y * cells.size.x + x)]; };
  for (int y = 0; y < cells.size.y; ++y)
    for (int x = 0; x < cells.size.x; ++x) {
      if (!at(x, y)) continue;
      // Width grows first, then height by whole rows. Three cells in a row with one above the
      // first become a 3 by 1 and a 1 by 1 rectangle.
      int width = 1, height = 1;
      while (x + width < cells.size.x && at(x + width, y)) ++width;
      auto rowIsFull = [&](int row) {
        for (int i = 0; i < width; ++i)
          if (!at(x + i, row)) return false;
        return true;
      };
      while (y + height < cells.size.y && rowIsFull(y + height)) ++height;
      for (int j = 0; j < height; ++j)
        for (int i = 0; i < width; ++i) at(x + i, y + j) = 0;
      all.push_back(
          {float(cells.corner.x + x), float(cells.corner.y + y), float(width), float(height)});
    }
  return all;
}

std::vector<std::vector<Vec2>> bevelledBoxes(const CellGrid& cells, float bevel) {
  std::vector<std::vector<Vec2>> all;
  for (const Rect& box : boxes(cells)) {
    std::vector<Vec2>& shape = all.emplace_back();
    Vec2 into{0, -1};  // direction of the edge that ends at this corner
    for (Vec2 corner : {box.min(), Vec2{box.max().x, box.y}, box.max(), Vec2{box.x, box.max().y}}) {
      const Vec2 out{-into.y, into.x};
      const int x = toIntNearest(corner.x), y = toIntNearest(corner.y);
      // Counts the filled cells among the four that share this grid point. One means only the
      // box's own cell; a neighbour, even a diagonal one, keeps the corner sharp.
      const int around = cells.has({x, y}) + cells.has({x - 1, y}) + cells.has({x, y - 1}) +
                         cells.has({x - 1, y - 1});
      // With a bevel of 0.2, the corner (0, 0) becomes (0, 0.2) and (0.2, 0), in counter-clockwise
      // order.
      if (bevel > 0 && around == 1)
        shape.insert(shape.end(), {corner - into * bevel, corner + out * bevel});
      else
        shape.push_back(corner);
      into = out;
    }
  }
  return all;
}

}  // namespace engine
