/*
 * Draws images and tells how opaque they are at a point. place() fits the picture into the
 * rectangle; ImagePainter then makes convex pieces of it, one for a whole picture or up to nine
 * for a sliced one. Each passes through show(), which cuts it to the filled share, and put(),
 * which turns it into quads. Soft shapes and the line at the end of a fill go to the batch
 * directly. alphaAt() uses the same place(), so it matches what is drawn.
 */
#include "engine/core/types/type.h"
#include "engine/render/batch.h"
#include "engine/render/picture.h"
#include "engine/render/textures/pages.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"

COMPONENT(engine::Graphic, colour, catchesPointer, material)
COMPONENT(engine::Image, picture, keepAspect, soft, sliced, borders, fill, fillFromEnd, fillEdge,
          lowerColour, fillAmount_)

namespace engine {

namespace {

// A corner in local coordinates, with its position in the picture.
struct Point {
  Vec2 at, uv;
};

// A convex part of the picture.
struct Piece {
  // A cut adds at most one corner to a convex piece. Pieces start with 4 and are cut at most
  // twice, so they need 6; add() does not check the limit.
  std::array<Point, 8> points;
  int count = 0;

  void add(const Point& p) { points[std::size_t(count++)] = p; }
  // Returns the part on one side of the line through a point.
  Piece cut(Vec2 through, Vec2 inward) const {
    Piece left;
    for (int i = 0; i < count; ++i) {
      const Point &a = points[std::size_t(i)], &b = points[std::size_t((i + 1) % count)];
      float da = dot(a.at - through, inward), db = dot(b.at - through, inward);
      if (da >= 0) left.add(a);
      // The edge crosses the line, so a corner is added there. With distances of 3 and -1, t is 3
      // / 4. The signs differ, so the divisor is never 0. The position in the picture moves by the
      // same share, which keeps the picture undistorted.
      if ((da >= 0) != (db >= 0)) {
        float t = da / (da - db);
        left.add({a.at + (b.at - a.at) * t, a.uv + (b.uv - a.uv) * t});
      }
    }
    return left;
  }
};

// The corners go round in order, which cut() preserves and put() relies on.
Piece pieceOf(Vec2 low, Vec2 high, Vec2 uvLow, Vec2 uvHigh) {
  Piece p;
  p.add({low, uvLow});
  p.add({{high.x, low.y}, {uvHigh.x, uvLow.y}});
  p.add({high, uvHigh});
  p.add({{low.x, high.y}, {uvLow.x, uvHigh.y}});
  return p;
}

class ImagePainter {
 public:
  ImagePainter(const Image& image, Painter& painter, const Rect& place, Colour colour)
      : image(image), painter(painter), place(place), colour(colour) {}

  void draw() const {
    const Picture* p = image.picture.get();
    bool sliced = p && image.sliced && p->left + p->right + p->top + p->bottom > 0;
    if (!p)
      show(pieceOf(place.min(), place.max(), {}, {}));
    else
      sliced ? slices(*p) : whole(*p);
    if (image.fill == Image::Fill::Horizontal && image.fillEdge.a > 0) edge();
  }

 private:
  void whole(const Picture& p) const {
    // `drawn` is in shares of the full picture: with x at 0.25 and a width of 0.5, a place 200
    // wide is covered from 50 to 150. Picture coordinates run downwards, hence the 1 - y below.
    Vec2 low{place.x + p.drawn.x * place.width, place.y + p.drawn.y * place.height};
    Vec2 size{p.drawn.width * place.width, p.drawn.height * place.height};
    // Soft shapes bypass show() and put(), so neither the fill nor lowerColour applies to them.
    if (image.soft) return shape(p, low, size);
    show(pieceOf(low, low + size, {p.drawn.x, 1 - p.drawn.y},
                 {p.drawn.x + p.drawn.width, 1 - p.drawn.y - p.drawn.height}));
  }

