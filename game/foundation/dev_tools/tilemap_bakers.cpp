/*
 * Paints the pictures of tilemap cells into one large image in memory and saves it as a PNG file
 * in the data folder. Both bakers work out the used area in cells, create a Canvas of that size in
 * pixels, let the free function paint() copy the cells into it and pass it to save(). Cell
 * coordinates have y up while the image stores its top row first, and Canvas::paint() converts
 * between them.
 */
#include "game/foundation/dev_tools/tilemap_bakers.h"

#include "engine/core/log.h"
#include "engine/render/picture.h"
#include "engine/render/textures/pages.h"
#include "engine/render/textures/png.h"
#include "engine/render/tilemap.h"
#include "engine/storage/files.h"

COMPONENT(ContextAwareAnimatedTilemapBaker, tilemap, pixelsPerUnit, animationFrames, textureName,
          BakeAnimatedTilemap)
COMPONENT(TilemapToSprite, tilemaps, pixelsPerUnit, textureName, BakeTilemaps)

using engine::Int2;

namespace {

// Limit for each side in pixels. A full square takes 16384 * 16384 * 4 bytes, which is 1 GiB.
constexpr int longestSide = 16384;

// An image that is transparent at first. Rows are stored top first, as in the file.
class Canvas {
 public:
  explicit Canvas(Int2 size) : size_(size) {
    // Must come before the allocation: a negative side would turn into a huge number in the
    // conversion to size_t.
    if (size.x < 1 || size.y < 1 || size.x > longestSide || size.y > longestSide)
      throw std::runtime_error("A picture of " + std::to_string(size.x) + " x " +
                               std::to_string(size.y) + " pixels cannot be baked");
    pixels_.resize(std::size_t(size.x) * std::size_t(size.y) * 4);
  }

  // Replaces what is there. `corner` is the lower left one, with y up. Parts outside are cut off.
  void paint(const engine::Picture& picture, Int2 corner) {
    // Receives the width and height of the picture from pages::pixels().
    Int2 from;
    const std::vector<std::uint8_t> pixels = engine::pages::pixels(picture, from);
    // Row of the canvas for the picture's top row. With a canvas 48 high, a corner at y 16 and a
    // picture 16 high, this is 48 - 16 - 16 = 16, so rows 16 to 31 are filled. A negative value
    // means that the picture rises above the canvas, and the loop skips that many rows.
    const int top = size_.y - corner.y - from.y;
    const int width = std::min(from.x, size_.x - corner.x);
    for (int y = std::max(0, -top); y < from.y; ++y)
      for (int x = 0; x < width; ++x)
        copyPixel(&pixels[std::size_t(y * from.x + x) * 4], {corner.x + x, top + y});
  }

  bool save(const std::string& name) const {
    return engine::files::write(name, engine::png::write(size_, pixels_));
  }

 private:
  // Baked colours are premultiplied by alpha; those of PNG files are not.
  void copyPixel(const std::uint8_t* from, Int2 place) {
    std::uint8_t* to =
        &pixels_[(std::size_t(place.y) * std::size_t(size_.x) + std::size_t(place.x)) * 4];
    // Divides by alpha with rounding: a part of 64 at alpha 128 becomes (64 * 255 + 64) / 128 =
    // 128. Alpha 0 is handled apart to avoid a division by zero, and the limit of 255 catches
    // parts greater than alpha.
    const int alpha = to[3] = from[3];
    for (int part = 0; part < 3; ++part)
      to[part] = alpha ? std::uint8_t(std::min(255, (from[part] * 255 + alpha / 2) / alpha)) : 0;
  }

  Int2 size_;
  std::vector<std::uint8_t> pixels_;
};

// Cells without a picture stay as they are. The origin is the cell that lands in the lower left
// corner, and left moves everything to the right, in pixels.
void paint(Canvas& canvas, const engine::Tilemap& map, Int2 origin, int pixelsPerUnit, int left,
           int frame) {
  const auto cells = map.usedCells();
  for (int y = cells.min.y; y < cells.min.y + cells.size.y; ++y)
    for (int x = cells.min.x; x < cells.min.x + cells.size.x; ++x)
      if (const auto picture = map.picture({x, y}, frame))
        canvas.paint(*picture,
                     {left + pixelsPerUnit * (x - origin.x), pixelsPerUnit * (y - origin.y)});
}

void save(const Canvas& canvas, const std::string& name, const std::string& success) {
  const std::string file = name + ".png";
  if (canvas.save(file)) engine::log::info(success + engine::files::dataFolder() + "/" + file);
}

}  // namespace

void ContextAwareAnimatedTilemapBaker::BakeAnimatedTilemap() {
  const auto cells = tilemap->usedCells();
  const int width = cells.size.x * pixelsPerUnit;
  // One strip for each frame: 10 cells of 16 pixels are 160 wide, so 4 frames need 640, and frame
  // 2 starts at 320.
  Canvas canvas({width * animationFrames, cells.size.y * pixelsPerUnit});
  for (int frame = 0; frame < animationFrames; ++frame)
    paint(canvas, *tilemap, cells.min, pixelsPerUnit, frame * width, frame);
  save(canvas, textureName, "Context-aware animated tilemap baked successfully: ");
}

void TilemapToSprite::BakeTilemaps() {
  // GetCombinedBounds() needs at least one map, since at(0) throws for an empty list.
  if (tilemaps.empty()) return engine::log::error("Tilemaps are not assigned.");
  const Bounds all = GetCombinedBounds(tilemaps);
  Canvas canvas(all.size * pixelsPerUnit);
  for (const auto& map : tilemaps) paint(canvas, *map, all.position, pixelsPerUnit, 0, 0);
  save(canvas, textureName, "Full-resolution Tilemap baked successfully: ");
}

TilemapToSprite::Bounds TilemapToSprite::GetCombinedBounds(
    const std::vector<engine::Ref<engine::Tilemap>>& maps) {
  const auto boundsOf = [](const engine::Tilemap& map) {
    const auto cells = map.usedCells();
    return Bounds{cells.min, cells.size};
  };
  // Starts with a real map, because an empty Bounds would pull the cell (0, 0) into the area.
  Bounds all = boundsOf(*maps.at(0));
  for (const auto& map : maps) all = EncapsulateBounds(all, boundsOf(*map));
  return all;
}

TilemapToSprite::Bounds TilemapToSprite::EncapsulateBounds(const Bounds& a, const Bounds& b) {
  // Sizes cannot be compared directly, only edges. On one axis, 0 with size 4 and -2 with size 3
  // give the edges -2 and 4, hence position -2 and size 6.
  const Int2 low{std::min(a.position.x, b.position.x), std::min(a.position.y, b.position.y)};
  const Int2 high{std::max(a.position.x + a.size.x, b.position.x + b.size.x),
                  std::max(a.position.y + a.size.y, b.position.y + b.size.y)};
  return {low, high - low};
}
