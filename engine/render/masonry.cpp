#include "engine/assets/resources.h"
#include "engine/render/ground.h"
#include "engine/render/picture.h"

// Builds floors, walls and shores from the sheets of a land.
namespace engine {

namespace {

constexpr float capWidth = 0.22f;
constexpr float faceTop = 0.32f;  // height of the top in a wall's cell, if its face is visible
constexpr float capTop = faceTop - capWidth;
// Own light, in 255ths of the ambient light, so that walls are visible even far from fires.
constexpr std::uint8_t capGlow = 130, faceGlow = 120;
constexpr float pixel = 1 / 90.f;  // for thin lines
constexpr int span = 8;            // number of cells after which a sheet repeats
constexpr Colour ink = rgb(0x0C0A14);

int wrapped(int v) { return (v % span + span) % span; }

// The four sheets of a land, which share a page.
struct Sheets {
  int page = -1;
  Rect floor, top, face, cap;  // positions on the page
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

}  // namespace

// Builds the quads of one cell at a time.
struct Ground::Mason {
  Ground& ground;
  Sheets sheets;
  int x = 0, y = 0;  // current cell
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

  // Copies a part of a sheet, in cells from its upper left corner. `down` is the sheet's height.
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

  // Draws a shadow that fades from one edge of a strip, quickly at first.
  enum class Edge { Top, Bottom, Left, Right };
  void fade(float left, float top, float width, float height, Edge from, float strength) {
    constexpr float stops[] = {1, 0.38f, 0};
    for (int half = 0; half < 2; ++half) {
      bool backward = from == Edge::Bottom || from == Edge::Right;
      float begin = float(backward ? 1 - half : half) / 2;
      bool upright = from == Edge::Top || from == Edge::Bottom;
      Corners& q = upright ? add(Shade, {left, top + height * begin, width, height / 2})
                           : add(Shade, {left + width * begin, top, width / 2, height});
      // Whether each corner is at the dark edge, counter-clockwise from the lower left.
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

  // Draws light stones with a dark outline.
  Corners& paleStones(Course course, Rect piece, Rect to) {
    constexpr float line = 2 * pixel;
    flat(course == Post ? PostInk : Shade,
         {to.x - line, to.y - line, to.width + 2 * line, to.height + 2 * line}, ink);
    Corners& q = copy(course, sheets.cap, 1, piece, to);
    for (Batch::Vertex& v : q) v.darkest = capGlow;
    return q;
  }
  // Returns a part of one of the sheet's four rows of stones, which continue from cell to cell.
  static Rect capPiece(int line, int along, float from, float length) {
    return {float(wrapped(along)) + from, float(wrapped(line) % 4 * 32 + 2) / 128, length,
            28 / 128.f};
  }
  void cap(Rect to) { paleStones(Cap, capPiece(row(), column(), to.x, to.width), to); }
  void uprightCap(Rect to, Course course = Cap) {
    Corners& q = paleStones(course, capPiece(column(), row(), to.y, to.height), to);
    std::swap(q[0].uv, q[2].uv);  // here, the rows of the sheet run downwards
  }
  // A square stone on top of the caps.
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

  // Draws a floor with snow on it or beside it, in quarters, and returns false if there is none. A
  // single shader draws stone and snow, since a separate layer of snow would cost as much again.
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

  // The caps form a continuous line around the top of the walls.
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
    // Walls that only touch at a corner must look impassable.
    for (int side : {-1, 1})
      if (south && ground.isOpen(x + side, y) && ground.isWall(x + side, y - 1))
        buttress(side < 0 ? 0 : 1);
  }

  // Continues the caps down the edge of a face, to the wall that touches its foot.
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

  // Water is lower than the floor: it has a face in the north, and a shadow and a stone rim around
  // it.
  void water() {
    for (Batch::Vertex& v : add(Water, {0, 0, 1, 1})) v.uv = {v.at.x, -v.at.y};
    tint = {255, 255, 255, 255};  // a tile's colour is only for its water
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

  // Returns, for each corner of a quarter, how much of the floor around it is covered, in 255ths.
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

  // Draws a quarter of a floor that shallow water may reach. The lower half of each corner's alpha
  // tells the shader how much of the floor there is wet. The shore is where that is one half.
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
    // Where two kinds of water meet, their colours blend.
    const std::array corners{watersAt(left, below), watersAt(left + 1, below),
                             watersAt(left + 1, below + 1), watersAt(left, below + 1)};
    if (!nearest) return;
    const auto shares = sharesOf(across, up, &Cell::isWet);
    if (std::ranges::max(shares) < 70) return;  // too far from the water for any wave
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
  // Cells without quads start where the next cell does.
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
