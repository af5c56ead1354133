/*
 * Strews small pictures over a floor and paints them as one batch of quads. For scatter, a
 * Scattering walks the cells, draws whether each gets something, picks a fitting kind by weight
 * and keeps the piece if it has room. The lights must be known beforehand, since litter stays
 * clear of them. Pieces refer to their kind by index, and both clear and draw look it up, so kinds
 * must keep its order while pieces exist. Changes to the pieces raise version_, which is reported
 * as the paint version.
 */
#include "game/dungeon/furnishing/floor_litter.h"

#include "engine/core/random.h"
#include "engine/core/types/type.h"
#include "engine/render/batch.h"
#include "engine/render/picture.h"
#include "game/dungeon/floor/floor.h"
#include "game/dungeon/furnishing/floor_lights.h"

RECORD(LitterKind, place, pictures, weight, apart, turned, colour)
COMPONENT(FloorLitter, kinds, onFloor, onFaces)

using c::TileTypes;
using engine::Int2;
using engine::Vec2;
using Place = LitterKind::Place;

namespace {

constexpr float toLights = 0.72f;  // least distance to a light, in cells
constexpr float faceFoot = 0.5f;   // from the middle of a wall's cell down to the foot
// Widens the view test in draw. A picture reaching further than this would vanish at the edge of
// the view while part of it should still show.
constexpr float mostDrawn = 1.5f;  // how far a picture may extend from its position, in cells
constexpr Int2 sides[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};

std::uint64_t hashWith(std::uint64_t seed, std::uint64_t value) {
  seed = (seed ^ value) * 0x9E3779B97F4A7C15;
  return seed ^ seed >> 29;
}

std::uint64_t seedOf(const Floor& floor) {
  std::uint64_t seed = 1;
  for (int x = 0; x < floor.GetWidth(); ++x)
    for (int y = 0; y < floor.GetHeight(); ++y)
      if (floor.TileEquals(x, y, TileTypes::floor))
        seed = hashWith(seed, std::uint64_t(x << 16 | y));
  return seed;
}

class Scattering {
 public:
  using Piece = FloorLitter::Piece;

  Scattering(const FloorLitter& litter, const Floor& floor, const std::vector<FloorLight>& lights)
      : litter_(litter), floor_(floor), lights_(lights) {}

  std::vector<Piece> run() {
    const std::uint64_t seed = seedOf(floor_);
    for (int x = 0; x < floor_.GetWidth(); ++x)
      for (int y = 0; y < floor_.GetHeight(); ++y) {
        const Int2 cell{x, y};
        const bool open = isOpen(cell);
        if (!open && !isFace(cell)) continue;
        // Each cell has its own seed, so that breaking a wall changes nothing elsewhere.
        dice_.seed(hashWith(seed, std::uint64_t(x << 16 | y)));
        // The share is of cells that try: fill may still leave one empty, so fewer end up with
        // litter.
        if (dice_.unit() < (open ? litter_.onFloor : litter_.onFaces)) fill(cell);
      }
    return std::move(pieces_);
  }

 private:
  bool isOpen(Int2 cell) const { return floor_.TileEquals(cell.x, cell.y, TileTypes::floor); }
  bool isFace(Int2 cell) const {
    return floor_.TileEquals(cell.x, cell.y, TileTypes::wall) && isOpen(cell - Int2{0, 1});
  }
  bool isWideOpen(Int2 cell) const {
    for (int x = -1; x <= 1; ++x)
      for (int y = -1; y <= 1; ++y)
        if (!isOpen(cell + Int2{x, y})) return false;
    return true;
  }
  // The first line settles all cases of Face places and closed cells; below it the cell is open.
  // Edge needs a closed cell on one of the four sides, and diagonals don't count.
  bool fits(Place place, Int2 cell) const {
    if (place == Place::Face || !isOpen(cell)) return place == Place::Face && isFace(cell);
    if (place == Place::Open) return isWideOpen(cell);
    return place == Place::Anywhere ||
           std::ranges::any_of(sides, [&](Int2 side) { return !isOpen(cell + side); });
  }
  // Distance to others applies within one kind only, so different kinds may overlap. An apart of 0
  // sets no limit.
  bool hasRoom(int kind, Vec2 position) const {
    const float apart = litter_.kinds[std::size_t(kind)].apart;
    return std::ranges::none_of(lights_,
                                [&](const FloorLight& light) {
                                  return distance(light.position, position) < toLights;
                                }) &&
           std::ranges::none_of(pieces_, [&](const Piece& other) {
             return other.kind == kind && distance(other.position, position) < apart;
           });
  }

