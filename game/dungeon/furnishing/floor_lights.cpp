/*
 * Works out a floor's lights from its cells alone, with no random draws. Braziers go onto pillars
 * first, then torches along the walls, and last come extra torches or candles for open cells that
 * are still dark. Every light passes through add, which also marks the cells it reaches in lit_.
 * The last pass relies on those marks, so it must follow the other two, which don't read them.
 */
#include "game/dungeon/furnishing/floor_lights.h"

#include "game/dungeon/floor/floor.h"
#include "game/dungeon/floor/grid.h"
#include "game/foundation/cell_at.h"

using c::TileTypes;
using engine::Int2;
using engine::Vec2;
using Kind = FloorLight::Kind;

namespace {

constexpr int torchSpacing = 4;  // cells of wall per torch
constexpr float enough = 5.2f;   // a cell is lit if a light is this near
constexpr float enoughOfCandles = 3.5f;
constexpr float betweenTorches = 2.8f;  // least distance; closer ones would be too bright
constexpr Int2 sides[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};

class Lighting {
 public:
  explicit Lighting(const Floor& floor)
      : floor_(floor), lit_(floor.GetWidth(), floor.GetHeight()) {}

  std::vector<FloorLight> place() {
    forEachCell([&](Int2 cell) {
      if (isPillar(cell)) add(Kind::Brazier, cell, Vec2(cell) + Vec2{0, 0.24f});
    });
    for (int y = floor_.GetHeight() - 1; y >= 0; --y) lightRow(y);
    // lit_ is read anew at each cell, so a light added for one dark cell can spare its neighbours.
    forEachCell([&](Int2 cell) {
      if (isOpen(cell) && !lit_(cell.x, cell.y)) lightDarkPlace(cell);
    });
    return std::move(lights_);
  }

 private:
  template <class Function>
  void forEachCell(Function function) const {
    for (int x = 0; x < floor_.GetWidth(); ++x)
      for (int y = 0; y < floor_.GetHeight(); ++y) function(Int2{x, y});
  }
  bool isOpen(Int2 cell) const { return floor_.TileEquals(cell.x, cell.y, TileTypes::floor); }
  bool isWall(Int2 cell) const { return floor_.TileEquals(cell.x, cell.y, TileTypes::wall); }
  bool showsItsFace(Int2 cell) const { return isWall(cell) && isOpen(cell - Int2{0, 1}); }
  bool isPillar(Int2 cell) const {
    return isWall(cell) &&
           std::ranges::all_of(sides, [&](Int2 side) { return isOpen(cell + side); });
  }
  // Whether the cell is in a narrow passage, where a door may stand.
  bool isPassage(Int2 cell) const {
    auto isClosed = [&](Int2 side) { return !isOpen(cell + side) && !isOpen(cell - side); };
    return isClosed({1, 0}) || isClosed({0, 1});
  }

  // Divides each wall into equal parts, with a torch in the middle of each.
  void lightRow(int y) {
    for (int x = 0; x < floor_.GetWidth(); ++x) {
      int end = x;
      while (end < floor_.GetWidth() && showsItsFace({end, y})) ++end;
      // Rounds to the nearest count: a run of 1 cell gets no torch, 2 to 5 cells get one, and 6
      // get two.
      const int length = end - x, torches = (length + torchSpacing / 2) / torchSpacing;
      for (int i = 0; i < torches; ++i) {
        // Cells are centred on whole numbers, hence the half cell to the left edge. A run of 8
        // from x = 3 spans 2.5 to 10.5 and gets torches at 4.5 and 8.5.
        const float along = float(x) - 0.5f + float(length) * (float(i) + 0.5f) / float(torches);
        tryTorch({along, float(y)});
      }
      // The loop's own step then passes over end, which is already known to show no face.
      x = std::max(x, end);
    }
  }
  bool tryTorch(Vec2 wall) {
    const Vec2 at = wall - Vec2{0, 0.62f};
    if (std::ranges::any_of(lights_, [&](const FloorLight& light) {
          return light.kind == Kind::Torch && distance(light.position, at) < betweenTorches;
        }))
      return false;
    add(Kind::Torch, cellAt(wall), at);
    return true;
  }

