/*
 * Bakes seamless sheets of stone and grass, each as a colour bitmap with a matching normal map.
 * For stone, the sheet's name selects either a layout of laid stones or a field of scattered
 * points. That is turned once into a Stonework of relief and per-pixel shares, which is cached,
 * and paintStones then applies the recipe's palette and derives the normals. Grass has no such
 * stage: strokes go onto a canvas, and the brightness of the result becomes the relief. Random
 * draws come from fixed seeds, so changing the number or order of draws changes every stone or
 * stroke after that point.
 */
#include "tools/bake/tiles.h"

#include <cmath>
#include <map>
#include <memory>
#include <mutex>
#include <stdexcept>

#include "tools/bake/drawing/canvas.h"

namespace bake {
namespace {

// 8 cells of 128 pixels make 1024, the width of every sheet here. Heights vary between sheets.
constexpr int width = sheetCells * cellPx;

struct Stone {
  int x = 0, y = 0, width = 1, height = 1;  // in units of the layout
  // Random values of one stone. They stay the same over its whole area, which makes it read as a
  // single piece.
  float level = 0, shade = 0, joint = 0, tiltX = 0, tiltY = 0;
};

struct Size {
  int width, height;
};

// Stones on a grid of units, continuing across its edges.
class Layout {
 public:
  // An owner of -1 marks a free unit; other values are indices into stones.
  Layout(int columnCount, int rowCount)
      : columns(columnCount), rows(rowCount), owner(size_t(columnCount) * rowCount, -1) {}

  // Wraps both coordinates, so a stone may hang over an edge and go on at the other side. Adding
  // the size first keeps the remainder positive for coordinates down to minus one whole sheet.
  // With 16 columns, x = -1 gives 15 and x = 16 gives 0.
  int& ownerAt(int x, int y) {
    return owner[(y + rows) % rows * columns + (x + columns) % columns];
  }
  // Valid only for a unit that has an owner, so a layout must be completely covered before it is
  // read. The three functions below that build layouts ensure this.
  const Stone& stoneAt(int x, int y) { return stones[ownerAt(x, y)]; }

  bool fits(int x, int y, Size size) {
    for (int j = 0; j < size.height; j++)
      for (int i = 0; i < size.width; i++)
        if (ownerAt(x + i, y + j) >= 0) return false;
    return true;
  }

  // Takes exactly five draws from the dice. The caller has to make sure that the units are free,
  // because earlier owners are overwritten without a check.
  void lay(int x, int y, Size size, Dice& dice) {
    Stone stone{x, y, size.width, size.height};
    for (float* value : {&stone.level, &stone.shade, &stone.joint, &stone.tiltX, &stone.tiltY})
      *value = float(dice());
    // Centres the tilt on zero, so that stones lean either way.
    stone.tiltX -= 0.5f;
    stone.tiltY -= 0.5f;
    // The stone is appended only afterwards, so the present count is already its index.
    for (int j = 0; j < size.height; j++)
      for (int i = 0; i < size.width; i++) ownerAt(x + i, y + j) = int(stones.size());
    stones.push_back(stone);
  }

  int columns, rows;

