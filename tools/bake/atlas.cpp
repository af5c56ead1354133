/*
 * Packs pictures into texture pages and writes JSON that tells where each one lies. buildAtlas
 * hands the pictures to the shelves from the highest to the lowest, gives pictures of equal
 * content one place, and only then draws the pages, since their sizes are not known before. A
 * finished place is the corner of the picture itself, inside its border.
 */
#include "tools/bake/atlas.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <nlohmann/json.hpp>
#include <numeric>

#include "engine/assets/baked_format.h"
#include "tools/bake/cache.h"

namespace bake {
namespace {

constexpr int pageSide = 2048, sheetPageSide = 2176, gutter = 2;
constexpr int levels = 4;  // further ones would mix neighbouring pictures

struct Place {
  int page = 0, left = 0, top = 0;
};

struct Page {
  int width = 0, height = 0;
  bool relief = false;
};

// Rounds up to a multiple of 4: 5 becomes 8, and 8 stays 8.
int aligned(int length) { return (length + 3) & ~3; }

// Arranges pictures in rows, highest first.
class Shelves {
 public:
  explicit Shelves(int pageSide) : side(pageSide) {}

  // Heights must not increase from call to call, as the first picture of a row sets its height. A
  // picture larger than the side still gets a place, and its page grows beyond the side.
  Place add(int width, int height) {
    if (left + width > side || pages.empty()) newRow(height);
    const Place place{int(pages.size()) - 1, left, top};
    left += width;
    Page& page = pages.back();
    page.width = std::max(page.width, left);
    page.height = std::max(page.height, top + rowHeight);
    return place;
  }

  std::vector<Page> pages;

 private:
  void newRow(int height) {
    top += rowHeight;
    left = 0;
    rowHeight = height;
    // With a side of 2048 and a last row that ends at 1200, a height of 800 still fits, while 900
    // starts a new page.
    if (!pages.empty() && top + height <= side) return;
    top = 0;
    pages.emplace_back();
  }

