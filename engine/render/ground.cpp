#include "engine/assets/resources.h"

#include <GLES3/gl3.h>
#include "engine/core/time.h"
#include "engine/render/drawing.h"
#include "engine/render/gl.h"
#include "engine/render/pages.h"
#include "engine/render/picture.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"

// The ground of all tilemaps as one map: floors, walls with faces and cap stones, basins of water.
// It is laid out as quads when a tilemap changes; frames only copy those that are seen.
namespace engine {

namespace {

constexpr float faceShare = 0.74f;  // of a wall's cell that shows its face, open to the south
constexpr float capHeight = 0.16f, rim = 0.13f;
constexpr float pixel = 1 / 90.f;  // thin lines
constexpr int span = 8;            // cells after which a sheet repeats
constexpr int footTexels = 8;      // a cell
constexpr Colour ink = rgb(0x0C0A14);

int wrapped(int v) { return (v % span + span) % span; }

// The four sheets of a land, on one page.
struct Sheets {
  int page = -1;
  Rect floor, top, face, cap;  // places on the page
};

Rect sheetPlace(const std::string& name, int* page) {
  const Picture* p = resources::find<Picture>("art/" + name).get();
  if (!p) return {};
  if (page) *page = p->page;
  return p->uv;
}

Sheets sheetsOf(const std::string& land) {
  Sheets s;
  s.floor = sheetPlace(land + "_floor", &s.page);
  s.top = sheetPlace(land + "_top", nullptr);
  s.face = sheetPlace(land + "_face", nullptr);
  s.cap = sheetPlace(land + "_cap", nullptr);
  return s;
}

using Corners = std::array<Batch::Vertex, 4>;

// Quads of one page, by the cell that they belong to: rows from above.
struct Sheetful {
  int page;
  std::vector<Corners> quads;
  std::vector<int> first;  // of each cell; one more at the end
};

}  // namespace

class Ground {
 public:
  static Ground& instance() {
    static auto* ground = new Ground;
    return *ground;
  }

  void update();
  void prepare(const CameraView& camera, const Rect& seen);
  void draw(const LightMap& light, const Placing& view);
  void forget() {
    versions_.clear();
    cells_.clear();
    size_ = {};
  }

 private:
  enum class Kind : std::uint8_t { None, Floor, Water, Wall };
  struct Cell {
    Kind kind = Kind::None;
    const Tile* tile = nullptr;
    int order = INT_MIN;
    Colour32 tint;
  };

  // Places in a cell are measured from its upper left, y down, as walls are built.
  struct Mason;

  const Cell& at(int x, int y) const {
    static const Cell none;
    bool inside = x >= 0 && y >= 0 && x < size_.x && y < size_.y;
    return inside ? cells_[std::size_t(y * size_.x + x)] : none;
  }
  bool isWall(int x, int y) const { return at(x, y).kind == Kind::Wall; }
  bool isOpen(int x, int y) const {
    Kind k = at(x, y).kind;
    return k == Kind::Floor || k == Kind::Water;
  }

  void gather(const std::vector<Tilemap*>& maps);
  void lay();
  void layFoot();
  void uploadFoot();
  void copySeen(const std::vector<Sheetful>& from, const Rect& seen, Batch& batch);

  std::vector<std::pair<int, std::uint64_t>> versions_;
  LayerMask layers_;
  Int2 corner_, size_;
  std::vector<Cell> cells_;  // rows from below
  std::vector<Sheetful> stone_, water_;
  Batch seenStone_, seenWater_;  // by the camera that draws now
  std::vector<std::uint8_t> foot_;
  GLuint footTexture_ = 0;
  bool footIsNew_ = false;
};

// Builds quads for one cell after the other.
struct Ground::Mason {
  const Ground& ground;
  std::vector<Sheetful>& out;
  Sheets sheets;
  int x = 0, y = 0;  // cell
  Colour32 tint;
  Sheetful* page = nullptr;

  Sheetful& use(int number) {
    for (Sheetful& s : out)
      if (s.page == number) return s;
    out.push_back({number, {}, std::vector<int>(ground.cells_.size() + 1, -1)});
    return out.back();
  }

