/*
 * Merges the ground tiles of the tilemaps into one grid of cells and builds from it the quads and
 * the foot map used for drawing. When versions differ, update lets changedRows choose between a
 * full build, which starts with measure, and a repair of some rows. Then gather has to run before
 * lay and buildFootMap, because the cells must be complete first. Rows are stored bottom first,
 * relative to corner_, and cells are centred on whole world coordinates. copySeen hands finished
 * quads to a batch, and the free functions at the end forward to the one shared Ground.
 */
#include "engine/render/ground.h"

#include "engine/core/colour32.h"
#include "engine/scene/scene_object.h"

namespace engine {

void Ground::update() {
  std::vector<Tilemap*> maps = Drawing::tilemaps;
  Versions versions;
  // Sorting by id makes the version lists comparable whatever order the tilemaps come in. It also
  // settles which tilemap wins in gather when two have the same order: the one with the higher id.
  std::sort(maps.begin(), maps.end(), [](auto* a, auto* b) { return a->id() < b->id(); });
  auto hasGround = [](const Tilemap* map) {
    return std::any_of(map->kinds_.begin(), map->kinds_.end(),
                       [](const Ref<Tile>& t) { return t && t->isGround(); });
  };
  std::erase_if(maps, [&](const Tilemap* map) { return !hasGround(map); });
  // The version fills the upper 32 bits and placeVersion the lower 32, so changedRows can compare
  // the latter alone by casting to 32 bits.
  for (const Tilemap* map : maps)
    versions.push_back(
        {map->id(), std::uint64_t(map->version()) << 32 | map->object().placeVersion()});
  if (versions == versions_) return;
  // From here on, the local list holds the versions of the previous build, which changedRows
  // needs.
  std::swap(versions, versions_);
  ++laid_;
  const Rows changed = changedRows(maps, versions);
  const bool everything = changed.begin == changed.end;
  if (everything) measure(maps);
  const Rows all{0, size_.y};
  gather(maps, everything ? all : changed);
  // The stones, shades and shores of a cell depend on its neighbours.
  const Rows touched{std::max(0, changed.begin - 1), std::min(size_.y, changed.end + 1)};
  lay(everything ? all : touched);
  buildFootMap(everything ? all : touched);
  // The changed areas count from the last build, so they are reset once their rows have been
  // rebuilt.
  for (Tilemap* map : maps) map->changed_ = {};
}

static Int2 placeOf(const Tilemap& map) {
  const Vec2 at = map.object().position();
  return {toIntNearest(at.x), toIntNearest(at.y)};
}

// An empty range means that everything has changed.
Ground::Rows Ground::changedRows(const std::vector<Tilemap*>& maps, const Versions& before) const {
  // Counts the tilemaps that were there before. If fewer are found than the old list has, one is
  // gone and its former rows are unknown.
  std::size_t known = 0;
  // The inverted limits let the first area set both ends. If no area is found, they stay inverted
  // and the result is the empty range, which means a full build.
  Rows rows{INT_MAX, INT_MIN};
  for (const Tilemap* map : maps) {
    const auto old = std::ranges::find(before, map->id(), &Versions::value_type::first);
    const bool isNew = old == before.end();
    if (!isNew && std::uint32_t(old->second) != map->object().placeVersion()) return {0, 0};
    known += !isNew;
    // A new tilemap counts as changed over its whole area, a known one just where it was edited.
    const auto [low, high] =
        isNew ? Tilemap::Area{map->corner_, map->corner_ + map->size_} : map->changed_;
    if (low.x >= high.x) continue;
    const Int2 shift = placeOf(*map) - corner_, from = low + shift, to = high + shift;
    // The grid has no cells out there, so it must be measured again.
    if (from.x < 0 || from.y < 0 || to.x > size_.x || to.y > size_.y) return {0, 0};
    rows = {std::min(rows.begin, from.y), std::max(rows.end, to.y)};
  }
  if (known < before.size()) return {0, 0};  // a tilemap was removed
  return rows.begin < rows.end ? rows : Rows{0, 0};
}

void Ground::measure(const std::vector<Tilemap*>& maps) {
  Int2 low{INT_MAX, INT_MAX}, high{INT_MIN, INT_MIN};
  layers_ = {};
  for (const Tilemap* map : maps) {
    Tilemap::Cells used = map->usedCells();
    if (used.size.x == 0) continue;
    Int2 corner = used.min + placeOf(*map);
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x + used.size.x), std::max(high.y, corner.y + used.size.y)};
  }
  // Without any used cell, low keeps INT_MAX and high INT_MIN, and the ground becomes empty
  // instead of the subtraction overflowing.
  corner_ = low.x > high.x ? Int2{} : low;
  size_ = low.x > high.x ? Int2{} : high - low;
  courses_ = {};
  cells_.assign(std::size_t(size_.x) * std::size_t(size_.y), {});
  foot_.assign(cells_.size() * footTexels * footTexels, 0);
  // Rows still waiting for upload referred to the old grid. buildFootMap marks the new ones.
  newFoot_ = {0, 0};
}

