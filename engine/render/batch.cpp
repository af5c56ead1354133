/*
 * Turns rectangles, pictures, letters and boxes into quads of four vertices, and records draw
 * calls that each cover a consecutive range of them. The shapes fill in their corners and pass
 * them to put, which applies alpha, additive, overlay and clip before add reserves the space.
 * These settings and the material affect only what is added afterwards, and stay until they are
 * changed or cleared. Quads reserved through add directly get the material but none of the other
 * settings.
 */
#include "engine/render/batch.h"

#include "engine/core/colour32.h"
#include "engine/render/picture.h"
#include "engine/render/textures/pages.h"
#include "engine/render/textures/texture.h"

namespace engine {

namespace {

using Vertex = Batch::Vertex;
using Paint = Batch::Paint;

// Stores 2.5 as 40. Negative sizes become 0, and sizes from 4096 upwards are capped at 65535.
std::uint16_t toSixteenths(float size) {
  return std::uint16_t(std::clamp(size * 16, 0.f, 65535.f));
}

// A page with a texture of its own takes precedence over relief, and a relief of -1 means none.
// Pictures have no rounded corners, so `radius` carries the offset of the normals instead.
void paintFrom(const pages::Place& page, Vertex& v) {
  v.paint = page.own ? Paint::Texture : page.relief != -1 ? Paint::Relief : Paint::Picture;
  v.page = std::uint8_t(page.layer);
  v.radius = toSixteenths(float(page.normalsOffset));
}

Vertex vertexOf(const Batch::Corner& corner, Paint paint, Colour32 second = {0, 0, 0, 0}) {
  Vertex v;
  v.at = corner.at;
  v.uv = corner.uv;
  v.colour = toColour32(corner.colour);
  v.second = second;
  v.paint = paint;
  return v;
}

// Interpolates between two corners.
Vertex between(const Vertex& a, const Vertex& b, float t) {
  // Whatever is not interpolated below, such as paint, page, second colour and border, comes from
  // a. It must therefore be equal at all corners of a quad that may be clipped.
  Vertex v = a;
  v.at = lerp(a.at, b.at, t);
  v.uv = a.uv + (b.uv - a.uv) * t;
  v.colour = toColour32(lerp(Colour(a.colour), Colour(b.colour), t));
  return v;
}

// A convex shape with few corners.
struct Shape {
  // Cutting a convex shape along a line adds at most one corner, so the four cuts in put turn 4
  // corners into 8 at most.
  std::array<Vertex, 10> corners;
  int count = 0;