  Corners& add(float left, float top, float width, float height) {
    Corners& q = page->quads.emplace_back();
    float x0 = float(x + ground.corner_.x) - 0.5f + left,
          y1 = float(y + ground.corner_.y) + 0.5f - top;
    q[0].at = {x0, y1 - height};
    q[1].at = {x0 + width, y1 - height};
    q[2].at = {x0 + width, y1};
    q[3].at = {x0, y1};
    for (Batch::Vertex& v : q) v.colour = tint;
    return q;
  }

  // A piece of a sheet, in cells from its upper left, `across` and `down` cells large.
  void copy(const Rect& sheet, float across, float down, Rect piece, Rect to) {
    Corners& q = add(to.x, to.y, to.width, to.height);
    float u0 = sheet.x + piece.x / across * sheet.width,
          v0 = sheet.y + piece.y / down * sheet.height;
    float u1 = u0 + piece.width / across * sheet.width,
          v1 = v0 + piece.height / down * sheet.height;
    q[0].uv = {u0, v1}, q[1].uv = {u1, v1}, q[2].uv = {u1, v0}, q[3].uv = {u0, v0};
    for (Batch::Vertex& v : q) v.paint = Batch::Paint::Relief;
  }

  void flat(float left, float top, float width, float height, Colour colour) {
    auto byte = [](float v) { return std::uint8_t(v * 255 + 0.5f); };
    for (Batch::Vertex& v : add(left, top, width, height))
      v.colour = {byte(colour.r), byte(colour.g), byte(colour.b), byte(colour.a)};
  }

  // Darkness that fades from one edge of a strip, fast and then slowly.
  enum class Edge { Top, Bottom, Left, Right };
  void fade(float left, float top, float width, float height, Edge from, float strength) {
    constexpr float stops[] = {1, 0.38f, 0};
    for (int half = 0; half < 2; ++half) {
      bool backward = from == Edge::Bottom || from == Edge::Right;
      float begin = float(backward ? 1 - half : half) / 2;
      bool upright = from == Edge::Top || from == Edge::Bottom;
      Corners& q = upright ? add(left, top + height * begin, width, height / 2)
                           : add(left + width * begin, top, width / 2, height);
      // Which corners lie nearer to the dark edge: 0 lower left, 1 lower right, 2, 3 above.
      bool nearer[4] = {
          from == Edge::Bottom || from == Edge::Left, from == Edge::Bottom || from == Edge::Right,
          from == Edge::Top || from == Edge::Right, from == Edge::Top || from == Edge::Left};
      for (std::size_t i = 0; i < 4; ++i) {
        float alpha = strength * stops[nearer[i] ? half : half + 1];
        q[i].colour = {6, 4, 14, std::uint8_t(alpha * 255 + 0.5f)};
      }
    }
  }

  // A row of pale cap stones with an ink line on its inner side.
  void cap(float left, float top, float width, float height) {
    copy(sheets.cap, span, 1, {float(wrapped(column())), capRow(), 1, 30 / 128.f},
         {left, top, width, height});
    flat(left, top - pixel, width, 2 * pixel, ink.withAlpha(0.8f));
  }
  enum class Side { East, West };
  void uprightCap(float left, float top, float width, float height, Side side) {
    Corners& q = add(left, top, width, height);
    // The sheet's rows run downward here.
    float u0 = sheets.cap.x + float(wrapped(row())) / span * sheets.cap.width;
    float u1 = u0 + height / span * sheets.cap.width;
    float v0 = sheets.cap.y + capRow() * sheets.cap.height,
          v1 = v0 + 30 / 128.f * sheets.cap.height;
    q[0].uv = {u1, v1}, q[1].uv = {u1, v0}, q[2].uv = {u0, v0}, q[3].uv = {u0, v1};
    for (Batch::Vertex& v : q) v.paint = Batch::Paint::Relief;
    flat(side == Side::East ? left - pixel : left + width - pixel, top, 2 * pixel, height,
         ink.withAlpha(0.8f));
  }
  int column() const { return x + ground.corner_.x; }
  int row() const { return -(y + ground.corner_.y); }
  float capRow() const {
    return float((wrapped(column()) * 3 + wrapped(row())) % 4 * 32 + 1) / 128;
  }