  int side, left = 0, top = 0, rowHeight = 0;
};

// Draws the picture with a border of wrap pixels, taken from the opposite edge: at a width of 256,
// column -1 shows column 255 and column 256 shows column 0. The wrap must not exceed the picture's
// size, or the index would become negative.
void copy(const Bitmap& from, int wrap, Bitmap& to, int left, int top) {
  for (int y = -wrap; y < from.height + wrap; y++)
    for (int x = -wrap; x < from.width + wrap; x++)
      std::memcpy(to.at(left + x, top + y),
                  from.at((x + from.width) % from.width, (y + from.height) % from.height), 4);
}

Bitmap halved(const Bitmap& bitmap) {
  Bitmap result(bitmap.width / 2, bitmap.height / 2);
  for (int y = 0; y < result.height; y++)
    for (int x = 0; x < result.width; x++) {
      const uint8_t *above = bitmap.at(2 * x, 2 * y), *below = bitmap.at(2 * x, 2 * y + 1);
      // The 2 rounds to the nearest value: 1, 2, 2 and 2 give 9 / 4 = 2 instead of 1.
      for (int k = 0; k < 4; k++)
        result.at(x, y)[k] = uint8_t((above[k] + above[k + 4] + below[k] + below[k + 4] + 2) / 4);
    }
  return result;
}

std::string texture(Bitmap bitmap) {
  Texture header;
  header.width = uint32_t(bitmap.width);
  header.height = uint32_t(bitmap.height);
  header.levels = levels;
  std::string bytes((const char*)&header, sizeof header);
  for (int level = 0; level < levels; level++) {
    if (level) bitmap = halved(bitmap);
    bytes.append((const char*)bitmap.data.data(), bitmap.data.size());
  }
  return bytes;
}

std::string contentOf(const Picture& picture) {
  auto bytes = [](const Bitmap& bitmap) {
    return std::string_view((const char*)bitmap.data.data(), bitmap.data.size());
  };
  // The width tells apart pictures of the same bytes but another shape; the height follows from it
  // and the number of bytes. Frame, pivot and the like are left out, as describe writes them for
  // each entry.
  return Key(std::to_string(picture.colour.width))
      .with(bytes(picture.colour))
      .with(bytes(picture.normal))
      .text();
}

nlohmann::json describe(const Picture& picture, const Place& place) {
  auto rounded = [](float value) { return std::round(value * 100) / 100.0; };
  const Box& frame = picture.frame;
  nlohmann::json entry{
      {"page", place.page},
      {"rect", {place.left, place.top, picture.colour.width, picture.colour.height}},
      {"frame",
       {rounded(frame.left), rounded(frame.top), rounded(frame.width), rounded(frame.height)}},
      {"density", rounded(picture.density)}};
  // Usual values are left out, so a reader must take a missing pivot as the middle.
  if (picture.pivotX != 0.5f || picture.pivotY != 0.5f)
    entry["pivot"] = {rounded(picture.pivotX), rounded(picture.pivotY)};
  if (const float* slice = picture.slice; slice[0] + slice[1] + slice[2] + slice[3] > 0)
    entry["slice"] = {rounded(slice[0]), rounded(slice[1]), rounded(slice[2]), rounded(slice[3])};
  if (picture.angle != 0) entry["angle"] = rounded(picture.angle);
  return entry;
}

}  // namespace

Atlas buildAtlas(std::vector<AtlasEntry> entries) {
  std::vector<size_t> order(entries.size());
  std::iota(order.begin(), order.end(), size_t(0));
  // Sorts indices, so that places and entries keep the same order. Being stable, it gives the same
  // pages for the same input.
  std::stable_sort(order.begin(), order.end(), [&](size_t a, size_t b) {
    return entries[a].picture.colour.height > entries[b].picture.colour.height;
  });

  // The sheets of a land must be on the same page.
  const bool hasSheets = std::any_of(entries.begin(), entries.end(), [](const AtlasEntry& entry) {
    return entry.picture.wrap > 0;
  });
  Shelves shelves(hasSheets ? sheetPageSide : pageSide);
  std::vector<Place> places(entries.size());
  std::map<std::string, Place> known;
  std::vector<size_t> drawn;
  for (const size_t i : order) {
    const Picture& picture = entries[i].picture;
    const auto [found, isNew] = known.try_emplace(contentOf(picture));
    if (isNew) {
      // A picture 61 wide with an edge of 2 takes aligned(65) = 68 pixels, and starts 2 pixels
      // inside them.
      const int edge = std::max(gutter, picture.wrap);
      Place place = shelves.add(aligned(picture.colour.width + 2 * edge),
                                aligned(picture.colour.height + 2 * edge));
      place.left += edge;
      place.top += edge;
      found->second = place;
      if (picture.normal.width) shelves.pages[place.page].relief = true;
      // Only the first of several equal pictures is drawn.
      drawn.push_back(i);
    }
    places[i] = found->second;
  }

  Atlas atlas;
  for (size_t page = 0; page < shelves.pages.size(); page++) {
    // A multiple of 8, so that all levels have whole pixels.
    const int width = (shelves.pages[page].width + 7) & ~7,
              height = (shelves.pages[page].height + 7) & ~7;
    Bitmap colour(width, height), normal;
    if (shelves.pages[page].relief) normal = Bitmap(width, height);
    for (const size_t i : drawn) {
      if (places[i].page != int(page)) continue;
      const Picture& picture = entries[i].picture;
      copy(picture.colour, picture.wrap, colour, places[i].left, places[i].top);
      if (picture.normal.width)
        copy(picture.normal, picture.wrap, normal, places[i].left, places[i].top);
    }
    atlas.pages.push_back(
        {texture(std::move(colour)), normal.width ? texture(std::move(normal)) : ""});
  }

  nlohmann::json pictures = nlohmann::json::object();
  for (size_t i = 0; i < entries.size(); i++)
    pictures["art/" + entries[i].name] = describe(entries[i].picture, places[i]);
  atlas.pictures = pictures.dump();
  return atlas;
}

}  // namespace bake