 private:
  std::vector<Stone> stones;
  std::vector<int> owner;
};

// Fits in stones of random sizes wherever there is room.
Layout paving(int columns, int rows, const std::vector<Size>& sizes, uint32_t seed) {
  // Scans row by row. A stone may already cover units further on, or reach round an edge, so taken
  // units are skipped.
  Layout layout(columns, rows);
  Dice dice(seed);
  for (int y = 0; y < rows; y++)
    for (int x = 0; x < columns; x++) {
      if (layout.ownerAt(x, y) >= 0) continue;
      Size size{1, 1};
      // After 11 sizes that do not fit, the stone stays at one unit. That always fits, since the
      // unit is known to be free, and so no gaps remain even if the list has no such size.
      for (int tries = 0; tries < 11; tries++) {
        const Size candidate = sizes[dice.below(int(sizes.size()))];
        if (!layout.fits(x, y, candidate)) continue;
        size = candidate;
        break;
      }
      layout.lay(x, y, size, dice);
    }
  return layout;
}

// Rows of bricks, two or three units long. Every other row is shifted by one.
Layout courses(int columns, int rows, double longShare, uint32_t seed) {
  Layout layout(columns, rows);
  Dice dice(seed);
  for (int y = 0; y < rows; y++)
    for (int x = y % 2; x < y % 2 + columns;) {
      // A first draw below 0.18 gives a single unit; otherwise a second draw decides between three
      // and two.
      const int wanted = dice() < 0.18 ? 1 : dice() < longShare ? 3 : 2;
      // Cuts the last brick to the room left. With 8 columns, row 1 runs from 1 to 9: at x = 7 a
      // wanted length of 3 becomes 2, which covers columns 7 and 0.
      const int length = std::min(y % 2 + columns - x, wanted);
      layout.lay(x % columns, y, {length, 1}, dice);
      x += length;
    }
  return layout;
}

// Bricks of two units, alternately horizontal and vertical.
Layout herringbone(int columns, int rows, uint32_t seed) {
  Layout layout(columns, rows);
  Dice dice(seed);
  for (int y = 0; y < rows; y++)
    for (int x = 0; x < columns; x++) {
      // Diagonals repeat every four units. Remainder 0 starts a horizontal brick, whose second
      // half is the unit with remainder 1; remainder 3 starts a vertical one, whose lower half has
      // remainder 2. Every unit is thus covered once, provided that columns and rows are multiples
      // of 4, or the pattern would break at the edges. Adding 4 * rows keeps the left operand
      // positive.
      const int turn = (x - y + 4 * rows) % 4;
      if (turn == 0) layout.lay(x, y, {2, 1}, dice);
      if (turn == 3) layout.lay(x, y, {1, 2}, dice);
    }
  return layout;
}

// Repeated sizes are more likely to be drawn: 2 by 2 stands for two of the eight entries here.
const std::vector<Size> mixed{{2, 2}, {2, 1}, {1, 2}, {1, 1}, {2, 2}, {2, 1}, {1, 2}, {3, 2}};
const std::vector<Size> slabs{{4, 4}, {4, 4}, {4, 2}, {2, 4}, {2, 2}};
const std::vector<Size> small{{1, 1}, {1, 1}, {2, 1}, {1, 2}, {1, 1}};

// How the stones of a sheet are laid and cut. Lengths are in pixels.
struct Masonry {
  int rows;  // height in cells
  Layout layout;
  float joint, round, bevel, warp;  // warp: how much the joints are bent
  float depth, rough;               // height of the stones, and of their grain
  float moss;                       // how much grows in the joints
  uint32_t seed;
  float contrast = 0.17f;  // between stones
};

// The values follow the order of Masonry's fields. The layout has a seed of its own, separate from
// that of the surface noise. One unit is the sheet's size divided by the layout's: for "floor"
// 1024 / 16 = 64 pixels, for "face" 1024 / 32 = 32 by 128 / 4 = 32. Stretching a layout to other
// proportions stretches its stones.
Masonry masonryOf(const std::string& sheet) {
  if (sheet == "floor") return {8, paving(16, 16, mixed, 11), 2, 9, 8, 15, 5.5f, 2.6f, 1, 11};
  if (sheet == "face") return {1, courses(32, 4, 0.35, 77), 1.5f, 6, 7, 7, 5, 2.4f, 0.9f, 51};
  // Rough, because torches burn next to them
  if (sheet == "cap") return {1, courses(16, 4, 0.6, 5), 1.8f, 7, 8, 7, 7, 5, 0.5f, 61, 0.3f};
  if (sheet == "cobble")
    return {8, paving(32, 32, small, 91), 2.2f, 11, 9, 12, 5.5f, 2, 1.1f, 91, 0.3f};
  // Precisely cut
  if (sheet == "dressed floor")
    return {8, courses(16, 8, 0.4, 13), 1.6f, 5, 7, 4, 4.5f, 2.4f, 0.5f, 13, 0.24f};
  if (sheet == "dressed face")
    return {1, courses(16, 2, 0.5, 79), 1.8f, 6, 9, 4, 6, 2.4f, 0.6f, 53};
  if (sheet == "herringbone floor")
    return {8, herringbone(24, 24, 17), 1.6f, 8, 7, 9, 5, 2.2f, 1.5f, 17, 0.26f};
  if (sheet == "herringbone face")
    return {1, paving(32, 4, small, 83), 2, 13, 10, 8, 6, 2.4f, 1.3f, 57, 0.24f};
  if (sheet == "slabs floor")
    return {8, paving(16, 16, slabs, 19), 1.4f, 6, 6, 6, 4, 2.8f, 0.9f, 19, 0.2f};
  if (sheet == "slabs face") return {1, courses(8, 2, 0.2, 85), 1.4f, 5, 7, 4, 5, 2.8f, 0.5f, 59};
  // With much grass in the joints
  if (sheet == "overgrown floor")
    return {8, paving(24, 24, mixed, 23), 5.5f, 12, 8, 20, 5, 2.8f, 2.6f, 23, 0.26f};
  if (sheet == "overgrown face")
    return {1, paving(24, 4, mixed, 87), 2.4f, 8, 8, 9, 6, 2.8f, 1.8f, 63, 0.24f};
  // "top" also ends here, as it exists only as rock.
  throw std::runtime_error("there is no sheet \"" + sheet + "\"");
}

// Returns how deep a point is inside a rounded rectangle; negative outside.
float depthInside(float x, float y, float w, float h, float round) {
  // Measures from the centre, which folds the four corners into one. For a square of 64 with a
  // rounding of 9, the centre gives 32, the middle of a side 0 and the sharp corner 9 - 12.7 =
  // -3.7, so the corner is cut off.
  const float dx = std::fabs(x - w / 2) - w / 2 + round, dy = std::fabs(y - h / 2) - h / 2 + round;
  return round - std::hypot(std::max(dx, 0.0f), std::max(dy, 0.0f)) -
         std::min(std::max(dx, dy), 0.0f);
}

// The part that all lands share; only the colours differ.
struct Stonework {
  // Holds proportions and brightness but no colours, so one Stonework serves recipes with
  // different palettes.
  struct Pixel {
    float light, joint, stone, moss, mossLight;  // stone: its share; the rest is joint
    float shade;                                 // selects the stone's colour
  };
  int height = 0;
  std::vector<Pixel> pixels;
  // Heights are in pixels, like the distances between the points, so a rise of 1 per pixel is a
  // slope of 45 degrees.
  Field relief;
};

// Takes its own copy because the layout's lookups are not const.
Stonework layStones(Masonry masonry) {
  const int height = masonry.rows * cellPx;
  const float unitX = float(width) / float(masonry.layout.columns);
  const float unitY = float(height) / float(masonry.layout.rows);
  Stonework work{height, std::vector<Stonework::Pixel>(size_t(width) * height),
                 Field(size_t(width) * height)};
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) {
      // Noise that repeats with the sheet: at frequency 4 the right edge lies at 8 * 4 = 32, which
      // is also the period passed. Frequencies have to be whole numbers for this. The salt
      // separates the patterns of one sheet from each other.
      auto grain = [&](int frequency, uint32_t salt, int octaves) {
        return noise(double(x) / cellPx * frequency, double(y) / cellPx * frequency,
                     sheetCells * frequency, masonry.rows * frequency, masonry.seed + salt,
                     octaves);
      };
      // Bends straight edges, which look artificial, by reading the stone at a shifted position.
      const float px = float(x) + (grain(4, 1, 3) - 0.5f) * masonry.warp;
      const float py = float(y) + (grain(4, 2, 3) - 0.5f) * masonry.warp;
      // Bending can move the position just outside the sheet. Rounding down turns -0.1 into -1,
      // which wraps to the last column; a plain cast would give 0 and the wrong stone.
      const Stone& stone =
          masonry.layout.stoneAt(int(std::floor(px / unitX)), int(std::floor(py / unitY)));
      const float stoneWidth = float(stone.width) * unitX,
                  stoneHeight = float(stone.height) * unitY;
      // The position within the stone, also where it continues across an edge. A stone two units
      // wide that starts at column 15 of 16 begins at pixel 960; for px = 10 this gives 10 - 960 +
      // 1024 = 74, within its second unit of 64.
      const float inX = std::fmod(px - float(stone.x) * unitX + width, float(width));
      const float inY = std::fmod(py - float(stone.y) * unitY + float(height), float(height));
      // Shrinks the stone by its share of the joint, between 0.6 and 1.4 times the set width for
      // draws from 0 to 1. Both neighbours shrink, so the gap is the sum of the two.
      const float inside = depthInside(inX, inY, stoneWidth, stoneHeight, masonry.round) -
                           masonry.joint * (0.6f + 0.8f * stone.joint);

      const float coarse = grain(6, 5, 5), fine = grain(22, 9, 3), patches = grain(1, 21, 3);
      // Chips appear where the coarse noise exceeds 0.66 and fade out towards the middle of the
      // stone. With a bevel of 8 they end 17.6 pixels from the edge.
      const float chipped =
          share((coarse - 0.66f) * 9) * share(1 - inside / (masonry.bevel * 2.2f));
      // Three conditions multiplied, so moss needs all of them: a large patch, a rough spot within
      // it, and closeness to a joint. Inside a joint the last is at its strongest; on a stone with
      // a bevel of 8 it reaches zero 9 pixels from the edge.
      const float mossy = masonry.moss * share((patches - 0.6f) * 7) *
                          share((coarse + fine / 2 - 0.66f) * 9) *
                          share(1.25f - std::max(inside, 0.0f) / (masonry.bevel * 0.9f));

      float& relief = work.relief[size_t(y) * width + x];
      if (inside < 0)
        relief = (fine - 0.5f) * masonry.rough / 2;
      else {
        // The edge follows a quarter circle: steep at the joint, flat once the bevel ends.
        // Halfway, slope is 0.5 and the height sqrt(0.75) = 0.87 of the full depth.
        const float slope = 1 - share(inside / masonry.bevel);
        const float tilt =
            stone.tiltX * (inX / stoneWidth - 0.5f) + stone.tiltY * (inY / stoneHeight - 0.5f);
        // Tilt is zero at the stone's centre, so leaning does not change its average height; level
        // is what raises one stone above another.
        relief = masonry.depth * (std::sqrt(1 - slope * slope) + 0.9f * tilt + 0.35f * stone.level -
                                  0.5f * chipped) +
                 masonry.rough * (coarse - 0.5f + 0.35f * (fine - 0.5f));
      }
      // Added after both cases, so moss swells over joints and stones alike.
      relief += mossy * 2.2f;

      // The outermost pixels of a stone take 45% of the joint's colour, falling to none 5 pixels
      // in, which avoids a hard line. Chipped places are darkened by up to a quarter.
      work.pixels[size_t(y) * width + x] = {
          .light = (0.84f + stone.level * masonry.contrast + (coarse - 0.5f) * 0.34f +
                    (fine - 0.5f) * 0.14f) *
                   (1 - chipped / 4),
          .joint = 0.8f + fine / 2,
          .stone = inside < 0 ? 0 : mix(0.55f, 1, share(inside / 5)),
          .moss = mossy * 0.9f,
          .mossLight = 0.45f + fine,
          .shade = stone.shade};
    }
  return work;
}

// Finds the two nearest of random points, which continue across the edges of the sheet.
class Crags {
 public:
  // One point per grid square, placed at random within it. This keeps the spacing even enough that
  // a search can be confined to neighbouring squares.
  Crags(int columnCount, int rowCount, uint32_t seed) : columns(columnCount), rows(rowCount) {
    Dice dice(seed);
    points.resize(size_t(columns) * rows);
    for (Point& point : points)
      for (float* value : {&point.x, &point.y, &point.level, &point.tiltX, &point.tiltY})
        *value = float(dice());
  }