  void floor(const Tile& tile) {
    Rect sheet = sheets.floor;
    if (!tile.sheet.empty()) sheet = sheetPlace(tile.sheet, nullptr);
    copy(sheet, span, span, {float(wrapped(column())), float(wrapped(row())), 1, 1}, {0, 0, 1, 1});
    for (Batch::Vertex& v : page->quads.back()) v.paint = Batch::Paint::Floor;
  }

  void wall() {
    bool north = ground.isOpen(x, y + 1), south = ground.isOpen(x, y - 1);
    bool east = ground.isOpen(x + 1, y), west = ground.isOpen(x - 1, y);
    float topHeight = south ? 1 - faceShare : 1;
    bool pillar = south && east && west;
    if (pillar && north) {
      copy(sheets.cap, span, 1, {float(wrapped(column())), 0.25f, 0.6f, 0.26f},
           {0, 0, 1, topHeight});
      fade(0, 0, 1, topHeight, Edge::Top, 0.25f);
    } else {
      copy(sheets.top, span, span, {float(wrapped(column())), float(wrapped(row())), 1, 1},
           {0, 0, 1, 1});
    }
    if (north) cap(0, 0, 1, 0.11f);
    if (east) uprightCap(1 - rim, 0, rim, topHeight + 0.02f, Side::East);
    if (west) uprightCap(0, 0, rim, topHeight + 0.02f, Side::West);
    if (!south) return;
    copy(sheets.face, span, 1, {float(wrapped(column())), topHeight, 1, faceShare},
         {0, topHeight, 1, faceShare});
    cap(0, topHeight - 0.02f, 1, capHeight);
    fade(0, topHeight + capHeight - 0.02f, 1, 0.15f, Edge::Top, 0.6f);
    fade(0, 0.74f, 1, 0.26f, Edge::Bottom, 0.55f);
    float width = pillar ? 0.35f : 0.12f, strength = pillar ? 0.65f : 0.35f;
    if (east) fade(1 - width, topHeight, width, faceShare, Edge::Right, strength);
    if (west) fade(0, topHeight, width, faceShare, Edge::Left, strength);
  }

  // Water lies lower than the floor: a face in the north, shade and a stone rim all round.
  void shore() {
    auto isWater = [&](int dx, int dy) { return ground.at(x + dx, y + dy).kind == Kind::Water; };
    bool north = !isWater(0, 1), south = !isWater(0, -1), east = !isWater(1, 0),
         west = !isWater(-1, 0);
    if (north) {
      copy(sheets.face, span, 1, {float(wrapped(column())), 0.5f, 1, 0.26f}, {0, 0, 1, 0.26f});
      fade(0, 0, 1, 0.26f, Edge::Bottom, 0.6f);
      fade(0, 0.26f, 1, 0.3f, Edge::Top, 0.55f);
      cap(0, -0.13f, 1, 0.14f);
    }
    if (west) {
      fade(0, 0, 0.22f, 1, Edge::Left, 0.5f);
      uprightCap(-0.12f, 0, 0.13f, 1, Side::East);
    }
    if (east) {
      fade(0.78f, 0, 0.22f, 1, Edge::Right, 0.5f);
      uprightCap(1, 0, 0.13f, 1, Side::West);
    }
    if (south) {
      cap(0, 0.96f, 1, 0.15f);
      flat(0, 0.945f, 1, 1.5f * pixel, rgb(0x96E6E1, 0.35f));
    }
    for (auto [atSide, left] : {std::pair(west, -0.15f), std::pair(east, 0.97f)})
      for (auto [atEnd, top] : {std::pair(north, -0.16f), std::pair(south, 0.95f)})
        if (atSide && atEnd) cornerStone(left, top);
  }

