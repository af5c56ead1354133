#include "engine/core/time.h"
#include "engine/core/type.h"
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

// To the left of the line at a point, longer at corners so that the width stays.
Vec2 sideAt(std::span<const StripPoint> points, std::size_t i, bool closed) {
  std::size_t last = points.size() - 1;
  Vec2 here = points[i].at;
  Vec2 into = i > 0 ? here - points[i - 1].at : closed ? here - points[last].at : Vec2{};
  Vec2 out = i < last ? points[i + 1].at - here : closed ? points[0].at - here : Vec2{};
  into = into.unit(), out = out.unit();
  if (into == Vec2{}) into = out;
  if (out == Vec2{}) out = into;
  Vec2 along = (into + out).unit();
  if (along == Vec2{}) along = out;
  float stretch = 1 / std::max(0.5f, dot(along, out));
  return Vec2{-along.y, along.x} * stretch;
}

}  // namespace

void drawStrip(Batch& batch, std::span<const StripPoint> points, const Picture* picture,
               bool closed) {
  if (points.size() < 2) return;
  std::size_t pieces = points.size() - (closed ? 0 : 1);
  for (std::size_t i = 0; i < pieces; ++i) {
    const StripPoint &a = points[i], &b = points[(i + 1) % points.size()];
    Vec2 sideA = sideAt(points, i, closed) * (a.width / 2),
         sideB = sideAt(points, (i + 1) % points.size(), closed) * (b.width / 2);
    float from = a.along, to = std::max(b.along, from);
    // A picture of an atlas cannot repeat by itself: cut the piece where it begins anew.
    for (float begin = from; begin <= to;) {
      float end = picture ? std::min(to, std::floor(begin) + 1) : to;
      float s = to > from ? (begin - from) / (to - from) : 0;
      float t = to > from ? (end - from) / (to - from) : 1;
      float u = begin - std::floor(begin), w = u + end - begin;
      auto corner = [&](float share, float side, float along) -> Batch::Corner {
        return {lerp(a.at, b.at, share) + lerp(sideA, sideB, share) * side,
                {along, side > 0 ? 0.f : 1.f},
                lerp(a.colour, b.colour, share)};
      };
      Batch::Corners corners{corner(s, -1, u), corner(t, -1, w), corner(t, 1, w), corner(s, 1, u)};
      picture ? batch.quad(corners, *picture) : batch.quad(corners);
      if (end >= to) break;
      begin = end;
    }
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
  float w = std::max(widthStart, widthEnd);
  return Rect::between(low - Vec2{w, w}, high + Vec2{w, w});
}

void Line::draw(Batch& batch, const Look&) {
  if (points.size() < 2) return;
  const Affine world = inWorld ? Affine{} : object().toWorld();
  std::vector<StripPoint> strip;
  float length = 0;
  for (std::size_t i = 0; i < points.size(); ++i) {
    Vec2 at = world.point(points[i]);
    if (i > 0) length += distance(at, strip.back().at);
    strip.push_back({at, 0, {}, length});
  }
  float offset = textureOffset - std::floor(textureOffset);
  for (StripPoint& p : strip) {
    float share = length > 0 ? p.along / length : 0;
    p.width = lerp(widthStart, widthEnd, share);
    p.colour = lerp(colourStart, colourEnd, share);
    p.along = textureLength > 0 ? p.along / textureLength + offset : share;
  }
  drawStrip(batch, strip, picture.get(), closed);
}

void Trail::clear() { points_.clear(); }

void Trail::enabled() {
  Renderer::enabled();
  Drawing::trails.push_back(this);
}

void Trail::disabled() {
  Renderer::disabled();
  std::erase(Drawing::trails, this);
  clear();
}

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

void Trail::draw(Batch& batch, const Look&) {
  std::vector<StripPoint> strip;
  auto add = [&](Vec2 at, float age) {
    strip.push_back({at, lerp(widthStart, widthEnd, age), lerp(colourStart, colourEnd, age)});
  };
  for (const Point& p : points_) add(p.at, float(time::now() - p.born) / seconds);
  if (emitting) add(object().position(), 0);
  drawStrip(batch, strip, nullptr);
}

}  // namespace engine
