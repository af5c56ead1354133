#include "engine/assets/resources.h"

#include <GLES3/gl3.h>
#include <optional>
#include "engine/core/time.h"
#include "engine/render/drawing.h"
#include "engine/render/gl.h"
#include "engine/render/kept_ground.h"
#include "engine/render/picture.h"
#include "engine/render/textures/pages.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"

// The ground of all tilemaps as one map: floors, walls with faces and cap stones, basins of water.
// It is laid out as quads when a tilemap changes, and only the rows around the change; cameras keep
// a painting of those that they see.
namespace engine {

namespace {

constexpr float capWidth = 0.22f;
constexpr float faceTop = 0.32f;  // in a wall's cell that is open to the south; the cap lies above
constexpr float capTop = faceTop - capWidth;
// Light of their own, in 255ths of the ambient light: walls show also where no fire burns.
constexpr std::uint8_t capGlow = 130, faceGlow = 120;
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

// In the order in which they are drawn. All but shallows, shades and ink are opaque.
enum Course { Water, Rock, Stone, Snow, Shallows, Shade, Cap, PostInk, Post, courseCount };

// Quads of one page, by the cell that they belong to: rows from below.
struct Sheetful {
  struct Row {
    std::vector<Corners> quads;
    std::vector<int> first;  // of each cell; one more at the end
  };
  int page;
  std::vector<Row> rows;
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
  bool isSeen() const { return isSeen_; }
  bool hides(Int2 at, int order) const {
    const Cell& cell = this->at(at.x - corner_.x, at.y - corner_.y);
    return cell.kind > Kind::Floor || cell.order > order;
  }
  bool isShore(const Rect& place) const {
    constexpr float reach = 0.5f + 0.37f;  // from the middle of a wet cell: see the shader
    const Int2 low{toIntFloor(place.x - reach) + 1, toIntFloor(place.y - reach) + 1};
    for (int y = low.y; float(y) < place.y + place.height + reach; ++y)
      for (int x = low.x; float(x) < place.x + place.width + reach; ++x)
        if (this->at(x - corner_.x, y - corner_.y).isWet()) return true;
    return false;
  }
  void draw(const View& view, const CameraView& camera, const Rect& seen);
  void forget() {
    versions_.clear();
    cells_.clear();
    size_ = {};
  }

 private:
  enum class Kind : std::uint8_t { None, Floor, Water, Wall };
  struct Cover {  // over a floor, which shows through
    std::optional<Colour32> colour;
    int order = INT_MIN;
  };
  struct Cell {
    Kind kind = Kind::None;
    const Tile* tile = nullptr;
    int order = INT_MIN;
    Colour32 tint;
    Cover shallows, snow;

    bool isWet() const { return shallows.colour && shallows.order >= order; }
    bool isSnowy() const { return snow.colour && snow.order >= order && !isWet(); }
    // Walls stand on all floors. Of floors and basins the upper one is seen.
    bool isCoveredBy(Kind other, int otherOrder) const {
      if (kind == Kind::Wall || other == Kind::Wall)
        return other > kind || (other == kind && otherOrder >= order);
      return otherOrder > order || (otherOrder == order && other >= kind);
    }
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
  bool showsFace(int x, int y) const { return isWall(x, y) && isOpen(x, y - 1); }

  // Rows of cells, without the end.
  struct Rows {
    int begin, end;
  };
  void measure(const std::vector<Tilemap*>& maps);
  using Versions = std::vector<std::pair<int, std::uint64_t>>;  // of maps, by their id
  // What has changed since these, or everything.
  Rows changedRows(const std::vector<Tilemap*>& maps, const Versions& before) const;
  void gather(const std::vector<Tilemap*>& maps, Rows rows);
  void lay(Rows rows);
  void layFoot(Rows rows);
  void uploadFoot();
  // Cells that lie in an area of the world, and some more all round.
  struct Cells {
    int left, right, bottom, top;  // without the end
  };
  Cells cellsIn(const Rect& area, int more) const;
  void copySeen(Course course, const Rect& seen, Batch& batch) const;
  void copyRims(const Rect& seen, Batch& batch) const;
  void paint(const CameraView& camera, const Rect& part, Vec2 pixels, const FootMap& foot);
  KeptGround& keptBy(const CameraView& camera);