  // Walks the weights until the draw falls below zero. With weights 10, 10 and 5, where the second
  // doesn't fit, the total is 15, and a draw of 12 goes to 2, 2, then -3, which picks index 2.
  // Kinds without pictures weigh nothing, so fill never picks from an empty list. If nothing fits,
  // the result is -1.
  int choose(Int2 cell) {
    const auto weigh = [&](const LitterKind& kind) {
      return !kind.pictures.empty() && fits(kind.place, cell) ? kind.weight : 0;
    };
    int total = 0;
    for (const LitterKind& kind : litter_.kinds) total += weigh(kind);
    int draw = dice_.range(0, total);
    for (int i = 0; i < int(litter_.kinds.size()); ++i)
      if ((draw -= weigh(litter_.kinds[std::size_t(i)])) < 0) return i;
    return -1;
  }

  Vec2 placeIn(Int2 cell, Place place) {
    if (place == Place::Face) return Vec2(cell) - Vec2{0, faceFoot};
    Vec2 at = Vec2(cell) + Vec2{dice_.range(-0.25f, 0.25f), dice_.range(-0.25f, 0.25f)};
    // Each closed side pulls the piece 0.1 closer, so it lies at most 0.35 from the middle on
    // either axis and stays in its cell.
    if (place == Place::Edge)
      for (Int2 side : sides)
        if (!isOpen(cell + side)) at += Vec2(side) * 0.1f;
    return at;
  }

  void fill(Int2 cell) {
    const int number = choose(cell);
    if (number < 0) return;
    const LitterKind& kind = litter_.kinds[std::size_t(number)];
    Piece piece{number, dice_.pick(kind.pictures), cell, placeIn(cell, kind.place)};
    if (kind.turned) piece.angle = dice_.range(0.f, 360.f);
    piece.mirrored = kind.place != Place::Face && dice_.shareChance(0.5f);
    // A piece without room is dropped, not moved, and the cell gets no second try.
    if (hasRoom(number, piece.position)) pieces_.push_back(piece);
  }

  const FloorLitter& litter_;
  const Floor& floor_;
  const std::vector<FloorLight>& lights_;
  engine::Random dice_;
  std::vector<Piece> pieces_;
};

}  // namespace

void FloorLitter::scatter(const Floor& floor, const std::vector<FloorLight>& lights) {
  pieces_ = Scattering(*this, floor, lights).run();
  ++version_;
  bounds_ = {0, 0, float(floor.GetWidth()), float(floor.GetHeight())};
}

void FloorLitter::clear(Int2 cell) {
  // erase_if returns the number removed, so the version stays the same when nothing was hit. An
  // Open piece at (4, 4) also goes when (5, 5) is cleared, as it may cover the neighbouring cells.
  version_ += std::erase_if(pieces_, [&](const Piece& piece) {
    const int reach = kinds[std::size_t(piece.kind)].place == Place::Open ? 1 : 0;
    return std::abs(piece.cell.x - cell.x) <= reach && std::abs(piece.cell.y - cell.y) <= reach;
  });
}

engine::Rect FloorLitter::bounds() const { return bounds_; }

void FloorLitter::draw(engine::Batch& batch, const Look& look) {
  if (!look.asksForPaint()) return;
  const engine::Rect& seen = look.seen;
  for (const Piece& piece : pieces_) {
    const Vec2 at = piece.position;
    if (at.x < seen.x - mostDrawn || at.x > seen.x + seen.width + mostDrawn ||
        at.y < seen.y - mostDrawn || at.y > seen.y + seen.height + mostDrawn)
      continue;
    const engine::Picture& picture = *piece.picture;
    const engine::Colour colour = kinds[std::size_t(piece.kind)].colour;
    const engine::Rect& drawn = picture.drawn;
    // Turns a point of the picture, given as fractions from its lower left, into a corner.
    // Mirroring comes before turning, so it flips the picture's own x axis. The texture's v runs
    // the other way, hence 1 - v.
    const auto corner = [&](float u, float v) -> engine::Batch::Corner {
      Vec2 from{(u - picture.pivot.x) * picture.size.x, (v - picture.pivot.y) * picture.size.y};
      if (piece.mirrored) from.x = -from.x;
      return {at + (piece.angle == 0 ? from : from.turned(piece.angle)), {u, 1 - v}, colour};
    };
    const float left = drawn.x, right = left + drawn.width, low = drawn.y,
                high = low + drawn.height;
    const engine::Batch::Corners corners{corner(left, low), corner(right, low), corner(right, high),
                                         corner(left, high)};
    batch.quad(corners, picture);
  }
}