  void cornerStone(float left, float top) {
    constexpr float size = 0.19f, line = 1.5f * pixel;
    copy(sheets.cap, span, 1, {float(wrapped(column() * 2 + row())), 0, 0.3f, 0.24f},
         {left, top, size, size});
    Colour c = ink.withAlpha(0.8f);
    flat(left - line / 2, top - line / 2, size + line, line, c);
    flat(left - line / 2, top + size - line / 2, size + line, line, c);
    flat(left - line / 2, top + line / 2, line, size - line, c);
    flat(left + size - line / 2, top + line / 2, line, size - line, c);
  }
};

void Ground::update() {
  std::vector<Tilemap*> maps = Drawing::tilemaps;
  std::vector<std::pair<int, std::uint64_t>> versions;
  std::sort(maps.begin(), maps.end(), [](auto* a, auto* b) { return a->id() < b->id(); });
  auto hasGround = [](const Tilemap* map) {
    return std::any_of(map->kinds_.begin(), map->kinds_.end(),
                       [](const Ref<Tile>& t) { return t && t->isGround(); });
  };
  std::erase_if(maps, [&](const Tilemap* map) { return !hasGround(map); });
  for (const Tilemap* map : maps)
    versions.push_back(
        {map->id(), std::uint64_t(map->version()) << 32 | map->object().placeVersion()});
  if (versions == versions_) return;
  versions_ = versions;
  gather(maps);
  lay();
  layFoot();
}

void Ground::gather(const std::vector<Tilemap*>& maps) {
  Int2 low{INT_MAX, INT_MAX}, high{INT_MIN, INT_MIN};
  layers_ = {};
  auto shift = [](const Tilemap* map) -> Int2 {
    Vec2 at = map->object().position();
    return {toIntNearest(at.x), toIntNearest(at.y)};
  };
  for (const Tilemap* map : maps) {
    Tilemap::Cells used = map->usedCells();
    if (used.size.x == 0) continue;
    Int2 corner = used.min + shift(map);
    low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
    high = {std::max(high.x, corner.x + used.size.x), std::max(high.y, corner.y + used.size.y)};
    layers_.bits |= 1u << map->object().layer;
  }
  corner_ = low;
  size_ = low.x > high.x ? Int2{} : high - low;
  cells_.assign(std::size_t(size_.x) * std::size_t(size_.y), {});
  for (const Tilemap* map : maps) {
    Int2 toGround = map->corner_ + shift(map) - corner_;
    auto byte = [](float v) { return std::uint8_t(std::clamp(v, 0.f, 1.f) * 255 + 0.5f); };
    for (int y = 0; y < map->size_.y; ++y)
      for (int x = 0; x < map->size_.x; ++x) {
        int kind = map->cells_[std::size_t(y * map->size_.x + x)];
        if (!kind) continue;
        const Tile* tile = map->kinds_[std::size_t(kind - 1)].get();
        if (!tile || !tile->isGround()) continue;
        Cell& cell = cells_[std::size_t((y + toGround.y) * size_.x + x + toGround.x)];
        Kind is = tile->kind == Tile::Kind::Wall    ? Kind::Wall
                  : tile->kind == Tile::Kind::Water ? Kind::Water
                                                    : Kind::Floor;
        if (is < cell.kind || (is == cell.kind && map->order < cell.order)) continue;
        Colour c = map->colour * tile->colour;
        cell = {is, tile, map->order, {byte(c.r), byte(c.g), byte(c.b), byte(c.a)}};
      }
  }
}

void Ground::lay() {
  stone_.clear();
  water_.clear();
  std::map<std::string, Sheets> lands;
  auto landOf = [&](const Tile& tile) -> const Sheets& {
    std::string name = tile.land ? (tile.land->sheets.empty() ? tile.land->name : tile.land->sheets)
                                 : std::string();
    auto [found, isNew] = lands.try_emplace(name);
    if (isNew && !name.empty()) found->second = sheetsOf(name);
    return found->second;
  };

  Mason mason{*this, stone_, {}};
  Mason basin{*this, water_, {}};
  // All floors come before all walls, and those before all shores, which reach over both.
  for (Kind pass : {Kind::Floor, Kind::Wall, Kind::Water}) {
    std::vector<Sheetful> laid;
    mason.out.swap(laid);
    for (int y = size_.y - 1; y >= 0; --y)
      for (int x = 0; x < size_.x; ++x) {
        const Cell& cell = at(x, y);
        std::size_t index = std::size_t((size_.y - 1 - y) * size_.x + x);
        if (cell.kind != pass) continue;
        mason.sheets = landOf(*cell.tile);
        int page = mason.sheets.page;
        if (!cell.tile->sheet.empty()) sheetPlace(cell.tile->sheet, &page);
        if (page < 0) continue;
        mason.page = &mason.use(page);
        mason.x = x, mason.y = y;
        mason.tint = cell.tint;
        mason.page->first[index] = int(mason.page->quads.size());
        if (pass == Kind::Floor) mason.floor(*cell.tile);
        if (pass == Kind::Wall) mason.wall();
        if (pass == Kind::Water) {
          mason.shore();
          basin.page = &basin.use(waterPage);
          basin.x = x, basin.y = y;
          basin.tint = cell.tint;
          basin.page->first[index] = int(basin.page->quads.size());
          Corners& q = basin.add(0, 0, 1, 1);
          for (Batch::Vertex& v : q) v.uv = {v.at.x, -v.at.y};
        }
      }
    for (Sheetful& s : mason.out) laid.push_back(std::move(s));
    mason.out = std::move(laid);
  }
  // Cells without quads begin where the next one does.
  for (std::vector<Sheetful>* all : {&stone_, &water_})
    for (Sheetful& s : *all) {
      s.first.back() = int(s.quads.size());
      for (std::size_t i = s.first.size() - 1; i-- > 0;)
        if (s.first[i] < 0) s.first[i] = s.first[i + 1];
    }
}

// Walls darken the floor at their foot: the map of walls, moved down and blurred.
void Ground::layFoot() {
  constexpr float spread = 0.17f, down = 0.12f;
  // How much of the blur around a texel falls on its own cell and the two beside it.
  auto shares = [](float shift) {
    std::array<std::array<float, 3>, footTexels> table;
    auto below = [](float x) { return 0.5f * (1 + std::erf(x / spread / 1.41421356f)); };
    for (std::size_t t = 0; t < footTexels; ++t) {
      float at = (float(t) + 0.5f) / footTexels + shift;
      for (std::size_t d = 0; d < 3; ++d)
        table[t][d] = below(float(d) - at) - below(float(d) - 1 - at);
    }
    return table;
  };
  static const auto across = shares(0), up = shares(down);

  int width = size_.x * footTexels;
  foot_.assign(std::size_t(width) * std::size_t(size_.y * footTexels), 0);
  for (int y = 0; y < size_.y; ++y)
    for (int x = 0; x < size_.x; ++x) {
      float walls[3][3];
      int count = 0;
      for (int j = 0; j < 3; ++j)
        for (int i = 0; i < 3; ++i) {
          bool wall = isWall(x + i - 1, y + j - 1);
          walls[j][i] = wall ? 1 : 0;
          count += wall;
        }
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
  footIsNew_ = true;
}

void Ground::copySeen(const std::vector<Sheetful>& from, const Rect& seen, Batch& batch) {
  // One cell more all round: shores and shades reach over their cell.
  int left = std::max(0, toIntFloor(seen.x + 0.5f) - corner_.x - 1);
  int right = std::min(size_.x, toIntFloor(seen.x + seen.width + 0.5f) - corner_.x + 2);
  int bottom = std::max(0, toIntFloor(seen.y + 0.5f) - corner_.y - 1);
  int top = std::min(size_.y, toIntFloor(seen.y + seen.height + 0.5f) - corner_.y + 2);
  if (left >= right) return;
  for (const Sheetful& s : from)
    for (int y = top - 1; y >= bottom; --y) {
      std::size_t row = std::size_t((size_.y - 1 - y) * size_.x);
      int first = s.first[row + std::size_t(left)], end = s.first[row + std::size_t(right)];
      if (first == end) continue;
      std::memcpy(static_cast<void*>(batch.addRelief(end - first, s.page)),
                  &s.quads[std::size_t(first)], sizeof(Corners) * std::size_t(end - first));
    }
}

namespace {

// Heights of two nets of waves and the first one's slope, repeating after 256 texels.
GLuint makeWaves() {
  constexpr int side = 256;
  auto lattice = [](int x, int y, int seed) {
    std::uint32_t n = std::uint32_t(x) * 374761393u + std::uint32_t(y) * 668265263u +
                      std::uint32_t(seed) * 873357470u;
    n = (n ^ n >> 13) * 1274126177u;
    return float((n ^ n >> 16) >> 8) / float(1 << 24);
  };
  auto noise = [&](float x, float y, int period, int seed, int octaves) {
    float sum = 0, total = 0, weight = 0.5f;
    for (int octave = 0; octave < octaves; ++octave, weight /= 2, seed += 17) {
      int column = toIntFloor(x), row = toIntFloor(y);
      float fx = x - float(column), fy = y - float(row);
      float u = fx * fx * (3 - 2 * fx), v = fy * fy * (3 - 2 * fy);
      auto at = [&](int dx, int dy) {
        return lattice((column + dx) % period, (row + dy) % period, seed);
      };
      sum += weight * lerp(lerp(at(0, 0), at(1, 0), u), lerp(at(0, 1), at(1, 1), u), v);
      total += weight;
      x *= 2, y *= 2, period *= 2;
    }
    return sum / total;
  };
  std::vector<float> swell(side * side), net(side * side);
  constexpr int cells = 16, finer = 32;
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      std::size_t i = std::size_t(y * side + x);
      float fx = float(x) / side, fy = float(y) / side;
      swell[i] = noise(fx * cells, fy * cells, cells, 3, 3);
      net[i] = noise(fx * finer, fy * finer, finer, 8, 2);
    }
  std::vector<std::uint8_t> pixels(side * side * 4);
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      auto at = [&](int dx, int dy) {
        return swell[std::size_t((y + dy + side) % side * side + (x + dx + side) % side)];
      };
      auto slope = [](float d) { return std::uint8_t(128 + std::clamp(d, -0.8f, 0.8f) * 127); };
      std::uint8_t* p = &pixels[std::size_t(y * side + x) * 4];
      p[0] = std::uint8_t(at(0, 0) * 255);
      p[1] = std::uint8_t(net[std::size_t(y * side + x)] * 255);
      p[2] = slope(5 * (at(-1, 0) - at(1, 0)));
      p[3] = slope(7 * (at(0, -1) - at(0, 1)));
    }
  GLuint name;
  glGenTextures(1, &name);
  glBindTexture(GL_TEXTURE_2D, name);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, side, side);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, side, side, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  return name;
}

}  // namespace