  struct Facet {
    float edge;    // distance to the next one, relative to the spacing of the points
    float height;  // of its tilted surface at this position
    float level;
  };
  // x and y: 0 to 1 across the sheet
  Facet at(float x, float y) const {
    // From here on, distances are in grid squares and not in pixels, so facets are stretched if
    // the squares are not square on the sheet.
    x *= float(columns), y *= float(rows);
    float nearest = 9, next = 9;
    Facet facet{};
    for (int j = int(std::floor(y)) - 1; j <= int(std::floor(y)) + 1; j++)
      for (int i = int(std::floor(x)) - 1; i <= int(std::floor(x)) + 1; i++) {
        // Only the lookup wraps. The distance below uses the unwrapped i and j, so a point from
        // across the edge counts as lying just beyond it.
        const Point& p =
            points[size_t((j + 2 * rows) % rows * columns + (i + 2 * columns) % columns)];
        const float dx = x - float(i) - p.x, dy = y - float(j) - p.y;
        const float away = std::sqrt(dx * dx + dy * dy);
        // Has to come before nearest changes, because the previous nearest becomes the second.
        // With 0.5 and 0.8 so far, a distance of 0.3 leaves 0.3 and 0.5, while 0.6 leaves 0.5 and
        // 0.6.
        next = std::min(next, std::max(away, nearest));
        if (away >= nearest) continue;
        nearest = away;
        facet = {0, dx * (p.tiltX - 0.5f) + dy * (p.tiltY - 0.5f), p.level};
      }
    // Zero where two points are equally near, which is the crack between two blocks, and growing
    // towards the middle of each.
    facet.edge = next - nearest;
    return facet;
  }

