/*
 * Turns the baked atlases of a folder into pictures and OpenGL textures. Opening reads just the
 * headers of the pages, arranges those without relief on the layers of a shared texture, and only
 * then describes the pictures, whose uv depend on that arrangement. Pixels follow when use first
 * meets a page while the window is open. Closing sets the whole state aside, and the next opening
 * takes it back if folder and pages match. Numbers from firstMade upwards belong to textures made
 * while playing, kept in a list of their own.
 */
#include "engine/render/pages.h"

#include <GLES3/gl3.h>

#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/assets/baked_format.h"
#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/platform/window.h"
#include "engine/render/gl.h"
#include "engine/render/picture.h"
#include "engine/render/texture.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"

namespace engine::pages {

namespace {

struct Page {
  std::string colour, normal;  // files; no normals: a part of the shared texture
  Int2 size;
  int levels = 1;
  Int2 corner;  // in its layer
  Place place;
  bool isLoaded = false;
  std::vector<std::uint8_t> alpha;  // quarter size, once somebody asked
};

struct Atlases {
  std::string folder;
  std::vector<Page> pages;
  // The least size of a layer; arrange widens it to hold the largest shared page.
  Int2 layerSize{2048, 2048};
  int layers = 0;
  GLuint shared = 0;
};
Atlases atlases;

// The textures outlive a game, when the next one in the program uses the same pictures.
Atlases former;

using Header = ::Texture;

// Leaves the stream at the pixels of the first level, where readLevels goes on. The limits belong
// together: 16384 halves to 1 in 14 steps, which makes 15 levels.
bool readHeader(std::ifstream& in, Header& header) {
  return bool(in.read(reinterpret_cast<char*>(&header), sizeof header)) &&
         std::string_view(header.magic, 4) == "QTEX" && header.width && header.width <= 16384 &&
         header.height && header.height <= 16384 && header.levels && header.levels <= 15;
}

// A page that can't be read is logged but still returned, so that the later pages keep the numbers
// by which the pictures refer to them.
Page readPage(const nlohmann::json& json) {
  Page page;
  page.colour = json.value("colour", "");
  page.normal = json.value("normal", "");
  page.place.relief = !page.normal.empty();
  std::ifstream in(atlases.folder + "/" + page.colour, std::ios::binary);
  Header header;
  if (readHeader(in, header)) {
    page.size = {int(header.width), int(header.height)};
    page.levels = int(header.levels);
  } else {
    log::error(atlases.folder + "/" + page.colour + ": not a baked texture");
  }
  return page;
}

// Puts the pages that share a texture side by side on as few layers as they need.
void arrange() {
  struct Gap {
    int layer;
    Int2 corner, size;
  };
  std::vector<Gap> gaps;
  std::vector<Page*> shared;
  for (Page& p : atlases.pages)
    if (!p.place.relief) {
      shared.push_back(&p);
      atlases.layerSize.x = std::max(atlases.layerSize.x, p.size.x);
      atlases.layerSize.y = std::max(atlases.layerSize.y, p.size.y);
    }
  // Tallest first, so that the strip beside a page suits those that follow. The sort is stable
  // because equal pages must land in the same places each time: open computes uv from the new
  // arrangement, but may then take back textures filled by the former one.
  std::stable_sort(shared.begin(), shared.end(),
                   [](const Page* a, const Page* b) { return a->size.y > b->size.y; });
  for (Page* p : shared) {
    // Corners must lie on whole pixels of the smallest level.
    Int2 size{(p->size.x + 15) / 16 * 16, (p->size.y + 15) / 16 * 16};
    auto fits = [&](const Gap& g) { return g.size.x >= p->size.x && g.size.y >= p->size.y; };
    auto gap = std::find_if(gaps.begin(), gaps.end(), fits);
    // A new layer has room for the page, since layerSize is no smaller than any shared page.
    if (gap == gaps.end()) gap = gaps.insert(gaps.end(), {atlases.layers++, {}, atlases.layerSize});
    // Copied, because erase and push_back invalidate the iterator.
    Gap g = *gap;
    gaps.erase(gap);
    p->place.layer = g.layer;
    p->corner = g.corner;
    // What is left becomes a strip beside the page and the full width below it. 304 x 208 taken
    // from 2048 x 2048 leaves 1744 x 208 and 2048 x 1840.
    if (g.size.x > size.x)
      gaps.push_back({g.layer, {g.corner.x + size.x, g.corner.y}, {g.size.x - size.x, size.y}});
    if (g.size.y > size.y)
      gaps.push_back({g.layer, {g.corner.x, g.corner.y + size.y}, {g.size.x, g.size.y - size.y}});
  }
}

// From numbers in the file to what a Picture holds. See baked_format.h.
void describe(Picture& picture, const nlohmann::json& json, int firstPage) {
  auto four = [&](const char* name) {
    std::array<float, 4> v{};
    if (auto found = json.find(name); found != json.end())
      for (std::size_t i = 0; i < 4; ++i) v[i] = found->at(i).get<float>();
    return v;
  };
  // The file counts pages within one atlas: page 1 of an atlas that starts at 3 is page 4 here.
  picture.page = firstPage + json.value("page", 0);
  const Page& page = atlases.pages.at(std::size_t(picture.page));
  auto [left, top, width, height] = four("rect");
  // The frame is the full picture around the rect, measured from the upper left of the rect.
  // Without one, the rect is the full picture.
  auto [frameLeft, frameTop, frameWidth, frameHeight] =
      json.contains("frame") ? four("frame") : std::array<float, 4>{0, 0, width, height};
  float density = json.value("density", 1.f);
  picture.size = Vec2(frameWidth, frameHeight) / density;
  // The file measures the pivot from the top, a Picture from the bottom.
  if (auto pivot = json.find("pivot"); pivot != json.end())
    picture.pivot = {pivot->at(0).get<float>(), 1 - pivot->at(1).get<float>()};
  // Also measured from the bottom. A rect of 60 x 40 in a frame of -10, -20, 100, 80 gives 0.1,
  // 0.25, 0.6, 0.5.
  picture.drawn = {-frameLeft / frameWidth, 1 - (height - frameTop) / frameHeight,
                   width / frameWidth, height / frameHeight};
  // A page with relief fills its own texture, so uv are shares of the page; otherwise they are
  // shares of a whole layer, and the page's corner is added.
  Vec2 whole = page.place.relief ? Vec2(page.size) : Vec2(atlases.layerSize);
  picture.uv = {(float(page.corner.x) + left) / whole.x, (float(page.corner.y) + top) / whole.y,
                width / whole.x, height / whole.y};
  picture.angle = json.value("angle", 0.f);
  auto [l, t, r, b] = four("slice");
  picture.left = l / density;
  picture.top = t / density;
  picture.right = r / density;
  picture.bottom = b / density;
}

using Upload = std::function<void(int level, int width, int height, const void* pixels)>;

// Calls upload for each level in turn, largest first. The pixels are valid only during the call,
// as the next level overwrites them. A bad header means no call at all, and a file that ends early
// stops after the last complete level.
void readLevels(const std::string& file, const Upload& upload) {
  std::ifstream in(atlases.folder + "/" + file, std::ios::binary);
  Header header;
  if (!readHeader(in, header)) return;
  std::vector<char> pixels;
  for (int level = 0; level < int(header.levels); ++level) {
    // Halved for each level but never below 1: 300 x 5 becomes 37 x 1 at level 3.
    int width = std::max(1, int(header.width) >> level),
        height = std::max(1, int(header.height) >> level);
    pixels.resize(std::size_t(width) * std::size_t(height) * 4);
    if (!in.read(pixels.data(), std::ptrdiff_t(pixels.size())))
      return log::error(atlases.folder + "/" + file + ": cut off");
    upload(level, width, height, pixels.data());
  }
}

// Further levels in the files are not used for shared pages. At the smallest, level 3, a corner at
// 304 lies at 38.
constexpr int sharedLevels = 4;

void makeShared() {
  glGenTextures(1, &atlases.shared);
  glBindTexture(GL_TEXTURE_2D_ARRAY, atlases.shared);
  // This storage can't be resized, so arrange has to settle layerSize and layers beforehand.
  // OpenGL refuses a texture of zero layers, hence at least one.
  glTexStorage3D(GL_TEXTURE_2D_ARRAY, sharedLevels, GL_RGBA8, atlases.layerSize.x,
                 atlases.layerSize.y, std::max(1, atlases.layers));
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

// The storage follows the header of the colour file, so a normal file needs the same size and no
// more levels.
GLuint loadOwn(const Page& page, const std::string& file) {
  GLuint name;
  glGenTextures(1, &name);
  glBindTexture(GL_TEXTURE_2D, name);
  glTexStorage2D(GL_TEXTURE_2D, page.levels, GL_RGBA8, page.size.x, page.size.y);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  readLevels(file, [&](int level, int width, int height, const void* pixels) {
    glTexSubImage2D(GL_TEXTURE_2D, level, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  });
  return name;
}

void load(Page& page) {
  // Set before reading, so that a broken file is not tried again at each draw.
  page.isLoaded = true;
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  if (page.place.relief) {
    page.place.colour = loadOwn(page, page.colour);
    page.place.normal = loadOwn(page, page.normal);
    return;
  }
  // shared creates the texture if need be. It must be bound before readLevels, whose callback
  // writes to whatever is bound.
  glBindTexture(GL_TEXTURE_2D_ARRAY, shared());
  readLevels(page.colour, [&](int level, int width, int height, const void* pixels) {
    if (level < sharedLevels)
      glTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, page.corner.x >> level, page.corner.y >> level,
                      page.place.layer, width, height, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  });
}

}  // namespace

void open(const std::string& bakedFolder) {
  atlases = {};
  atlases.folder = bakedFolder;
  if (bakedFolder.empty()) return;
  std::ifstream in(bakedFolder + "/pictures.json");
  // Parsing without exceptions gives a discarded value for a missing or broken file, which the
  // next check catches as not being an object.
  nlohmann::json all = nlohmann::json::parse(in, nullptr, false);
  if (!all.is_object() || !all.contains("atlases")) {
    log::error(bakedFolder + "/pictures.json: missing or broken");
    return;
  }
  // The pointers lead into all, which stays unchanged until the end. Pictures wait for a second
  // pass because arrange needs the pages of every atlas first.
  std::vector<std::pair<const nlohmann::json*, int>> found;  // an atlas, and its first page
  for (const nlohmann::json& atlas : all["atlases"]) {
    found.push_back({&atlas, int(atlases.pages.size())});
    for (const nlohmann::json& page : atlas.at("pages")) atlases.pages.push_back(readPage(page));
  }
  arrange();
  for (auto [atlas, firstPage] : found)
    for (const auto& [path, json] : atlas->at("pictures").items()) {
      // Offered as a copy of a finished description: few of them are ever asked for.
      auto made = std::make_shared<Picture>();
      describe(*made, json, firstPage);
      resources::offer(path, "engine::Picture", [made]() -> Asset* {
        auto* p = new Picture;
        p->size = made->size, p->pivot = made->pivot, p->drawn = made->drawn, p->uv = made->uv;
        p->left = made->left, p->top = made->top, p->right = made->right;
        p->bottom = made->bottom, p->angle = made->angle, p->page = made->page;
        return p;
      });
    }
  // Taking the former state back keeps its textures, loaded marks and alpha, so nothing is
  // uploaded twice.
  if (former.folder == atlases.folder && former.pages.size() == atlases.pages.size() &&
      std::equal(former.pages.begin(), former.pages.end(), atlases.pages.begin(),
                 [](const Page& a, const Page& b) { return a.colour == b.colour; }))
    atlases = std::move(former);
  // Moving leaves plain texture names behind, so former is emptied explicitly.
  former = {};
}

void close() { former = std::move(atlases); }

// Pages made while playing have numbers of their own and outlive the game that made them.
namespace {
constexpr int firstMade = 1 << 16;
// An entry whose drawn is null is free. Entries are never erased, as their position is the page
// number: the third is firstMade + 2.
std::vector<Place> made;
}  // namespace

// An unknown baked page gives an empty Place. The reference holds until a later add makes the list
// grow, or the atlases are replaced.
const Place& use(int page) {
  static const Place none;
  if (page >= firstMade) return made.at(std::size_t(page - firstMade));
  if (page < 0 || std::size_t(page) >= atlases.pages.size()) return none;
  Page& p = atlases.pages[std::size_t(page)];
  if (!p.isLoaded && window::isOpen()) load(p);
  return p.place;
}

// Keeps only the address, so the texture must call for remove before it goes away.
int add(const Texture& texture) {
  auto unused = std::find_if(made.begin(), made.end(), [](const Place& p) { return !p.drawn; });
  if (unused == made.end()) unused = made.insert(made.end(), Place{});
  unused->drawn = &texture;
  return firstMade + int(unused - made.begin());
}

void remove(int page) { made.at(std::size_t(page - firstMade)) = {}; }

unsigned shared() {
  if (!atlases.shared && window::isOpen()) makeShared();
  return atlases.shared;
}

// Reads level 2 of the file once and keeps a byte per pixel: 1024 x 512 takes 256 x 128 bytes.
// Pages made while playing count as opaque, unknown pages and places outside the page as clear.
float alphaAt(int page, Vec2 uv) {
  if (page >= firstMade) return 1;
  if (page < 0 || std::size_t(page) >= atlases.pages.size()) return 0;
  Page& p = atlases.pages[std::size_t(page)];
  constexpr int level = 2;
  int width = p.size.x >> level, height = p.size.y >> level;
  if (p.alpha.empty()) {
    p.alpha.resize(std::size_t(width * height));
    readLevels(p.colour, [&](int l, int, int, const void* pixels) {
      if (l == level)
        for (std::size_t i = 0; i < p.alpha.size(); ++i)
          p.alpha[i] = static_cast<const std::uint8_t*>(pixels)[i * 4 + 3];
    });
  }
  Vec2 whole = p.place.relief ? Vec2(p.size) : Vec2(atlases.layerSize);
  // From a share of the texture to a pixel of level 2. With a layer of 2048 and a corner at 304,
  // 0.2 gives 105, then 26.
  int x = int(uv.x * whole.x - float(p.corner.x)) >> level,
      y = int(uv.y * whole.y - float(p.corner.y)) >> level;
  if (x < 0 || y < 0 || x >= width || y >= height) return 0;
  return float(p.alpha[std::size_t(y * width + x)]) / 255;
}

// Works without a window, as it reads the file and not the texture. For pages that are not baked
// both size and result are empty; if the file can't be read, size is set but the result is empty.
std::vector<std::uint8_t> pixels(const Picture& picture, Int2& size) {
  size = {};
  if (picture.page < 0 || std::size_t(picture.page) >= atlases.pages.size()) return {};
  const Page& p = atlases.pages[std::size_t(picture.page)];
  Vec2 whole = p.place.relief ? Vec2(p.size) : Vec2(atlases.layerSize);
  // Reverses the division in describe. Rounding to the nearest matters, because a fraction that
  // comes back as 403.99 must give 404.
  Int2 corner{toIntNearest(picture.uv.x * whole.x) - p.corner.x,
              toIntNearest(picture.uv.y * whole.y) - p.corner.y};
  size = {toIntNearest(picture.uv.width * whole.x), toIntNearest(picture.uv.height * whole.y)};
  std::vector<std::uint8_t> cut;
  readLevels(p.colour, [&](int level, int width, int, const void* all) {
    for (int y = 0; level == 0 && y < size.y; ++y) {
      auto* row = static_cast<const std::uint8_t*>(all) + ((corner.y + y) * width + corner.x) * 4;
      cut.insert(cut.end(), row, row + size.x * 4);
    }
  });
  return cut;
}

}  // namespace engine::pages

void engine::steps::openPictures() { pages::open(Game::current()->options().baked); }