  // Prefers a torch on a wall face near the cell, then candles in a corner. Both searches take the
  // first match that is open and in sight of the dark cell, scanning from low x and y.
  void lightDarkPlace(Int2 dark) {
    auto tryNear = [&](int reach, auto place) {
      for (int x = dark.x - reach; x <= dark.x + reach; ++x)
        for (int y = dark.y - reach; y <= dark.y + reach; ++y)
          if (isOpen({x, y}) && sees(Vec2(dark), {x, y}) && place(Int2{x, y})) return true;
      return false;
    };
    const bool hasTorch = tryNear(2, [&](Int2 cell) {
      return showsItsFace(cell + Int2{0, 1}) && tryTorch(Vec2(cell + Int2{0, 1}));
    });
    if (hasTorch || isPassage(dark)) return;  // passages may stay dark, as heroes carry a light
    if (!tryNear(3, [&](Int2 cell) { return tryCandles(cell); })) lit_(dark.x, dark.y) = true;
  }
  // Puts candles into the cell if it is a corner. Otherwise, returns false.
  bool tryCandles(Int2 cell) {
    const bool west = !isOpen(cell - Int2{1, 0}), east = !isOpen(cell + Int2{1, 0});
    const bool south = !isOpen(cell - Int2{0, 1}), north = !isOpen(cell + Int2{0, 1});
    // A corner is closed on exactly one side of each axis, so passages and dead ends don't count.
    if (west == east || south == north) return false;
    const auto isHere = [&](const FloorLight& light) {
      return light.kind == Kind::Candles && light.cell == cell;
    };
    // Candles reach 3.5 cells, but the search goes 3 cells both ways, up to 4.24 diagonally. A
    // dark cell may therefore find a corner that already has candles, and must not add a second
    // set.
    if (std::ranges::any_of(lights_, isHere)) return true;  // already there
    add(Kind::Candles, cell, Vec2(cell) + Vec2{west ? -0.22f : 0.22f, south ? -0.2f : 0.05f});
    return true;
  }

  void add(Kind kind, Int2 cell, Vec2 at) {
    lights_.push_back({kind, at, cell});
    const float reach = kind == Kind::Candles ? enoughOfCandles : enough;
    const int cells = int(reach) + 1;
    // The light of a torch or brazier starts in the cell below its wall.
    const Int2 from = kind == Kind::Candles ? cell : cell - Int2{0, 1};
    // This square only limits the work; the distance test decides. Clamping keeps it inside the
    // grid.
    for (int x = std::max(cell.x - cells, 0); x < std::min(cell.x + cells, lit_.width()); ++x)
      for (int y = std::max(cell.y - cells, 0); y < std::min(cell.y + cells, lit_.height()); ++y)
        if (!lit_(x, y) && distance(at, Int2{x, y}) <= reach && sees(Vec2(from), {x, y}))
          lit_(x, y) = true;
  }
  // Samples the line at most half a cell apart: a length of 3 gives 7 steps. Both ends are tested
  // too, so a line that starts in a wall cell sees nothing.
  bool sees(Vec2 from, Int2 to) const {
    const Vec2 way = Vec2(to) - from;
    const int steps = int(way.length() * 2) + 1;
    for (int i = 0; i <= steps; ++i) {
      const Vec2 at = from + way * (float(i) / float(steps));
      if (!isOpen(cellAt(at))) return false;
    }
    return true;
  }

  const Floor& floor_;
  Grid<bool> lit_;
  std::vector<FloorLight> lights_;
};

}  // namespace

std::vector<FloorLight> lightsOf(const Floor& floor) { return Lighting(floor).place(); }