void Ground::gather(const std::vector<Tilemap*>& maps, Rows rows) {
  std::fill(cells_.begin() + rows.begin * size_.x, cells_.begin() + rows.end * size_.x, Cell());
  for (const Tilemap* map : maps) {
    if (map->colour.a == 0) continue;  // an invisible tilemap that only marks cells
    Int2 toGround = map->corner_ + placeOf(*map) - corner_;
    // Clips the rows of the tilemap to the rows being rebuilt. With toGround.y = 5, a height of 10
    // and rows 3 to 9 (excluded), y runs from 0 to 3, which are ground rows 5 to 8.
    const int end = std::min(map->size_.y, rows.end - toGround.y);
    for (int y = std::max(0, rows.begin - toGround.y); y < end; ++y)
      for (int x = 0; x < map->size_.x; ++x) {
        // Zero is an empty cell; other values are indices into kinds_, plus one.
        int kind = map->cells_[std::size_t(y * map->size_.x + x)];
        if (!kind) continue;
        const Tile* tile = map->kinds_[std::size_t(kind - 1)].get();
        if (!tile || !tile->isGround()) continue;
        // Bits are added here and cleared in measure, so a partial update can leave the bit of a
        // layer that no longer has ground.
        layers_.bits |= 1u << map->object().layer;
        Cell& cell = cells_[std::size_t((y + toGround.y) * size_.x + x + toGround.x)];
        Kind is = tile->kind == Tile::Kind::Wall    ? Kind::Wall
                  : tile->kind == Tile::Kind::Water ? Kind::Water
                                                    : Kind::Floor;
        const Colour c = map->colour * tile->colour;
        const Colour32 tint = toColour32(c);
        if (tile->kind == Tile::Kind::Shallows || tile->kind == Tile::Kind::Snow) {
          Cover& cover = tile->kind == Tile::Kind::Snow ? cell.snow : cell.shallows;
          // Covers are kept beside the kind of the cell, and at equal order the later tilemap
          // wins.
          if (map->order >= cover.order) cover = {tint, map->order};
        } else if (cell.isCoveredBy(is, map->order)) {
          // The covers are carried over, so that it does not matter whether a floor or its cover
          // is gathered first. Their orders are compared when the cell is read.
          cell = {is, tile, map->order, tint, cell.shallows, cell.snow};
        }
      }
  }
}

