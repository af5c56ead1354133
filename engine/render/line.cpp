/*
 * Draws lines as strips of quads. drawStrip() cuts a list of points into pieces, gets the
 * direction of the edge at both ends from sideAt(), and fills each piece with plain colour or a
 * repeating picture. Neighbouring pieces use the same vector at their common point, so their edges
 * meet. Line builds the list from its own points; Trail builds it from places stored by
 * remember(), which has to be called repeatedly for the trail to follow its object.
 */
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/drawing.h"
#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/render/strip.h"
#include "engine/scene/scene_object.h"

COMPONENT(engine::Line, points, widthStart, widthEnd, colourStart, colourEnd, picture,
          textureOffset, textureLength, inWorld, closed)
COMPONENT(engine::Trail, seconds, widthStart, widthEnd, colourStart, colourEnd, emitting)

namespace engine {

namespace {

// Returns the vector to the left edge at a point, for a width of 1. It is longer at corners.
Vec2 sideAt(std::span<const StripPoint> points, std::size_t i, bool closed) {
  std::size_t last = points.size() - 1;
  Vec2 here = points[i].at;
  Vec2 into = i > 0 ? here - points[i - 1].at : closed ? here - points[last].at : Vec2{};
  Vec2 out = i < last ? points[i + 1].at - here : closed ? points[0].at - here : Vec2{};
  into = into.unit(), out = out.unit();
  // The end of an open line or a repeated point gives a zero vector, so the other direction stands
  // in.
  if (into == Vec2{}) into = out;
  if (out == Vec2{}) out = into;
  Vec2 along = (into + out).unit();
  if (along == Vec2{}) along = out;
  // Keeps the width even around corners: a right angle gives 1 / 0.707, about 1.41. The limit of 2
  // prevents long spikes where the line turns by more than 120 degrees.
  float stretch = 1 / std::max(0.5f, dot(along, out));
  return Vec2{-along.y, along.x} * stretch;
}

}  // namespace

namespace {

// A straight piece between two points, with the vectors to its left edge.
struct Piece {
  const StripPoint &a, &b;
  Vec2 sideA, sideB;  // length 1, or more at corners
};

void drawPlain(Batch& batch, const Piece& p, float soft) {
  // The edges fade over half a pixel on each side. Thinner lines are drawn fainter.
  auto corner = [&](const StripPoint& point, Vec2 side, float edge, float over) -> Batch::Corner {
    // With a width of 0.1 and a softness of 0.02, the line is solid up to 0.04 from its middle and
    // gone at 0.06. A width of 0.01 is drawn like 0.02, with half the alpha.
    float half = std::max(point.width, soft) / 2,
          thin = std::min(1.f, point.width / (soft + 1e-9f));
    Colour c = point.colour;
    return {point.at + side * (edge * (half + over * soft / 2)),
            {},
            c.withAlpha(over > 0 ? 0 : c.a * thin)};
  };
  auto band = [&](float low, float lowOver, float high, float highOver) {
    batch.quad({corner(p.a, p.sideA, low, lowOver), corner(p.b, p.sideB, low, lowOver),
                corner(p.b, p.sideB, high, highOver), corner(p.a, p.sideA, high, highOver)});
  };
  band(-1, -1, 1, -1);
  if (soft <= 0) return;
  band(-1, 1, -1, -1);
  band(1, -1, 1, 1);
}

void drawPictures(Batch& batch, const Piece& p, const Picture& picture) {
  // `along` counts pictures: a piece from 0.5 to 2.2 is split at 1 and 2. If both ends are equal,
  // one quad covers the piece, and the checks below avoid dividing by 0.
  float from = p.a.along, to = std::max(p.b.along, from);
  // Pictures in an atlas cannot repeat, so the piece is split where the picture starts again.
  for (float begin = from; begin <= to;) {
    float end = std::min(to, std::floor(begin) + 1);
    float s = to > from ? (begin - from) / (to - from) : 0;
    float t = to > from ? (end - from) / (to - from) : 1;
    // `w` is not wrapped by itself, so a part that ends at a whole number gets 1 and not 0.
    float u = begin - std::floor(begin), w = u + end - begin;
    auto corner = [&](float share, float side, float along) -> Batch::Corner {
      Vec2 away = lerp(p.sideA * p.a.width, p.sideB * p.b.width, share) * (side / 2);
      return {lerp(p.a.at, p.b.at, share) + away,
              {along, side > 0 ? 0.f : 1.f},
              lerp(p.a.colour, p.b.colour, share)};
    };
    batch.quad({corner(s, -1, u), corner(t, -1, w), corner(t, 1, w), corner(s, 1, u)}, picture);
    if (end >= to) break;
    begin = end;
  }
}

}  // namespace

void drawStrip(Batch& batch, std::span<const StripPoint> points, const StripLook& look) {
  if (points.size() < 2) return;
  std::size_t pieces = points.size() - (look.closed ? 0 : 1);
  for (std::size_t i = 0; i < pieces; ++i) {
    std::size_t next = (i + 1) % points.size();
    Piece piece{points[i], points[next], sideAt(points, i, look.closed),
                sideAt(points, next, look.closed)};
    look.picture ? drawPictures(batch, piece, *look.picture) : drawPlain(batch, piece, look.soft);
  }
}

Rect Line::bounds() const {
  if (points.empty()) return {};
  const Affine world = inWorld ? Affine{} : object().toWorld();
  Vec2 low = world.point(points[0]), high = low;
  for (Vec2 p : points) {
    p = world.point(p);
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  // The whole width and not half of it, since sideAt() can double the distance of a corner.
  float w = std::max(widthStart, widthEnd);
  return Rect::between(low - Vec2{w, w}, high + Vec2{w, w});
}

void Line::draw(Batch& batch, const Look& look) {
  if (points.size() < 2) return;
  const Affine world = inWorld ? Affine{} : object().toWorld();
  std::vector<StripPoint> strip;
  float length = 0;
  for (std::size_t i = 0; i < points.size(); ++i) {
    Vec2 at = world.point(points[i]);
    if (i > 0) length += distance(at, strip.back().at);
    // `along` holds the distance for now, because the shares below need the whole length first.
    strip.push_back({at, 0, {}, length});
  }
  float offset = textureOffset - std::floor(textureOffset);
  for (StripPoint& p : strip) {
    float share = length > 0 ? p.along / length : 0;
    p.width = lerp(widthStart, widthEnd, share);
    p.colour = lerp(colourStart, colourEnd, share);
    // With a textureLength of 2 and an offset of 0.25, a point 3 cells along gets 1.75. Without a
    // textureLength, the picture is stretched once over the line.
    p.along = textureLength > 0 ? p.along / textureLength + offset : share;
  }
  drawStrip(batch, strip, {picture.get(), closed, look.pixel});
}

void Trail::clear() { points_.clear(); }

void Trail::enabled() {
  Renderer::enabled();
  Drawing::trails.push_back(this);
}

void Trail::disabled() {
  Renderer::disabled();
  std::erase(Drawing::trails, this);
  // Otherwise a trail enabled again elsewhere could be joined to its old points.
  clear();
}

// Old points go even while nothing is emitted, so that the trail can run out. The least distance
// keeps an object at rest from adding points.
void Trail::remember() {
  double now = time::now();
  std::erase_if(points_, [&](const Point& p) { return now - p.born > seconds; });
  Vec2 here = object().position();
  if (emitting && (points_.empty() || distance(points_.back().at, here) > 0.02f))
    points_.push_back({here, now});
}

Rect Trail::bounds() const {
  Vec2 low = object().position(), high = low;
  for (const Point& p : points_) {
    low = {std::min(low.x, p.at.x), std::min(low.y, p.at.y)};
    high = {std::max(high.x, p.at.x), std::max(high.y, p.at.y)};
  }
  float w = std::max(widthStart, widthEnd);
  return Rect::between(low - Vec2{w, w}, high + Vec2{w, w});
}

void Trail::draw(Batch& batch, const Look& look) {
  std::vector<StripPoint> strip;
  auto add = [&](Vec2 at, float age) {
    strip.push_back({at, lerp(widthStart, widthEnd, age), lerp(colourStart, colourEnd, age)});
  };
  for (const Point& p : points_) add(p.at, float(time::now() - p.born) / seconds);
  // The newest stored point can lag behind the object, so the object's own place ends the strip,
  // with age 0 and thus widthStart.
  if (emitting) add(object().position(), 0);
  drawStrip(batch, strip, {.soft = look.pixel});
}

}  // namespace engine