  // Returns the part where `inside` is positive.
  template <class Measure>
  Shape cut(Measure inside) const {
    Shape left;
    // Walks along the edges from a to b, keeps each corner that is inside or on the line, and adds
    // a new one where an edge crosses it. The order of the corners is preserved.
    for (int i = 0; i < count; ++i) {
      const Vertex &a = corners[std::size_t(i)], &b = corners[std::size_t((i + 1) % count)];
      float da = inside(a.at), db = inside(b.at);
      if (da >= 0) left.corners[std::size_t(left.count++)] = a;
      // With da = 3 and db = -1, the crossing is at 3 / 4 of the way from a to b. The signs differ
      // here, so da - db cannot be zero.
      if ((da >= 0) != (db >= 0))
        left.corners[std::size_t(left.count++)] = between(a, b, da / (da - db));
    }
    return left;
  }
};

}  // namespace

// Extends the last call if material and relief are equal and the textures do not conflict;
// otherwise begins a new one. The returned pointer is valid only until the next add, since the
// vector may move its contents when it grows.
Vertex* Batch::add(int quads, const Texture* texture, int relief) {
  int first = int(vertices_.size()), count = quads * 4;
  vertices_.resize(std::size_t(first + count));
  Call* last = calls_.empty() ? nullptr : &calls_.back();
  // A call that needs no texture of its own can be merged with any other.
  bool fits = last && last->material == material_ && last->relief == relief &&
              (!texture || !last->texture || last->texture == texture);
  if (fits) {
    last->count += count;
    // A call without a texture adopts the first one it meets. Plain, texture A, plain makes a
    // single call; texture B after that begins another.
    if (texture) last->texture = texture;
  } else {
    calls_.push_back({material_, texture, relief, first, count});
  }
  return &vertices_[std::size_t(first)];
}

Vertex* Batch::add(int quads, const Texture* texture) { return add(quads, texture, -1); }
Vertex* Batch::addRelief(int quads, int page) { return add(quads, nullptr, page); }
// Only reserves the quads. The paint, page and normals offset are written into `model`, which the
// caller can copy into the returned vertices.
Vertex* Batch::add(int quads, const Picture& picture, Vertex& model) {
  const pages::Place& page = pages::use(picture.page);
  paintFrom(page, model);
  return add(quads, page.own, page.relief);
}

void Batch::put(std::array<Vertex, 4>& corners, const Texture* texture, int relief) {
  for (Vertex& v : corners) {
    // Scales the corner's own alpha: 128 at half strength becomes about 64.
    if (alpha_ != 1) v.colour.a = toByte(float(v.colour.a) / 255 * alpha_);
    v.additive = toByte(additive_);
    // Boxes and letters with an outline already use `second` for their border or ink, so the
    // overlay must leave them alone.
    if (overlay_.a && (v.paint == Paint::Picture || v.paint == Paint::Texture)) v.second = overlay_;
  }
  auto inside = [&](Vec2 p) {
    return p.x >= clip_->x && p.y >= clip_->y && p.x <= clip_->x + clip_->width &&
           p.y <= clip_->y + clip_->height;
  };
  // A quad that lies entirely inside is copied unchanged, which spares the cutting below.
  if (!clip_ ||
      std::all_of(corners.begin(), corners.end(), [&](const Vertex& v) { return inside(v.at); })) {
    std::copy(corners.begin(), corners.end(), add(1, texture, relief));
    return;
  }
  Shape shape{.count = 4};
  std::copy(corners.begin(), corners.end(), shape.corners.begin());
  Vec2 low = clip_->min(), high = clip_->max();
  // Each measure is the distance from one side of the clip, negative outside, which is what cut
  // expects.
  shape = shape.cut([&](Vec2 p) { return p.x - low.x; });
  shape = shape.cut([&](Vec2 p) { return p.y - low.y; });
  shape = shape.cut([&](Vec2 p) { return high.x - p.x; });
  shape = shape.cut([&](Vec2 p) { return high.y - p.y; });
  // Splits the shape into quads that all begin at corner 0. Five corners give 0, 1, 2, 3 and then
  // 0, 3, 4, 4, where the repeated corner makes a triangle. If nothing is left of the shape, no
  // quad is added.
  for (int i = 1; i + 1 < shape.count; i += 2) {
    Vertex* v = add(1, texture, relief);
    v[0] = shape.corners[0];
    v[1] = shape.corners[std::size_t(i)];
    v[2] = shape.corners[std::size_t(i + 1)];
    v[3] = shape.corners[std::size_t(std::min(i + 2, shape.count - 1))];
  }
}

// Expects a parallelogram, in which opposite corners mirror each other about the middle, so two
// corners are enough. For (0, 0), (4, 2), (2, 6), (-2, 4) the middle is (1, 3) and half is (3, 3),
// which gives x from -2 to 4 and y from 0 to 6.
Rect Batch::around(const Corners& corners) {
  const Vec2 middle = (corners[0].at + corners[2].at) / 2;
  const Vec2 a = corners[0].at - middle, b = corners[1].at - middle;
  const Vec2 half{std::max(std::abs(a.x), std::abs(b.x)), std::max(std::abs(a.y), std::abs(b.y))};
  return {middle.x - half.x, middle.y - half.y, 2 * half.x, 2 * half.y};
}

void Batch::quad(const Corners& corners) {
  std::array<Vertex, 4> v;
  for (std::size_t i = 0; i < 4; ++i) v[i] = vertexOf(corners[i], Paint::Plain);
  put(v);
}

void Batch::quad(const Corners& corners, const Picture& picture) {
  if (picture.page < 0) return;
  std::array<Vertex, 4> v;
  const pages::Place& page = pages::use(picture.page);
  const Rect uv = page.placed(picture.uv);
  for (std::size_t i = 0; i < 4; ++i) {
    const Corner& c = corners[i];
    // Converts from the frame to the part that is drawn.
    Vec2 share{(c.uv.x - picture.drawn.x) / picture.drawn.width,
               (c.uv.y - (1 - picture.drawn.y - picture.drawn.height)) / picture.drawn.height};
    v[i] = vertexOf(c, Paint::Picture);
    // If the drawn part begins at 0.25 and is 0.5 wide, a corner at 0.75 has a share of 1 and
    // lands on the right edge of the picture's place in the page. Vertically, the corners count
    // from the top but `drawn` from the bottom, hence the 1 - y above.
    v[i].uv = {uv.x + uv.width * share.x, uv.y + uv.height * share.y};
    paintFrom(page, v[i]);
  }
  put(v, page.own, page.relief);
}

void Batch::quad(const Corners& corners, const Texture& texture) {
  std::array<Vertex, 4> v;
  for (std::size_t i = 0; i < 4; ++i) v[i] = vertexOf(corners[i], Paint::Texture);
  put(v, &texture);
}

void Batch::letter(const Corners& corners, const Texture& coverage) {
  std::array<Vertex, 4> v;
  for (std::size_t i = 0; i < 4; ++i) v[i] = vertexOf(corners[i], Paint::Coverage);
  put(v, &coverage);
}

void Batch::letter(const Corners& corners, const Texture& distances, float outline, Colour ink) {
  std::array<Vertex, 4> v;
  for (std::size_t i = 0; i < 4; ++i) {
    v[i] = vertexOf(corners[i], Paint::Distance, toColour32(ink));
    // An outline of 0.125 becomes 32 here and is stored as 512, so one unit is 1/4096.
    v[i].border = toSixteenths(outline * 256);  // a finer unit, since the numbers are small
  }
  put(v, &distances);
}

void Batch::box(Rect place, Colour upper, Colour lower, float radius, float border,
                Colour borderColour) {
  if (place.width <= 0 || place.height <= 0) return;
  Vec2 half = place.size() / 2, middle = place.centre();
  // At most half the shorter side: a radius of 30 in a box of 100 x 20 becomes 10.
  radius = std::min({radius, half.x, half.y});
  // Slightly larger, to leave room for the soft edge.
  Vec2 reach = radius > 0 || border > 0 ? half + Vec2{0.5f, 0.5f} : half;
  std::array<Vertex, 4> v;
  constexpr Vec2 signs[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
  for (std::size_t i = 0; i < 4; ++i) {
    // For boxes, uv is the position relative to the middle, not a place in a texture. It can reach
    // half a unit beyond `anchor`, which holds half of the true size.
    v[i].uv = {signs[i].x * reach.x, signs[i].y * reach.y};
    v[i].at = middle + v[i].uv;
    v[i].colour = toColour32(i < 2 ? lower : upper);
    v[i].second = toColour32(borderColour);
    v[i].anchor = half;
    v[i].radius = toSixteenths(radius);
    v[i].border = toSixteenths(border);
    v[i].paint = radius > 0 || border > 0 ? Paint::Box : Paint::Plain;
  }
  put(v);
}

void Batch::picture(const Picture& picture, Rect place, Colour colour) {
  this->picture(picture, place, colour, colour);
}

void Batch::picture(const Picture& p, Rect place, Colour upper, Colour lower) {
  Rect d = p.drawn;
  // x and y are shares of the place from its lower left, while uv counts from the top. Only the
  // drawn part becomes a quad, so empty margins of the picture cost nothing.
  auto corner = [&](float x, float y) -> Corner {
    return {
        {place.x + place.width * x, place.y + place.height * y}, {x, 1 - y}, lerp(lower, upper, y)};
  };
  quad({corner(d.x, d.y), corner(d.x + d.width, d.y), corner(d.x + d.width, d.y + d.height),
        corner(d.x, d.y + d.height)},
       p);
}

void Batch::sliced(const Picture& p, Rect place, float scale, Colour upper, Colour lower) {
  if (p.left + p.right + p.top + p.bottom <= 0) return picture(p, place, upper, lower);
  // If there is no room for the corners, they shrink.
  Vec2 drawn{p.drawn.width * p.size.x, p.drawn.height * p.size.y};
  // Negative if the picture has empty margins: a width of 100 of which 90 are drawn gives -10.
  // Subtracting it below adds the margins to the room that the corners need.
  Vec2 beyond = drawn - p.size;
  float needX = (p.left + p.right - beyond.x) * scale,
        needY = (p.top + p.bottom - beyond.y) * scale;
  // Corners of 20 + 20 with margins of 10 need 50 at scale 1; in a place 25 wide, the scale
  // becomes 0.5.
  if (needX > place.width) scale *= place.width / needX;
  if (needY > place.height) scale *= std::min(1.f, place.height / needY);

  // The dividing lines, in the picture (from the lower left of the drawn part) and in the place.
  Vec2 out = Vec2{-p.drawn.x * p.size.x, -p.drawn.y * p.size.y} * scale;
  // The margins are scaled like the corners, not stretched with the middle. If the picture above
  // has 5 empty on each side, a place from 0 to 300 at scale 1 is drawn from 5 to 295.
  Vec2 low = place.min() - out, high = low + place.size() + beyond * scale;
  float x[] = {low.x, low.x + p.left * scale, high.x - p.right * scale, high.x};
  float y[] = {low.y, low.y + p.bottom * scale, high.y - p.top * scale, high.y};
  float u[] = {0, p.left / drawn.x, 1 - p.right / drawn.x, 1};
  float v[] = {0, p.bottom / drawn.y, 1 - p.top / drawn.y, 1};
  auto corner = [&](int i, int j) -> Corner {
    return {{x[i], y[j]},
            {p.drawn.x + p.drawn.width * u[i], 1 - p.drawn.y - p.drawn.height * v[j]},
            lerp(lower, upper, (y[j] - place.y) / place.height)};
  };
  // Columns and rows without any extent are left out, such as the left one if p.left is 0, or the
  // middle one if the corners fill the place.
  for (int j = 0; j < 3; ++j)
    for (int i = 0; i < 3; ++i)
      if (x[i + 1] > x[i] && y[j + 1] > y[j])
        quad({corner(i, j), corner(i + 1, j), corner(i + 1, j + 1), corner(i, j + 1)}, p);
}

void Batch::overlay(Colour colour) { overlay_ = toColour32(colour); }
void Batch::clip(std::optional<Rect> area) { clip_ = area; }
// A material that only turns off the light is drawn like the default one, and in the same calls.
void Batch::material(const Material* material) {
  // The calls keep this pointer, so a material must live until they have been drawn or cleared.
  const bool isPlain =
      !material || (material->shader == "sprite" && material->blend == Material::Blend::Normal);
  material_ = isPlain ? nullptr : material;
}

// Also resets the settings, so clip, alpha, overlay and material must be set again for the next
// quads.
void Batch::clear() {
  vertices_.clear();
  calls_.clear();
  clip_.reset();
  alpha_ = 1;
  additive_ = 0;
  overlay_ = {0, 0, 0, 0};
  material_ = nullptr;
}

}  // namespace engine