 private:
  struct Point {
    float x, y, level, tiltX, tiltY;
  };
  int columns, rows;
  std::vector<Point> points;
};

// Natural rock: cracked blocks with chipped surfaces.
struct Rock {
  int rows;  // height in cells
  // Large blocks, and smaller facets that break up their surfaces.
  Crags blocks, chips;
  // Has to be a whole number: over the full height the pattern moves sideways by that many sheet
  // widths, and only a whole one meets itself at the upper edge.
  float slant;         // of its layers, which distinguishes it from paving
  float relief;        // strength of the relief
  float crack, sharp;  // darkness and sharpness of the cracks
  float moss;
  uint32_t seed;
};

// Each Crags is given as columns, rows and seed. The 7 by 14 blocks of "top" measure about 146 by
// 73 pixels, the 19 by 2 of "face" about 54 by 64.
Rock rockOf(const std::string& sheet) {
  if (sheet == "top") return {8, {7, 14, 31}, {21, 35, 37}, 1, 1, 1, 11, 0, 32};
  if (sheet == "floor") return {8, {9, 10, 41}, {44, 46, 47}, 0, 0.3f, 0.4f, 16, 1, 42};
  if (sheet == "face") return {1, {19, 2, 51}, {46, 5, 57}, 0, 0.7f, 0.9f, 9, 0.8f, 52};
  if (sheet == "cap") return {1, {15, 2, 61}, {40, 5, 67}, 0, 0.5f, 0.8f, 10, 0.3f, 62};
  throw std::runtime_error("there is no rock for the sheet \"" + sheet + "\"");
}

Stonework layRock(const Rock& rock) {
  const int height = rock.rows * cellPx;
  Stonework work{height, std::vector<Stonework::Pixel>(size_t(width) * height),
                 Field(size_t(width) * height)};
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) {
      // Repeats with the sheet like the noise of layStones, but is centred on zero.
      auto grain = [&](int frequency, uint32_t salt) {
        return noise(double(x) / cellPx * frequency, double(y) / cellPx * frequency,
                     sheetCells * frequency, rock.rows * frequency, rock.seed + salt, 3) -
               0.5f;
      };
      // Shifting the position by noise bends the straight borders between facets. v may leave 0 to
      // 1 slightly, which the wrapping in Crags absorbs; u is brought back by the remainder, with
      // 1 added to keep it positive.
      const float v = (float(y) + grain(3, 0) * 22) / float(height);
      const float u = std::fmod((float(x) + grain(3, 1) * 22) / width + v * rock.slant + 1, 1.f);
      const Crags::Facet block = rock.blocks.at(u, v), chip = rock.chips.at(u, v);
      const float fine = grain(14, 2);
      const float mossy = rock.moss * share((grain(1, 4) - 0.06f) * 6) *
                          share((grain(6, 5) + fine / 2 + 0.02f) * 7);
      // Capping the distance makes a groove with a level block beyond it. Without the cap each
      // block would rise to a peak. At a relief of 1 the rise is at most 34 * 0.3 = 10.2 pixels.
      work.relief[size_t(y) * width + x] =
          rock.relief * (34 * std::min(block.edge, 0.3f) + 22 * block.height +
                         9 * std::min(chip.edge, 0.4f) + 3 * fine) +
          1.5f * mossy;
      // Cracks are drawn as a share of joint colour. A crack of 0.9 leaves 0.1 of stone in the
      // deepest place, and at a sharpness of 9 full stone returns at a distance of 1/9.
      work.pixels[size_t(y) * width + x] = {
          .light =
              0.84f + 0.16f * block.level + 0.16f * chip.level + 0.2f * fine + 0.2f * grain(1, 3),
          .joint = 1,
          .stone = mix(1 - rock.crack, 1, share(block.edge * rock.sharp)),
          .moss = mossy * 0.8f,
          .mossLight = 0.95f + fine,
          .shade = block.level};
    }
  return work;
}