void Ground::prepare(const CameraView& camera, const Rect& seen) {
  update();
  seenWater_.clear();
  seenStone_.clear();
  if (size_.x == 0 || !(camera.layers.bits & layers_.bits)) return;
  copySeen(water_, seen, seenWater_);
  copySeen(stone_, seen, seenStone_);
}

void Ground::uploadFoot() {
  if (!footIsNew_) return;
  footIsNew_ = false;
  if (footTexture_) glDeleteTextures(1, &footTexture_);
  glGenTextures(1, &footTexture_);
  glBindTexture(GL_TEXTURE_2D, footTexture_);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, size_.x * footTexels, size_.y * footTexels, 0, GL_RED,
               GL_UNSIGNED_BYTE, foot_.data());
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void Ground::draw(const LightMap& light, const Placing& view) {
  if (seenWater_.isEmpty() && seenStone_.isEmpty()) return;
  uploadFoot();
  static GLuint waves = makeWaves();
  GroundLook look{footTexture_, waves,
                  Placing::between({float(corner_.x) - 0.5f, float(corner_.y) - 0.5f,
                                    float(size_.x), float(size_.y)},
                                   {0, 0, 1, 1}),
                  float(std::fmod(time::now(), 3600.))};
  Drawing::send(seenWater_, view, &light, &look);
  Drawing::send(seenStone_, view, &light, &look);
  ++drawingCost.fullScreen;
}

void prepareGround(const CameraView& camera, const Rect& seen) {
  Ground::instance().prepare(camera, seen);
}
void drawGround(const LightMap& light, const Placing& view) {
  Ground::instance().draw(light, view);
}
void forgetGround() { Ground::instance().forget(); }

}  // namespace engine