  // Draws a soft shape as a grid of plain colours, which looks the same as the picture.
  void shape(const Picture& p, Vec2 low, Vec2 size) const {
    constexpr int columns = 24, rows = 14;
    constexpr float leastSeen = 0.012f;
    const auto corner = [&](int x, int y) -> Batch::Corner {
      const Vec2 share{float(x) / columns, float(y) / rows};
      const Vec2 uv{p.uv.x + p.uv.width * share.x, p.uv.y + p.uv.height * (1 - share.y)};
      const Vec2 at{low.x + size.x * share.x, low.y + size.y * share.y};
      // Only the alpha comes from the picture; its own colours are ignored.
      return {painter.place.point(at), {}, colour.withAlpha(colour.a * pages::alphaAt(p.page, uv))};
    };
    for (int y = 0; y < rows; ++y)
      for (int x = 0; x < columns; ++x) {
        const Batch::Corners c{corner(x, y), corner(x + 1, y), corner(x + 1, y + 1),
                               corner(x, y + 1)};
        // Cells that are almost invisible at all four corners are skipped.
        if (std::ranges::any_of(c, [](auto& one) { return one.colour.a > leastSeen; }))
          painter.batch.quad(c);
      }
  }

  // Corners keep their size if there is room for them.
  void slices(const Picture& p) const {
    Vec2 drawn{p.drawn.width * p.size.x, p.drawn.height * p.size.y}, beyond = drawn - p.size;
    float scale = image.borders;
    // The borders and the undrawn margins must fit. A picture 100 wide, drawn from 0.1 to 0.9 with
    // borders of 30, needs 60 + 20 = 80. In a place 40 wide, the scale becomes 0.5, and the middle
    // column has no width left.
    if (float need = p.left + p.right - beyond.x; need * scale > place.width)
      scale = place.width / need;
    // The smaller scale is used for both directions, so that corners are not distorted.
    if (float need = p.top + p.bottom - beyond.y; need * scale > place.height)
      scale = std::min(scale, place.height / need);
    Vec2 low = place.min() + Vec2{p.drawn.x * p.size.x, p.drawn.y * p.size.y} * scale;
    Vec2 high = low + place.size() + beyond * scale;
    float x[] = {low.x, low.x + p.left * scale, high.x - p.right * scale, high.x};
    float y[] = {low.y, low.y + p.bottom * scale, high.y - p.top * scale, high.y};
    // These are shares of the drawn area in the picture's own pixels, so the scale of the borders
    // does not matter here.
    float u[] = {0, p.left / drawn.x, 1 - p.right / drawn.x, 1};
    float v[] = {0, p.bottom / drawn.y, 1 - p.top / drawn.y, 1};
    auto uv = [&](std::size_t i, std::size_t j) {
      return Vec2{p.drawn.x + p.drawn.width * u[i], 1 - p.drawn.y - p.drawn.height * v[j]};
    };
    // Columns and rows without any size are skipped. Fills are measured on the whole place, so
    // they run on across the slices.
    for (std::size_t j = 0; j < 3; ++j)
      for (std::size_t i = 0; i < 3; ++i)
        if (x[i + 1] > x[i] && y[j + 1] > y[j])
          show(pieceOf({x[i], y[j]}, {x[i + 1], y[j + 1]}, uv(i, j), uv(i + 1, j + 1)));
  }

  void edge() const {
    float share = image.fillAmount();
    if (share <= 0 || share >= 1) return;
    // The line is 2 units wide. In a place 200 wide, half filled from the start, it covers 98 to
    // 100, the last part of the fill.
    float x = place.x + place.width * (image.fillFromEnd ? 1 - share : share) - 1;
    Colour c = image.fillEdge * colour;
    auto corner = [&](float dx, float y) {
      return Batch::Corner{painter.place.point({x + dx, y}), {}, c};
    };
    float low = place.y + 1, high = place.y + place.height - 1;
    painter.batch.quad({corner(-1, low), corner(1, low), corner(1, high), corner(-1, high)});
  }