// Computes each sheet once, on first request, and may be called from several threads. Entries are
// never removed, so the returned reference stays valid.
const Stonework& stoneworkOf(const std::string& sheet, bool isRock) {
  struct Once {
    std::once_flag laid;
    Stonework work;
  };
  static std::mutex adding;
  static std::map<std::string, std::unique_ptr<Once>> all;
  Once* one = nullptr;
  {
    // Held only while the entry is found or added. Different sheets can then be laid at the same
    // time, while threads that want the same one wait at call_once. If laying throws, the flag
    // stays unset and the next call tries again.
    const std::lock_guard lock(adding);
    // The prefix separates rock from masonry, since both have a "floor", a "face" and a "cap".
    auto& slot = all[isRock ? "rock " + sheet : sheet];
    if (!slot) slot = std::make_unique<Once>();
    one = slot.get();
  }
  std::call_once(one->laid, [&] {
    one->work = isRock ? layRock(rockOf(sheet)) : layStones(masonryOf(sheet));
  });
  return one->work;
}

struct Slope {
  float x, y, length;
};

// The x and y of the unit normal, from the difference between the neighbours on both sides. Where
// the ground rises by 1 per pixel to the right, slopeX is -1 and x is -1 / sqrt(2) = -0.71: the
// surface faces left.
Slope slopeAt(const Field& relief, int x, int y, int height) {
  auto at = [&](int column, int row) {
    return relief[size_t((row + height) % height) * width + (column + width) % width];
  };
  const float slopeX = (at(x - 1, y) - at(x + 1, y)) / 2,
              slopeY = (at(x, y - 1) - at(x, y + 1)) / 2;
  const float length = std::sqrt(slopeX * slopeX + slopeY * slopeY + 1);
  return {slopeX / length, slopeY / length, length};
}