  Versions versions_;
  std::uint64_t laid_ = 0;  // how often
  LayerMask layers_;
  Int2 corner_, size_;
  std::vector<Cell> cells_;  // rows from below
  std::array<std::vector<Sheetful>, courseCount> courses_;
  bool isSeen_ = false;                                            // by the camera that draws now
  std::vector<std::pair<int, std::unique_ptr<KeptGround>>> kept_;  // by cameras, with their ids
  std::vector<std::uint8_t> foot_;
  GLuint footTexture_ = 0;
  Int2 footSize_;       // of the texture, cells
  Rows newFoot_{0, 0};  // which it does not show yet
};

// Builds quads for one cell after the other.
struct Ground::Mason {
  Ground& ground;
  Sheets sheets;
  int x = 0, y = 0;  // cell
  Colour32 tint;

  Sheetful& use(Course course) {
    const int page = course == Water || course == Shallows  ? waterPage
                     : course == Shade || course == PostInk ? -1
                                                            : sheets.page;
    std::vector<Sheetful>& all = ground.courses_[course];
    for (Sheetful& s : all)
      if (s.page == page) return s;
    return all.emplace_back(
        Sheetful{page, std::vector<Sheetful::Row>(std::size_t(ground.size_.y))});
  }

  Corners& add(Course course, const Rect& to) {
    auto [left, top, width, height] = to;
    Sheetful::Row& row = use(course).rows[std::size_t(y)];
    if (row.first.empty()) row.first.assign(std::size_t(ground.size_.x) + 1, -1);
    int& first = row.first[std::size_t(x)];
    if (first < 0) first = int(row.quads.size());
    Corners& q = row.quads.emplace_back();
    float x0 = float(x + ground.corner_.x) - 0.5f + left,
          y1 = float(y + ground.corner_.y) + 0.5f - top;
    q[0].at = {x0, y1 - height};
    q[1].at = {x0 + width, y1 - height};
    q[2].at = {x0 + width, y1};
    q[3].at = {x0, y1};
    for (Batch::Vertex& v : q) v.colour = tint;
    return q;
  }

  // A piece of a sheet, in cells from its upper left; the sheet is `down` cells high.
  Corners& copy(Course course, const Rect& sheet, float down, Rect piece, Rect to) {
    Corners& q = add(course, to);
    float u0 = sheet.x + piece.x / span * sheet.width, v0 = sheet.y + piece.y / down * sheet.height;
    float u1 = u0 + piece.width / span * sheet.width, v1 = v0 + piece.height / down * sheet.height;
    q[0].uv = {u0, v1}, q[1].uv = {u1, v1}, q[2].uv = {u1, v0}, q[3].uv = {u0, v0};
    for (Batch::Vertex& v : q) v.paint = Batch::Paint::Relief;
    return q;
  }