  // Draws the filled part of a piece.
  void show(const Piece& piece) const {
    float share = image.fillAmount(), way = image.fillFromEnd ? -1.f : 1.f;
    // A full image needs no cut, whatever the kind of fill.
    if (image.fill == Image::Fill::None || share >= 1) return put(piece);
    if (share <= 0) return;
    Vec2 middle = place.centre();
    if (image.fill == Image::Fill::Horizontal)
      return put(piece.cut({middle.x + way * place.width * (share - 0.5f), 0}, {-way, 0}));
    if (image.fill == Image::Fill::Vertical)
      return put(piece.cut({0, middle.y + way * place.height * (share - 0.5f)}, {0, -way}));
    // Each half of the circle separately, so that the parts are convex.
    Vec2 side{way, 0}, edge = Vec2::fromAngle(90 - way * 360 * share).turned(way * 90);
    Piece first = piece.cut(middle, side);
    put(share < 0.5f ? first.cut(middle, edge) : first);
    if (share > 0.5f) put(piece.cut(middle, -side).cut(middle, edge));
  }

  void put(const Piece& piece) const {
    // Makes a fan of quads around corner 0, which is right only for convex pieces. Four corners
    // give one quad; with five, the second quad repeats its last corner and becomes a triangle.
    // Pieces with fewer than three corners, such as those cut away entirely, draw nothing.
    for (int i = 1; i + 1 < piece.count; i += 2) {
      auto corner = [&](int n) { return cornerAt(piece.points[std::size_t(n)]); };
      Batch::Corners c{corner(0), corner(i), corner(i + 1),
                       corner(std::min(i + 2, piece.count - 1))};
      const Picture* p = image.picture.get();
      p ? painter.batch.quad(c, *p) : painter.batch.quad(c);
    }
  }

  Batch::Corner cornerAt(const Point& p) const {
    // Measured on the whole place instead of the piece, so the change of colour runs smoothly
    // across slices and cuts.
    float height = inverseLerp(place.y, place.y + place.height, p.at.y);
    return {painter.place.point(p.at), p.uv, lerp(colour * image.lowerColour, colour, height)};
  }

  const Image& image;
  Painter& painter;
  const Rect place;
  const Colour colour;
};

}  // namespace

Rect Image::place(const Rect& rect) const {
  const Picture* p = picture.get();
  // Pictures without a size would cause a division by zero, so they get the whole rectangle.
  if (!keepAspect || !p || p->size.x <= 0 || p->size.y <= 0) return rect;
  // The smaller scale lets the whole picture fit: one of 100 x 50 in 200 x 200 becomes 200 x 100,
  // with 50 left free below and above.
  float scale = std::min(rect.width / p->size.x, rect.height / p->size.y);
  Vec2 size = p->size * scale, low = rect.centre() - size / 2;
  return {low.x, low.y, size.x, size.y};
}

void Image::paint(Painter& painter) const {
  Rect own = place(painter.rect);
  // Empty places are left out here, so the drawing code can count on a positive width and height.
  if (colour.a <= 0 || own.width <= 0 || own.height <= 0 || (keepAspect && !picture)) return;
  ImagePainter(*this, painter, own, tinted()).draw();
}

float Image::alphaAt(Vec2 screen) const {
  const RectTransform* rect = object().get<RectTransform>().get();
  if (!rect) return 0;
  Rect own = place(rect->rect());
  Vec2 at = rect->fromScreen(screen) - own.min();
  // Has to come before the divisions below.
  if (own.width <= 0 || own.height <= 0) return 0;
  Vec2 share{at.x / own.width, at.y / own.height};
  // With keepAspect, the free strips beside the picture count as transparent.
  if (!Rect{0, 0, 1, 1}.contains(share)) return 0;
  // Colour, tint and fill are not considered; a plain rectangle counts as opaque.
  return picture ? picture->alphaAt(share) : 1;
}

}  // namespace engine