// Returns the normals of a height field that continues across its edges.
Bitmap normalsOf(const Field& relief, int height) {
  Bitmap normals(width, height);
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) {
      const Slope slope = slopeAt(relief, x, y, height);
      // Maps -1 to 1 onto 0 to 255. The third channel carries the height instead of the normal's
      // z, which can be recovered from x and y; a height of 5 gives 168.
      normals.set(
          x, y,
          {(slope.x + 1) * 127.5f, (slope.y + 1) * 127.5f, 128 + relief[size_t(y) * width + x] * 8},
          1);
    }
  return normals;
}

Picture sheetOf(Bitmap colour, Bitmap normal) {
  Picture picture;
  // Reads the size before the bitmap is moved away below.
  picture.frame = {0, 0, float(colour.width), float(colour.height)};
  picture.density = cellPx;
  picture.wrap = 16;
  picture.colour = std::move(colour);
  picture.normal = std::move(normal);
  return picture;
}

struct Palette {
  std::vector<Colour> stones;
  Colour joint, moss;
};

// All sheets of a land take their colours from its floor.
Palette paletteOf(const Fields& recipe, const std::string& sheet) {
  // A recipe that lists stones gives the joint as well, and nothing is derived from the floor.
  const Colour moss = recipe.colour("moss");
  if (recipe.has("stones")) return {recipe.colours("stones"), recipe.colour("joint"), moss};
  const Colour floor = recipe.colour("floor");
  // Only ambient light reaches rock, which is equally bright in all lands.
  const float rock = 92 / (0.3f * floor.r + 0.59f * floor.g + 0.11f * floor.b);
  const struct {
    const char* sheet;
    Colour stone;
    float joint;
  } shares[] = {{"floor", {1, 1, 1}, 0.44f},
                {"top", Colour{0.88f, 0.98f, 1.42f} * rock, 0.42f * rock},
                {"face", {0.56f, 0.63f, 0.78f}, 0.2f},
                {"cap", {1.55f, 1.55f, 1.5f}, 0.34f}};
  Palette palette{.moss = moss};
  // A sheet outside this table, such as cobble, has to bring its own stones.
  for (const auto& part : shares) {
    if (sheet != part.sheet) continue;
    // Slightly warmer, cooler and lighter varieties, between which a stone's shade chooses.
    for (const Colour& variety :
         {Colour{1, 1, 1}, {1.06f, 1.04f, 0.98f}, {0.95f, 0.96f, 1.04f}, {1.08f, 1.02f, 0.95f}})
      palette.stones.push_back(floor * variety * part.stone);
    palette.joint = floor * part.joint + Colour{0, 0, 6};
  }
  return palette;
}

}  // namespace