// Walls darken the floor in front of them: this map shows the walls, moved down and blurred.
void Ground::buildFootMap(Rows rows) {
  constexpr float spread = 0.17f, down = 0.12f;
  // How much of the blur around a texel comes from its own cell and from the two neighbours.
  auto shares = [](float shift) {
    // Each entry is the part of a bell curve around the texel that falls into the previous, own or
    // next cell, as a difference of two cumulative values. For t = 0 without a shift, at is
    // 0.0625, and the shares are about 0.36, 0.64 and 0.
    std::array<std::array<float, 3>, footTexels> table;
    auto below = [](float x) { return 0.5f * (1 + std::erf(x / spread / 1.41421356f)); };
    for (std::size_t t = 0; t < footTexels; ++t) {
      float at = (float(t) + 0.5f) / footTexels + shift;
      for (std::size_t d = 0; d < 3; ++d)
        table[t][d] = below(float(d) - at) - below(float(d) - 1 - at);
    }
    return table;
  };
  // Sampling a little higher up moves the picture of the walls down. The tables depend on
  // constants alone, so they are made once.
  static const auto across = shares(0), up = shares(down);

  const int width = size_.x * footTexels, rowTexels = width * footTexels;
  std::fill(foot_.begin() + rows.begin * rowTexels, foot_.begin() + rows.end * rowTexels, 0);
  for (int y = rows.begin; y < rows.end; ++y)
    for (int x = 0; x < size_.x; ++x) {
      float walls[3][3];
      int count = 0;
      for (int j = 0; j < 3; ++j)
        for (int i = 0; i < 3; ++i) {
          bool wall = isWall(x + i - 1, y + j - 1);
          walls[j][i] = wall ? 1 : 0;
          count += wall;
        }
      // Without a wall among the nine cells, the texels keep the zeros from the fill above.
      if (!count) continue;
      for (std::size_t v = 0; v < footTexels; ++v)
        for (std::size_t u = 0; u < footTexels; ++u) {
          float sum = 0;
          for (std::size_t j = 0; j < 3; ++j)
            for (std::size_t i = 0; i < 3; ++i) sum += walls[j][i] * across[u][i] * up[v][j];
          foot_[(std::size_t(y) * footTexels + v) * std::size_t(width) +
                std::size_t(x) * footTexels + u] = std::uint8_t(std::min(sum, 1.f) * 255);
        }
    }
  // Several builds can happen before an upload, so the range grows to include the rows that are
  // still waiting.
  const bool none = newFoot_.begin == newFoot_.end;
  newFoot_ =
      none ? rows : Rows{std::min(newFoot_.begin, rows.begin), std::max(newFoot_.end, rows.end)};
}

// Adding 0.5 maps a coordinate to the cell centred nearest to it. With corner_.x = 0 and `more` =
// 0, an area from x = 2.6 to 4.6 gives left 3 and right 6, thus cells 3 to 5.
Ground::Cells Ground::cellsIn(const Rect& area, int more) const {
  return {std::max(0, toIntFloor(area.x + 0.5f) - corner_.x - more),
          std::min(size_.x, toIntFloor(area.x + area.width + 0.5f) - corner_.x + 1 + more),
          std::max(0, toIntFloor(area.y + 0.5f) - corner_.y - more),
          std::min(size_.y, toIntFloor(area.y + area.height + 0.5f) - corner_.y + 1 + more)};
}

void Ground::copySeen(Course course, const Rect& seen, Batch& batch) const {
  const auto [left, right, bottom, top] = cellsIn(seen, 1);  // shores and shades extend over a cell
  if (left >= right) return;
  // Rows go from top to bottom, so that the quads of lower rows are drawn over those behind them.
  for (const Sheetful& s : courses_[course])
    for (int y = top - 1; y >= bottom; --y) {
      const Sheetful::Row& row = s.rows[std::size_t(y)];
      if (row.quads.empty()) continue;
      // The quads of neighbouring cells lie in sequence, so two indices delimit the visible ones.
      // With `first` = {0, 2, 2, 5}, left = 1 and right = 3, quads 2 to 4 are copied.
      const int first = row.first[std::size_t(left)], end = row.first[std::size_t(right)];
      if (first == end) continue;
      std::memcpy(static_cast<void*>(batch.addRelief(end - first, s.page)),
                  &row.quads[std::size_t(first)], sizeof(Corners) * std::size_t(end - first));
    }
}

// Has to come before the other calls for a camera, because it updates the cells and sets isSeen_,
// which fills and draw check.
void prepareGround(const CameraView& camera, const Rect& seen) {
  Ground::instance().prepare(camera, seen);
}
bool isGroundSeen() { return Ground::instance().isSeen(); }
bool groundFills(const Rect& seen) { return Ground::instance().fills(seen); }
bool groundHides(Int2 cell, int order, bool isFlat) {
  return Ground::instance().hides(cell, order, isFlat);
}
void drawGround(const View& view, const CameraView& camera, const Rect& seen) {
  Ground::instance().draw(view, camera, seen);
}
void forgetGround() { Ground::instance().forget(); }

}  // namespace engine
