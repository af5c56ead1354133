/*
 * Stores tiles in a rectangle of cells that grows on demand, and draws those that are not ground.
 * `set` turns a tile into a number, enlarges the rectangle if needed, and records the change
 * through `noteChange`, which raises the version. `draw` walks through the visible cells, lets
 * `pictureAt` choose a picture for each, and adds it to the batch. Tiles that can be painted onto
 * the ground are drawn only when the Look asks for paint, the others only when it does not paint
 * the ground.
 */
#include "engine/render/tilemap.h"

#include "engine/core/colour32.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/physics/cells.h"
#include "engine/render/drawing.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"

ASSET(engine::Land, sheets, ambient, fire)
ASSET(engine::Tile, kind, pictures, land, sheet, colour, isFlat)
COMPONENT(engine::Tilemap, colour, corner_, size_, kinds_, cells_)

namespace engine {

namespace {

constexpr double animatedPicturesPerSecond = 8;

// A random number that is always the same for a cell, so that its picture does not change.
std::size_t chance(Int2 cell) {
  // Unsigned, so that negative cells and overflow wrap around in a defined way.
  std::uint32_t n = std::uint32_t(cell.x) * 374761393u + std::uint32_t(cell.y) * 668265263u;
  n = (n ^ n >> 13) * 1274126177u;
  return n ^ n >> 16;
}

}  // namespace

Ref<Picture> Tile::icon() const { return pictures.empty() ? Ref<Picture>() : pictures[0]; }

void Tilemap::makeRoom(Int2 cell) {
  // Also the case after `clearAll`, so the map can start again anywhere.
  if (size_.x == 0) {
    corner_ = cell;
    size_ = {1, 1};
    cells_.assign(1, 0);
    return;
  }
  Int2 low = corner_, high = corner_ + size_;
  auto grow = [](int& low, int& high, int at) {  // by half, so that it happens rarely
    // Starting from a single cell at 0, a tile at 1 extends the range to 9, and one at 100 extends
    // it to 101. A range that already contains the cell stays as it is.
    int more = std::max(8, (high - low) / 2);
    if (at < low) low = std::min(at, low - more);
    if (at >= high) high = std::max(at + 1, high + more);
  };
  grow(low.x, high.x, cell.x);
  grow(low.y, high.y, cell.y);
  Int2 size = high - low;
  if (size == size_) return;
  // New cells are 0, so empty. Each old row is copied to its place relative to the new corner.
  std::vector<int> larger(std::size_t(size.x) * std::size_t(size.y));
  for (int y = 0; y < size_.y; ++y)
    std::copy_n(&cells_[std::size_t(y * size_.x)], size_.x,
                &larger[std::size_t((y + corner_.y - low.y) * size.x + corner_.x - low.x)]);
  corner_ = low;
  size_ = size;
  cells_ = std::move(larger);
}

void Tilemap::set(Int2 cell, Ref<Tile> tile) {
  int x = cell.x - corner_.x, y = cell.y - corner_.y;
  bool inside = x >= 0 && y >= 0 && x < size_.x && y < size_.y;
  int kind = 0;
  if (tile) {
    // Neighbouring cells usually have the same tile.
    std::size_t i = std::size_t(std::find(kinds_.begin(), kinds_.end(), tile) - kinds_.begin());
    // Tiles stay in this list even when no cell uses them any more, because removing one would
    // shift the numbers in `cells_`.
    if (i == kinds_.size()) kinds_.push_back(tile);
    kind = int(i) + 1;
  } else if (!inside) {
    return;
  }
  if (!inside) {
    makeRoom(cell);
    // The corner may have moved, so the position has to be calculated again.
    x = cell.x - corner_.x, y = cell.y - corner_.y;
  }
  int& here = cells_[std::size_t(y * size_.x + x)];
  // Setting the same tile again does not raise the version.
  if (here == kind) return;
  here = kind;
  noteChange(cell, cell + Int2{1, 1});
}

void Tilemap::noteChange(Int2 low, Int2 high) {
  auto& [from, to] = changed_;
  // An area without width counts as "no change yet". Otherwise the two are joined: changes at (0,
  // 0) and (5, 3) give the area from (0, 0) to (6, 4).
  const bool first = from.x >= to.x;
  from = first ? low : Int2{std::min(from.x, low.x), std::min(from.y, low.y)};
  to = first ? high : Int2{std::max(to.x, high.x), std::max(to.y, high.y)};
  ++version_;
}

Ref<Tile> Tilemap::get(Int2 cell) const {
  int x = cell.x - corner_.x, y = cell.y - corner_.y;
  if (x < 0 || y < 0 || x >= size_.x || y >= size_.y) return {};
  int kind = cells_[std::size_t(y * size_.x + x)];
  return kind ? kinds_[std::size_t(kind - 1)] : Ref<Tile>();
}

bool Tilemap::has(Int2 cell) const { return bool(get(cell)); }

void Tilemap::clearAll() {
  if (cells_.empty()) return;
  // Has to come before the size is reset, since it reports the whole old area.
  noteChange(corner_, corner_ + size_);
  size_ = {};
  cells_.clear();
  kinds_.clear();
}

Tilemap::Cells Tilemap::usedCells() const {
  Int2 low{INT_MAX, INT_MAX}, high{INT_MIN, INT_MIN};
  for (int y = 0; y < size_.y; ++y)
    for (int x = 0; x < size_.x; ++x)
      if (cells_[std::size_t(y * size_.x + x)]) {
        low = {std::min(low.x, x), std::min(low.y, y)};
        high = {std::max(high.x, x + 1), std::max(high.y, y + 1)};
      }
  // No cell was used, so the limits still have their starting values.
  if (low.x > high.x) return {};
  return {corner_ + low, high - low};
}

CellGrid Tilemap::filled() const {
  CellGrid grid{corner_, size_, {}};
  grid.filled.resize(cells_.size());
  for (std::size_t i = 0; i < cells_.size(); ++i) grid.filled[i] = cells_[i] != 0;
  return grid;
}

// The tile must have pictures: with a count of 0, the remainders would divide by zero. Callers
// check this first.
std::size_t Tilemap::pictureAt(const Tile& tile, Int2 cell, int frame) const {
  const std::size_t count = tile.pictures.size();
  const auto same = [&](int dx, int dy) { return get(cell + Int2{dx, dy}) == &tile; };
  switch (tile.kind) {
    case Tile::Kind::Random:
      return chance(cell) % count;
    case Tile::Kind::Neighbours:
      // The same tile to the north and south gives 1 + 4 = 5, so picture 5. If there are only four
      // pictures, the last one, 3, is used.
      return std::min(count - 1, std::size_t(same(0, 1) | same(1, 0) << 1 | same(0, -1) << 2 |
                                             same(-1, 0) << 3));
    case Tile::Kind::Animated:
      return std::size_t(frame) % count;
    default:
      return 0;
  }
}

Ref<Picture> Tilemap::picture(Int2 cell, int frame) const {
  const Ref<Tile> tile = get(cell);
  if (!tile) return {};
  // Ground leaves here before its pictures are looked at, so it needs none.
  if (tile->isGround()) return groundPicture(*tile, cell);
  return tile->pictures.empty() ? Ref<Picture>() : tile->pictures[pictureAt(*tile, cell, frame)];
}

Rect Tilemap::bounds() const {
  const Affine& world = object().toWorld();
  // Cells are centred on whole numbers: a corner at 3 with a size of 2 covers 2.5 to 4.5. Spare
  // cells from `makeRoom` count too.
  Vec2 low = Vec2(corner_) - Vec2{0.5f, 0.5f};
  return Rect::between(world.point(low), world.point(low + Vec2(size_)));
}

void Tilemap::enabled() {
  Renderer::enabled();
  Drawing::tilemaps.push_back(this);
}

void Tilemap::disabled() {
  Renderer::disabled();
  // The list holds plain pointers, so a disabled tilemap must not stay in it.
  std::erase(Drawing::tilemaps, this);
}

bool Tilemap::liesOnGround() const {
  return sortingLayer <= SortingLayer::Environment && !material && !glows;
}
bool Tilemap::isPainted(const Tile& tile) const {
  // Animated tiles change their picture all the time, so they are drawn directly instead.
  return liesOnGround() && tile.kind != Tile::Kind::Animated;
}

std::uint64_t Tilemap::paintVersion() const {
  if (!liesOnGround()) return 0;
  const Colour32 c = toColour32(colour);
  const std::uint64_t tint = std::uint64_t(c.r) << 24 | c.g << 16 | c.b << 8 | c.a;
  // Changes with the cells, the object's place and the colour. The + 1 separates this from the 0
  // above: with both versions and the tint at 0, the result is 1.
  return (std::uint64_t(version_) << 32 | object().placeVersion()) * 31 + tint + 1;
}

// The ground is drawn separately, for all tilemaps together.
void Tilemap::draw(Batch& batch, const Look& look) {
  const auto isDrawn = [&](const Ref<Tile>& tile) {
    return tile && !tile->isGround() && !tile->pictures.empty() &&
           (isPainted(*tile) ? look.asksForPaint() : !look.paintsGround);
  };
  // Checks the few kinds first, which can save the walk through all cells.
  if (std::none_of(kinds_.begin(), kinds_.end(), isDrawn)) return;
  const Affine& world = object().toWorld();
  Affine toCells = world.inverse();
  Rect seen = Rect::between(toCells.point(look.seen.min()), toCells.point(look.seen.max()));
  // The margin is for pictures that are larger than their cell. If 2.3 to 10.6 is visible, x runs
  // from 1 to 12, as `high` is excluded.
  Int2 low{std::max(corner_.x, toIntFloor(seen.x) - 1),
           std::max(corner_.y, toIntFloor(seen.y) - 1)};
  Int2 high{std::min(corner_.x + size_.x, toIntFloor(seen.x + seen.width) + 3),
            std::min(corner_.y + size_.y, toIntFloor(seen.y + seen.height) + 3)};
  // After 1.5 seconds this is 12, so a tile with five pictures shows number 2.
  const int frame = int(time::now() * animatedPicturesPerSecond);
  // Goes from the top row down, so that lower rows are added to the batch after those behind them.
  for (int y = high.y - 1; y >= low.y; --y)
    for (int x = low.x; x < high.x; ++x) {
      const Ref<Tile> tile = get({x, y});
      if (!isDrawn(tile)) continue;
      const Vec2 middle = world.point(Vec2{float(x), float(y)});
      // The ground combines all tilemaps, so the test needs the cell in the world, not the one in
      // this map.
      const Int2 cell{toIntNearest(middle.x), toIntNearest(middle.y)};
      if (sortingLayer == SortingLayer::Default && groundHides(cell, order, tile->isFlat)) continue;
      const Picture* p = tile->pictures[pictureAt(*tile, {x, y}, frame)].get();
      if (!p) continue;
      Colour c = colour * tile->colour;
      // Puts the pivot on the centre of the cell: with a pivot of 0.5 and a width of 1, cell 3
      // covers 2.5 to 3.5.
      Vec2 at{float(x) - p->pivot.x * p->size.x, float(y) - p->pivot.y * p->size.y};
      auto corner = [&](float u, float v) -> Batch::Corner {
        // Positions count upwards but picture rows downwards, hence 1 - v.
        return {world.point(at + Vec2{u * p->size.x, v * p->size.y}), {u, 1 - v}, c};
      };
      // Only the part of the frame that has pixels becomes a quad.
      Rect d = p->drawn;
      const Batch::Corners corners{corner(d.x, d.y), corner(d.x + d.width, d.y),
                                   corner(d.x + d.width, d.y + d.height),
                                   corner(d.x, d.y + d.height)};
      batch.quad(corners, *p);
    }
}

}  // namespace engine