Picture paintStones(const Fields& recipe, Icons&) {
  // The manner of laying comes first in the name: "dressed" and "floor" give "dressed floor".
  const std::string sheet = recipe.text("sheet"), laid = recipe.text("laid", "");
  const Stonework& work = stoneworkOf(laid.empty() ? sheet : laid + " " + sheet,
                                      recipe.flag("rough") || sheet == "top");
  const Palette palette = paletteOf(recipe, sheet);
  Bitmap colour(width, work.height);
  for (int y = 0; y < work.height; y++)
    for (int x = 0; x < width; x++) {
      const auto& pixel = work.pixels[size_t(y) * width + x];
      // Splits the range of shade evenly over the colours: with four of them, 0.6 selects index 2.
      const Colour& own = palette.stones[size_t(pixel.shade * float(palette.stones.size()))];
      // Stone covers the joint, then moss covers both.
      const Colour bare = mix(palette.joint * pixel.joint, own * pixel.light, pixel.stone);
      const Colour grown = mix(bare, palette.moss * pixel.mossLight, pixel.moss);
      // Some fixed light from the upper left makes stones recognisable where the light is flat.
      const Slope slope = slopeAt(work.relief, x, y, work.height);
      // Level ground keeps its colour: 1.44 - 0.55 * 0.8 = 1. A normal of -0.5, -0.5, facing the
      // upper left, gives 1.22.
      colour.set(x, y, grown * (1.44f - 0.55f * (0.3f * (slope.x + 1) + 0.5f * (slope.y + 1))), 1);
    }
  return sheetOf(std::move(colour), normalsOf(work.relief, work.height));
}

