/*
 * Answers questions about the cells of a floor, edits them, and converts them to and from flags,
 * positions and text. GetTile reads outside cells as empty and SetTile ignores them, so neighbour
 * tests and area fills may run over the edge. Indexing map directly throws there, so such code
 * first checks the bounds or stays within the size. NormalizeMap closes the dug floor with walls,
 * and beforeDigging relies on the copy that Generation::FinilizeFloor takes afterwards.
 */
#include "game/dungeon/floor/floor.h"

#include "engine/core/types/type.h"
#include "engine/storage/whole_number.h"

RECORD(PaintedTile, x, y, z)

namespace {

constexpr engine::Int2 sides[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
constexpr engine::Int2 around[] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0},
                                   {1, 0},   {-1, 1}, {0, 1},  {1, 1}};

int wholeNumber(std::string_view text) {
  const auto value = engine::texts::wholeNumber(text);
  if (!value) throw std::invalid_argument("not a whole number: \"" + std::string(text) + "\"");
  return *value;
}

}  // namespace

// The offset shrinks the grid on all four sides: with width 100 and offset 9, x may be 9 to 90.
bool Floor::CheckTileContains(int x, int y, int offset) const {
  return x >= offset && y >= offset && x < GetWidth() - offset && y < GetHeight() - offset;
}

c::TileTypes Floor::GetTile(int x, int y) const {
  return map.contains(x, y) ? map(x, y) : c::TileTypes::empty;
}

c::TileTypes Floor::GetTile(engine::Vec2 position) const {
  return GetTile(engine::toIntFloor(position.x), engine::toIntFloor(position.y));
}

void Floor::SetTile(int x, int y, c::TileTypes type) {
  if (map.contains(x, y)) map(x, y) = type;
}

bool Floor::TileEquals(int x, int y, c::TileTypes type) const {
  return map.contains(x, y) && map(x, y) == type;
}

bool Floor::TileEquals(int x, int y, const std::vector<c::TileTypes>& types) const {
  return map.contains(x, y) && std::ranges::count(types, map(x, y));
}

bool Floor::TileEqualsOrHidden(int x, int y, c::TileTypes type) const {
  return TileEquals(x, y, type) || TileEquals(x, y, c::TileTypes::hidden);
}

bool Floor::HasNeighbour(int x, int y, c::TileTypes type) const {
  return std::ranges::any_of(around, [&](auto s) { return GetTile(x + s.x, y + s.y) == type; });
}

bool Floor::HasLineNeighbour(int x, int y, c::TileTypes type) const {
  return std::ranges::any_of(sides, [&](auto s) { return GetTile(x + s.x, y + s.y) == type; });
}

// Each size follows its own coordinate: x 2, width 3, y 5, height 1 sets the cells (2, 5) to (4,
// 5).
void Floor::FillArea(int x, int width, int y, int height, c::TileTypes type) {
  for (int i = x; i < x + width; ++i)
    for (int j = y; j < y + height; ++j) SetTile(i, j, type);
}

bool Floor::CheckFieldFloor(int x, int y, int width, int height, int offset) const {
  constexpr int border = 9;  // cells at each edge that must stay free
  // The bounds test must come first, because map throws outside the grid. With x 10, width 5 and
  // offset 1, columns 9 to 15 are tested; x 9 would reach column 8 and be blocked.
  for (int i = x - offset; i < x + width + offset; ++i)
    for (int j = y - offset; j < y + height + offset; ++j)
      if (!CheckTileContains(i, j, border) || map(i, j) == c::TileTypes::floor) return true;
  return false;
}

void Floor::ClearMap() { map.fill(c::TileTypes::empty); }

// The last column and row stay as they are.
void Floor::NormalizeMap(bool allWallsDestroyable) {
  // Cells change during the scan, but neither test below looks for a kind that its own pass
  // writes, so the scan order does not affect the result.
  auto change = [&](c::TileTypes from, c::TileTypes to, auto&& test) {
    for (int x = 0; x < GetWidth() - 1; ++x)
      for (int y = 0; y < GetHeight() - 1; ++y)
        if (map(x, y) == from && test(x, y)) map(x, y) = to;
  };
  change(c::TileTypes::empty, c::TileTypes::wall,
         [&](int x, int y) { return HasNeighbour(x, y, c::TileTypes::floor); });
  if (!allWallsDestroyable) return;
  // A wall that touches an empty cell stays solid, and so does one at column or row 0, since
  // outside counts as empty. A wall one cell thick between two rooms becomes breakable.
  change(c::TileTypes::wall, c::TileTypes::destr,
         [&](int x, int y) { return !HasNeighbour(x, y, c::TileTypes::empty); });
}

Floor Floor::beforeDigging() const {
  Floor before = *this;
  if (asBuilt.width() > 0) before.map = asBuilt;
  return before;
}

Grid<bool> Floor::GetBoolMap() const {
  Grid<bool> walkable(GetWidth(), GetHeight());
  for (int x = 0; x < GetWidth(); ++x)
    for (int y = 0; y < GetHeight(); ++y) walkable(x, y) = map(x, y) == c::TileTypes::floor;
  return walkable;
}

// Only floor survives a round trip through GetBoolMap; walls and hidden cells come back empty. The
// grid takes the size of boolMap.
void Floor::SetBoolMap(const Grid<bool>& boolMap) {
  map = {boolMap.width(), boolMap.height(), c::TileTypes::empty};
  for (int x = 0; x < GetWidth(); ++x)
    for (int y = 0; y < GetHeight(); ++y)
      if (boolMap(x, y)) map(x, y) = c::TileTypes::floor;
}

void Floor::SetPositionsArray(const std::vector<engine::Vec2>& positions) {
  ClearMap();
  for (engine::Vec2 p : positions) {
    const int x = engine::toIntFloor(p.x), y = engine::toIntFloor(p.y);
    // Only whole coordinates count: (3, 4) sets a cell, (3.5, 4) is skipped. SetTile drops
    // positions outside the grid, whose size stays.
    if (float(x) == p.x && float(y) == p.y) SetTile(x, y, c::TileTypes::floor);
  }
}

void Floor::SetPositionsArray(const std::string& data) {
  std::vector<engine::Vec2> positions;
  for (std::size_t from = 0; from < data.size();) {
    // The last entry has no semicolon, so the end is clamped to the size. In "1:2;3:4", from goes
    // 0, 4, 8 and the loop ends.
    const std::size_t end = std::min(data.find(';', from), data.size());
    const std::string_view entry = std::string_view(data).substr(from, end - from);
    const std::size_t colon = entry.find(':');
    // Entries without exactly one colon are skipped, including the empty one between two
    // semicolons, but a side that is not a whole number throws.
    if (colon != entry.npos && entry.find(':', colon + 1) == entry.npos)
      positions.push_back(
          engine::Int2{wholeNumber(entry.substr(0, colon)), wholeNumber(entry.substr(colon + 1))});
    from = end + 1;
  }
  // Called after all entries are parsed, so a bad number throws while the old map is still intact.
  SetPositionsArray(positions);
}