  void flat(Course course, const Rect& to, Colour colour) {
    auto byte = [](float v) { return std::uint8_t(v * 255 + 0.5f); };
    for (Batch::Vertex& v : add(course, to))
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
      Corners& q = upright ? add(Shade, {left, top + height * begin, width, height / 2})
                           : add(Shade, {left + width * begin, top, width / 2, height});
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

  int column() const { return x + ground.corner_.x; }
  int row() const { return -(y + ground.corner_.y); }
  Rect ownPiece(float top, float height) const {
    return {float(wrapped(column())), float(wrapped(row())) + top, 1, height};
  }

  // Pale stones on ink.
  Corners& paleStones(Course course, Rect piece, Rect to) {
    constexpr float line = 2 * pixel;
    flat(course == Post ? PostInk : Shade,
         {to.x - line, to.y - line, to.width + 2 * line, to.height + 2 * line}, ink);
    Corners& q = copy(course, sheets.cap, 1, piece, to);
    for (Batch::Vertex& v : q) v.darkest = capGlow;
    return q;
  }
  // Each of the sheet's four rows of stones runs on from cell to cell.
  static Rect capPiece(int line, int along, float from, float length) {
    return {float(wrapped(along)) + from, float(wrapped(line) % 4 * 32 + 2) / 128, length,
            28 / 128.f};
  }
  void cap(Rect to) { paleStones(Cap, capPiece(row(), column(), to.x, to.width), to); }
  void uprightCap(Rect to, Course course = Cap) {
    Corners& q = paleStones(course, capPiece(column(), row(), to.y, to.height), to);
    std::swap(q[0].uv, q[2].uv);  // the sheet's rows run downward here
  }
  // One square stone over the caps.
  void post(Vec2 middle, float size) {
    paleStones(Post, {0, 1 / 128.f, 0.5f, 30 / 128.f},
               {middle.x - size / 2, middle.y - size / 2, size, size});
  }

  void floor(const Tile& tile) {
    Rect sheet = tile.sheet.empty() ? sheets.floor : sheetPlace(tile.sheet, nullptr);
    if (snow(sheet)) return;
    for (Batch::Vertex& v : copy(Stone, sheet, span, ownPiece(0, 1), {0, 0, 1, 1}))
      v.paint = Batch::Paint::Floor;
  }

  // A floor that snow reaches, in quarters. One shader shows stone and snow together, since a layer
  // over the stone would cost as much again. False: there is none.
  bool snow(const Rect& sheet) {
    const Colour32* colour = nullptr;
    for (int dy : {-1, 0, 1})
      for (int dx : {-1, 0, 1})
        if (const Cell& near = ground.at(x + dx, y + dy);
            near.kind == Kind::Floor && near.isSnowy())
          colour = &*near.snow.colour;
    if (!colour) return false;
    for (int across : {-1, 1})
      for (int up : {-1, 1}) {
        const Vec2 corner{across < 0 ? 0 : 0.5f, up < 0 ? 0.5f : 0};
        const Rect own = ownPiece(corner.y, 0.5f);
        Corners& q = copy(Snow, sheet, span, {own.x + corner.x, own.y, 0.5f, 0.5f},
                          {corner.x, corner.y, 0.5f, 0.5f});
        const auto shares = sharesOf(across, up, &Cell::isSnowy);
        for (std::size_t i = 0; i < 4; ++i) {
          q[i].paint = Batch::Paint::Floor;
          q[i].colour.a = shares[i];
          q[i].second = *colour;
        }
      }
    return true;
  }

  // The caps are one unbroken line round the top of the walls.
  void wall() {
    const bool north = ground.isOpen(x, y + 1), south = ground.isOpen(x, y - 1);
    const float top = south ? capTop : 1;
    if (north && south) {
      cap({0, 0, 1, faceTop});
    } else {
      copy(Rock, sheets.top, span, ownPiece(0, top), {0, 0, 1, top});
      if (north) cap({0, 0, 1, capWidth});
      if (south) cap({0, capTop, 1, capWidth});
      for (int side : {-1, 1}) capAtSide(side, north, top);
    }
    if (south) face();
    // Walls that touch only at a corner let nobody through.
    for (int side : {-1, 1})
      if (south && ground.isOpen(x + side, y) && ground.isWall(x + side, y - 1))
        buttress(side < 0 ? 0 : 1);
  }

  // Carries the line of caps down the edge of a face, to the wall that touches its foot.
  void buttress(float edge) {
    uprightCap({edge - capWidth / 2, capTop, capWidth, 1 - capTop}, Post);
    post({edge, 1.08f}, 0.4f);
  }

  void capAtSide(int side, bool north, float end) {
    auto strip = [&](float from, float to) {
      if (from < to) uprightCap({side < 0 ? 0 : 1 - capWidth, from, capWidth, to - from});
    };
    const float begin = north ? capWidth : 0;
    if (ground.isOpen(x + side, y)) return strip(begin, end);
    const bool turns = ground.isOpen(x + side, y + 1);
    if (ground.showsFace(x + side, y)) return strip(turns ? begin : std::max(begin, capTop), end);
    if (turns) strip(begin, std::min(capWidth, end));
  }

  void face() {
    constexpr float height = 1 - faceTop;
    const Rect bricks{float(wrapped(column())), 0.25f, 1, 0.75f};
    for (Batch::Vertex& v : copy(Stone, sheets.face, 1, bricks, {0, faceTop, 1, height}))
      v.darkest = faceGlow;
    fade(0, faceTop, 1, 0.2f, Edge::Top, 0.6f);
    fade(0, 0.82f, 1, 0.18f, Edge::Bottom, 0.5f);
    flat(Shade, {0, 1 - pixel, 1, 2 * pixel}, ink.withAlpha(0.7f));
    for (auto [side, edge] : {std::pair(-1, Edge::Left), {1, Edge::Right}}) {
      if (ground.showsFace(x + side, y)) continue;
      fade(side < 0 ? 0 : 0.8f, faceTop, 0.2f, height, edge, 0.5f);
      flat(Shade, {(side < 0 ? 0 : 1) - pixel, faceTop, 2 * pixel, height}, ink);
    }
  }

  // Water lies lower than the floor: a face in the north, shade and a stone rim all round.
  void water() {
    for (Batch::Vertex& v : add(Water, {0, 0, 1, 1})) v.uv = {v.at.x, -v.at.y};
    tint = {255, 255, 255, 255};  // a tile's colour is that of its water
    auto isDry = [&](int dx, int dy) { return ground.at(x + dx, y + dy).kind != Kind::Water; };
    const bool north = isDry(0, 1), south = isDry(0, -1), east = isDry(1, 0), west = isDry(-1, 0);
    if (north) {
      copy(Stone, sheets.face, 1, {float(wrapped(column())), 0.5f, 1, 0.26f}, {0, 0, 1, 0.26f});
      fade(0, 0, 1, 0.26f, Edge::Bottom, 0.6f);
      fade(0, 0.26f, 1, 0.3f, Edge::Top, 0.55f);
      cap({0, -0.13f, 1, 0.14f});
    }
    if (west) {
      fade(0, 0, 0.22f, 1, Edge::Left, 0.5f);
      uprightCap({-0.12f, 0, 0.13f, 1});
    }
    if (east) {
      fade(0.78f, 0, 0.22f, 1, Edge::Right, 0.5f);
      uprightCap({1, 0, 0.13f, 1});
    }
    if (south) {
      cap({0, 0.96f, 1, 0.15f});
      flat(Shade, {0, 0.92f, 1, 1.5f * pixel}, rgb(0x96E6E1, 0.15f));
    }
    for (auto [atSide, across] : {std::pair(west, -0.055f), std::pair(east, 1.065f)})
      for (auto [atEnd, down] : {std::pair(north, -0.065f), std::pair(south, 1.045f)})
        if (atSide && atEnd) post({across, down}, 0.19f);
  }

  // What share of the floor is covered at each corner of a quarter, in 255ths.
  std::array<std::uint8_t, 4> sharesOf(int across, int up, bool (Cell::*isCovered)() const) const {
    auto share = [&](int dx, int dy) {
      int floors = 0, covered = 0;
      for (const Cell* cell : {&ground.at(x, y), &ground.at(x + dx, y), &ground.at(x, y + dy),
                               &ground.at(x + dx, y + dy)}) {
        if (cell->kind != Kind::Floor) continue;
        ++floors;
        covered += (cell->*isCovered)();
      }
      return std::uint8_t(255 * covered / floors);
    };
    const int left = std::min(across, 0), below = std::min(up, 0);
    return {share(left, below), share(left + 1, below), share(left + 1, below + 1),
            share(left, below + 1)};
  }

  // A floor's quarter that shallow water may reach. Each corner tells the shader, in the lower half
  // of its alpha, what share of the floor there is wet; the shore runs where that is a half.
  void shallows(int across, int up) {
    const int left = std::min(across, 0), below = std::min(up, 0);
    const Colour32* nearest = nullptr;
    const auto watersAt = [&](int dx, int dy) {
      std::array<int, 3> sum{};
      int waters = 0;
      for (const Cell* cell : {&ground.at(x, y), &ground.at(x + dx, y), &ground.at(x, y + dy),
                               &ground.at(x + dx, y + dy)}) {
        if (cell->kind != Kind::Floor || !cell->isWet()) continue;
        const Colour32& colour = *cell->shallows.colour;
        if (!nearest) nearest = &colour;
        sum = {sum[0] + colour.r, sum[1] + colour.g, sum[2] + colour.b};
        ++waters;
      }
      return std::pair(sum, waters);
    };
    // Where two kinds of water meet, one runs into the other.
    const std::array corners{watersAt(left, below), watersAt(left + 1, below),
                             watersAt(left + 1, below + 1), watersAt(left, below + 1)};
    if (!nearest) return;
    const auto shares = sharesOf(across, up, &Cell::isWet);
    Corners& q = add(Shallows, {across < 0 ? 0 : 0.5f, up < 0 ? 0.5f : 0, 0.5f, 0.5f});
    for (std::size_t i = 0; i < 4; ++i) {
      q[i].uv = {q[i].at.x, -q[i].at.y};
      const auto& [sum, waters] = corners[i];
      const auto mixed = [&](int channel, std::uint8_t dry) {
        return waters ? std::uint8_t(sum[std::size_t(channel)] / waters) : dry;
      };
      q[i].colour = {mixed(0, nearest->r), mixed(1, nearest->g), mixed(2, nearest->b),
                     std::uint8_t(shares[i] / 2)};
    }
  }
};

void Ground::update() {
  std::vector<Tilemap*> maps = Drawing::tilemaps;
  Versions versions;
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
  std::swap(versions, versions_);
  ++laid_;
  const Rows changed = changedRows(maps, versions);
  const bool everything = changed.begin == changed.end;
  if (everything) measure(maps);
  const Rows all{0, size_.y};
  gather(maps, everything ? all : changed);
  // Stones, shades and shores of a cell depend on those beside it.
  const Rows touched{std::max(0, changed.begin - 1), std::min(size_.y, changed.end + 1)};
  lay(everything ? all : touched);
  layFoot(everything ? all : touched);
  for (Tilemap* map : maps) map->changed_ = {};
}

static Int2 placeOf(const Tilemap& map) {
  const Vec2 at = map.object().position();
  return {toIntNearest(at.x), toIntNearest(at.y)};
}

// None: everything.
Ground::Rows Ground::changedRows(const std::vector<Tilemap*>& maps, const Versions& before) const {
  std::size_t known = 0;
  Rows rows{INT_MAX, INT_MIN};
  for (const Tilemap* map : maps) {
    const auto old = std::ranges::find(before, map->id(), &Versions::value_type::first);
    const bool isNew = old == before.end();
    if (!isNew && std::uint32_t(old->second) != map->object().placeVersion()) return {0, 0};
    known += !isNew;
    const auto [low, high] =
        isNew ? Tilemap::Area{map->corner_, map->corner_ + map->size_} : map->changed_;
    if (low.x >= high.x) continue;
    const Int2 shift = placeOf(*map) - corner_, from = low + shift, to = high + shift;
    if (from.x < 0 || from.y < 0 || to.x > size_.x || to.y > size_.y) return {0, 0};
    rows = {std::min(rows.begin, from.y), std::max(rows.end, to.y)};
  }
  if (known < before.size()) return {0, 0};  // one has gone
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
  corner_ = low.x > high.x ? Int2{} : low;
  size_ = low.x > high.x ? Int2{} : high - low;
  courses_ = {};
  cells_.assign(std::size_t(size_.x) * std::size_t(size_.y), {});
  foot_.assign(cells_.size() * footTexels * footTexels, 0);
}

void Ground::gather(const std::vector<Tilemap*>& maps, Rows rows) {
  std::fill(cells_.begin() + rows.begin * size_.x, cells_.begin() + rows.end * size_.x, Cell());
  for (const Tilemap* map : maps) {
    if (map->colour.a == 0) continue;  // it only marks its cells
    Int2 toGround = map->corner_ + placeOf(*map) - corner_;
    auto byte = [](float v) { return std::uint8_t(std::clamp(v, 0.f, 1.f) * 255 + 0.5f); };
    const int end = std::min(map->size_.y, rows.end - toGround.y);
    for (int y = std::max(0, rows.begin - toGround.y); y < end; ++y)
      for (int x = 0; x < map->size_.x; ++x) {
        int kind = map->cells_[std::size_t(y * map->size_.x + x)];
        if (!kind) continue;
        const Tile* tile = map->kinds_[std::size_t(kind - 1)].get();
        if (!tile || !tile->isGround()) continue;
        layers_.bits |= 1u << map->object().layer;
        Cell& cell = cells_[std::size_t((y + toGround.y) * size_.x + x + toGround.x)];
        Kind is = tile->kind == Tile::Kind::Wall    ? Kind::Wall
                  : tile->kind == Tile::Kind::Water ? Kind::Water
                                                    : Kind::Floor;
        const Colour c = map->colour * tile->colour;
        const Colour32 tint{byte(c.r), byte(c.g), byte(c.b), byte(c.a)};
        if (tile->kind == Tile::Kind::Shallows || tile->kind == Tile::Kind::Snow) {
          Cover& cover = tile->kind == Tile::Kind::Snow ? cell.snow : cell.shallows;
          if (map->order >= cover.order) cover = {tint, map->order};
        } else if (cell.isCoveredBy(is, map->order)) {
          cell = {is, tile, map->order, tint, cell.shallows, cell.snow};
        }
      }
  }
}

void Ground::lay(Rows rows) {
  for (std::vector<Sheetful>& course : courses_)
    for (Sheetful& s : course)
      std::fill(s.rows.begin() + rows.begin, s.rows.begin() + rows.end, Sheetful::Row());
  std::map<std::string, Sheets> lands;
  auto landOf = [&](const Tile& tile) -> const Sheets& {
    std::string name = tile.land ? (tile.land->sheets.empty() ? tile.land->name : tile.land->sheets)
                                 : std::string();
    auto [found, isNew] = lands.try_emplace(name);
    if (isNew && !name.empty()) found->second = sheetsOf(name);
    return found->second;
  };

  for (int y = rows.end - 1; y >= rows.begin; --y)
    for (int x = 0; x < size_.x; ++x) {
      const Cell& cell = at(x, y);
      if (cell.kind == Kind::None) continue;
      Mason mason{*this, landOf(*cell.tile), x, y, cell.tint};
      if (!cell.tile->sheet.empty()) sheetPlace(cell.tile->sheet, &mason.sheets.page);
      if (mason.sheets.page < 0) continue;
      if (cell.kind == Kind::Floor) {
        mason.floor(*cell.tile);
        for (int across : {-1, 1})
          for (int up : {-1, 1}) mason.shallows(across, up);
      }
      if (cell.kind == Kind::Wall) mason.wall();
      if (cell.kind == Kind::Water) mason.water();
    }
  // Cells without quads begin where the next one does.
  for (std::vector<Sheetful>& course : courses_)
    for (Sheetful& s : course)
      for (int y = rows.begin; y < rows.end; ++y) {
        auto& [quads, first] = s.rows[std::size_t(y)];
        if (quads.empty()) continue;
        first.back() = int(quads.size());
        for (std::size_t i = first.size() - 1; i-- > 0;)
          if (first[i] < 0) first[i] = first[i + 1];
      }
}

// Walls darken the floor at their foot: the map of walls, moved down and blurred.
void Ground::layFoot(Rows rows) {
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
  const bool none = newFoot_.begin == newFoot_.end;
  newFoot_ =
      none ? rows : Rows{std::min(newFoot_.begin, rows.begin), std::max(newFoot_.end, rows.end)};
}

Ground::Cells Ground::cellsIn(const Rect& area, int more) const {
  return {std::max(0, toIntFloor(area.x + 0.5f) - corner_.x - more),
          std::min(size_.x, toIntFloor(area.x + area.width + 0.5f) - corner_.x + 1 + more),
          std::max(0, toIntFloor(area.y + 0.5f) - corner_.y - more),
          std::min(size_.y, toIntFloor(area.y + area.height + 0.5f) - corner_.y + 1 + more)};
}

void Ground::copySeen(Course course, const Rect& seen, Batch& batch) const {
  const auto [left, right, bottom, top] = cellsIn(seen, 1);  // shores and shades reach over a cell
  if (left >= right) return;
  for (const Sheetful& s : courses_[course])
    for (int y = top - 1; y >= bottom; --y) {
      const Sheetful::Row& row = s.rows[std::size_t(y)];
      if (row.quads.empty()) continue;
      const int first = row.first[std::size_t(left)], end = row.first[std::size_t(right)];
      if (first == end) continue;
      std::memcpy(static_cast<void*>(batch.addRelief(end - first, s.page)),
                  &row.quads[std::size_t(first)], sizeof(Corners) * std::size_t(end - first));
    }
}

// Stones that reach over their cell, with their ink: they rise out of shallow water beside them.
void Ground::copyRims(const Rect& seen, Batch& batch) const {
  const auto [left, right, bottom, top] = cellsIn(seen, 1);
  if (courses_[Shallows].empty() || left >= right) return;
  constexpr float most = 0.55f;
  for (Course course : {Shade, Cap, PostInk, Post})
    for (const Sheetful& s : courses_[course])
      for (int y = top - 1; y >= bottom; --y) {
        const Sheetful::Row& row = s.rows[std::size_t(y)];
        if (row.quads.empty()) continue;
        for (int x = left; x < right; ++x)
          for (int i = row.first[std::size_t(x)]; i < row.first[std::size_t(x) + 1]; ++i) {
            const Corners& q = row.quads[std::size_t(i)];
            const Vec2 cell{float(x + corner_.x), float(y + corner_.y)};
            const Vec2 low = q[0].at - cell, high = q[2].at - cell;
            const bool reachesOut =
                std::min(low.x, low.y) < -most || std::max(high.x, high.y) > most;
            if (reachesOut && q[0].colour.a == 255 && isShore(Rect::between(q[0].at, q[2].at)))
              std::ranges::copy(q, batch.addRelief(1, s.page));
          }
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
  const auto [left, right, bottom, top] = cellsIn(seen, 0);
  isSeen_ = left < right && bottom < top && camera.layers.bits & layers_.bits;
}

void Ground::uploadFoot() {
  const Rows rows = std::exchange(newFoot_, {0, 0});
  if (rows.begin == rows.end) return;
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  const int width = size_.x * footTexels;
  if (footTexture_ && footSize_ == size_) {
    glBindTexture(GL_TEXTURE_2D, footTexture_);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, rows.begin * footTexels, width,
                    (rows.end - rows.begin) * footTexels, GL_RED, GL_UNSIGNED_BYTE,
                    &foot_[std::size_t(rows.begin * footTexels * width)]);
    return;
  }
  footSize_ = size_;
  if (footTexture_) glDeleteTextures(1, &footTexture_);
  glGenTextures(1, &footTexture_);
  glBindTexture(GL_TEXTURE_2D, footTexture_);
  glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, size_.y * footTexels, 0, GL_RED, GL_UNSIGNED_BYTE,
               foot_.data());
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

// Of cameras that are gone, the next one takes over the textures.
KeptGround& Ground::keptBy(const CameraView& camera) {
  const auto isGone = [](int id) {
    return std::ranges::none_of(Drawing::cameras, [&](auto* c) { return c->id() == id; });
  };
  auto found = std::ranges::find(kept_, camera.id(), [](auto& k) { return k.first; });
  if (found == kept_.end())
    found = std::ranges::find_if(kept_, isGone, [](auto& k) { return k.first; });
  if (found == kept_.end())
    found = kept_.insert(found, {camera.id(), std::make_unique<KeptGround>()});
  found->first = camera.id();
  return *found->second;
}

// In pieces as small as cells, for the vignette is worked out at their corners.
static void addKept(const KeptGround& kept, const Rect& seen, Batch& batch) {
  const int columns = int(std::ceil(seen.width)), rows = int(std::ceil(seen.height));
  Batch::Vertex* v = batch.addRelief(columns * rows, keptPage);
  for (int y = 0; y < rows; ++y)
    for (int x = 0; x < columns; ++x)
      for (Int2 corner : {Int2{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
        *v = {};
        v->at = seen.min() + Vec2{seen.width * float(x + corner.x) / float(columns),
                                  seen.height * float(y + corner.y) / float(rows)};
        v->uv = kept.place()(v->at);
        ++v;
      }
}

static GLuint waves() {
  static const GLuint name = makeWaves();
  return name;
}

static bool isPaintedFor(const CameraView& camera, const Renderer& r) {
  return camera.layers.has(r.object().layer) && r.paintVersion() && !r.object().isIsolated();
}

void Ground::paint(const CameraView& camera, const Rect& part, Vec2 pixels, const FootMap& foot) {
  using Shader = GroundLook::Shader;
  const View view{.place = Placing::between(part, {-1, -1, 2, 2}), .pixels = pixels, .foot = &foot};
  static Batch batch;
  for (Course course : {Rock, Stone, Snow, Shade, Cap, PostInk, Post}) {
    batch.clear();
    copySeen(course, part, batch);
    const GroundLook look{.shader = course == Rock   ? Shader::Rock
                                    : course == Snow ? Shader::Snow
                                                     : Shader::Sheet,
                          .waves = waves()};
    if (course != Shade && course != PostInk) glDisable(GL_BLEND);
    Drawing::send(batch, view, &look);
    glEnable(GL_BLEND);
  }
  std::vector<Renderer*> onGround;
  for (Renderer* r : Drawing::renderers)
    if (isPaintedFor(camera, *r) && r->bounds().overlaps(part)) onGround.push_back(r);
  std::ranges::sort(onGround, {}, [](const Renderer* r) {
    return std::tuple(r->sortingLayer, r->order, r->id());
  });
  batch.clear();
  Renderer::Look look{.seen = part, .pixel = part.height / pixels.y, .paintsGround = true};
  for (Renderer* r : onGround) r->draw(batch, look);
  Drawing::send(batch, view);
}

// Changes with whatever is painted on the ground.
static std::uint64_t versionOf(const CameraView& camera) {
  std::uint64_t sum = std::uint64_t(camera.id()) << 32 | camera.layers.bits;
  for (const Renderer* r : Drawing::renderers)
    if (isPaintedFor(camera, *r)) {
      std::uint64_t one = 0;
      for (std::uint64_t part :
           {r->paintVersion(), std::uint64_t(r->id()), std::uint64_t(r->order)})
        one = (one ^ part) * 0x9E3779B97F4A7C15u, one ^= one >> 29;
      sum += one;  // in any order
    }
  return sum;
}

void Ground::draw(const View& view, const CameraView& camera, const Rect& seen) {
  if (!isSeen_) return;
  using Shader = GroundLook::Shader;
  uploadFoot();
  const Rect all{float(corner_.x) - 0.5f, float(corner_.y) - 0.5f, float(size_.x), float(size_.y)};
  const FootMap foot{footTexture_, Placing::between(all, {0, 0, 1, 1})};
  KeptGround& kept = keptBy(camera);
  GLint target, area[4];
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &target);
  glGetIntegerv(GL_VIEWPORT, area);
  kept.cover(seen, view.pixels, versionOf(camera) + laid_ * 0x9E3779B97F4A7C15u,
             [&](const Rect& part, Vec2 pixels) { paint(camera, part, pixels, foot); });
  glBindFramebuffer(GL_FRAMEBUFFER, GLuint(target));
  glViewport(area[0], area[1], area[2], area[3]);

  // The next edge must not wait for them to be loaded anew.
  for (const std::vector<Sheetful>& course : courses_)
    for (const Sheetful& s : course) pages::use(s.page);

  static Batch batch;
  const auto drawWater = [&](Course course) {
    batch.clear();
    copySeen(course, seen, batch);
    const GroundLook look{
        .shader = Shader::Water, .waves = waves(), .time = float(std::fmod(time::now(), 3600.))};
    Drawing::send(batch, view, &look);
  };
  drawWater(Water);
  batch.clear();
  addKept(kept, seen, batch);
  const GroundLook look{.shader = Shader::Kept, .kept = &kept};
  Drawing::send(batch, view, &look);
  drawWater(Shallows);
  batch.clear();
  copyRims(seen, batch);
  const GroundLook stone{.waves = waves()};
  Drawing::send(batch, view, &stone);
  ++drawingCost.fullScreen;
}

void prepareGround(const CameraView& camera, const Rect& seen) {
  Ground::instance().prepare(camera, seen);
}
bool groundIsSeen() { return Ground::instance().isSeen(); }
bool groundHides(Int2 cell, int order) { return Ground::instance().hides(cell, order); }
bool isShore(const Rect& place) { return Ground::instance().isShore(place); }
void drawGround(const View& view, const CameraView& camera, const Rect& seen) {
  Ground::instance().draw(view, camera, seen);
}
void forgetGround() { Ground::instance().forget(); }

Ref<Picture> groundPicture(const Tile& tile, Int2 cell) {
  const bool isFloor = tile.kind == Tile::Kind::Floor;
  if (!isFloor && tile.kind != Tile::Kind::Wall) return {};
  const std::string land = !tile.land                  ? ""
                           : tile.land->sheets.empty() ? tile.land->name
                                                       : tile.land->sheets;
  const std::string sheet =
      isFloor ? (tile.sheet.empty() ? land + "_floor" : tile.sheet) : land + "_top";
  const auto whole = resources::find<Picture>("art/" + sheet);
  if (!whole) return {};
  const auto piece = makeAsset<Picture>();
  piece->page = whole->page;
  const Vec2 size = whole->uv.size() / float(span);
  piece->uv = {whole->uv.x + float(wrapped(cell.x)) * size.x,
               whole->uv.y + float(wrapped(-cell.y)) * size.y, size.x, size.y};
  return piece;
}

}  // namespace engine