// Paints grass in strokes, with darker and lighter areas. Its brightness is also its relief.
Picture paintGrass(const Fields& recipe, Icons&) {
  constexpr int side = width;
  const std::vector<Colour> blades = recipe.colours("blades"), flowers = recipe.colours("flowers");
  const Colour ground = recipe.colour("colour");
  // Used for the soil and again for the strokes, so that dark and light areas of both coincide.
  auto patches = [](double x, double y) {
    return noise(x / cellPx, y / cellPx, sheetCells, sheetCells, 5, 4);
  };

  Picture soil;
  soil.colour = Bitmap(side, side);
  soil.frame = {0, 0, side, side};
  for (int y = 0; y < side; y++)
    for (int x = 0; x < side; x++) {
      const float fine = noise(double(x) / cellPx * 5, double(y) / cellPx * 5, 5 * sheetCells,
                               5 * sheetCells, 8, 3);
      soil.colour.set(x, y, ground * (0.72f + patches(x, y) / 2 + 0.12f * fine), 1);
    }

  Canvas canvas(side, side, 1);
  canvas.picture(soil, side / 2.0, side / 2.0, side);
  Dice dice(5);
  // The recipe gives strokes per cell; a sheet has 64 cells.
  const int strokes = int(recipe.number("strokes")) * sheetCells * sheetCells;
  for (int i = 0; i < strokes; i++) {
    const double x = dice() * side, y = dice() * side;
    // Brighter areas pick later entries of blades, with some chance mixed in. For four blades, a
    // patch of 0.5 and a draw of 0.5 give (0.75 - 0.25 + 0.175) * 4 = 2.7, thus index 2. The clamp
    // catches both ends.
    const double brightness = (patches(x, y) * 1.5 - 0.25 + dice() * 0.35) * double(blades.size());
    const Colour& blade = blades[size_t(clamp(int(brightness), 0, int(blades.size()) - 1))];
    const Tint tint(blade, float(0.55 + dice() * 0.4));
    // Everything random is drawn before the copies are made, so that they match.
    const double thickness = 1.4 + dice() * 1.6, height = 7 + dice() * 11, lean = dice.around() * 8;
    for (const double left : {x, x - side})
      for (const double top : {y, y - side, y + side}) {  // again across the edge
        // Skips copies that are too far out to show. A stroke reaches at most 18 pixels up from
        // its foot, so one at y = 5 also needs the copy at side + 5, whose tip enters at the
        // bottom.
        if (left < -20 || top < -20 || top > side + 20) continue;
        canvas.curve({left, top}, {left + lean / 5, top - height * 0.6},
                     {left + lean, top - height}, thickness, tint);
      }
  }
  for (int i = 0; i < 150; i++) {
    const double x = 20 + dice() * (side - 40), y = 20 + dice() * (side - 40);
    // A fractional count rounds up: 2.4 gives three flowers.
    for (double k = 0, count = 1 + dice() * 3; k < count; k++) {
      const double left = x + dice.around() * 26, top = y + dice.around() * 20;
      // A dark disc slightly lower serves as the flower's shadow, so it has to be drawn first.
      canvas.disc(left, top + 2, 3, Tint({10, 20, 14}, 0.4f));
      canvas.disc(left, top, 2.6, flowers[size_t(i) % flowers.size()]);
    }
  }

  Bitmap colour = canvas.bitmap();
  Field relief(size_t(side) * side);
  // Red and green only: 100 and 120 give a height of 2.64.
  for (size_t i = 0; i < relief.size(); i++)
    relief[i] = float(colour.data[i * 4] + colour.data[i * 4 + 1]) * 0.012f;
  return sheetOf(std::move(colour), normalsOf(relief, side));
}

}  // namespace bake
