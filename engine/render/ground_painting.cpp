/*
 * Paints the solid ground into a texture kept for each camera and composes it on the screen with
 * moving water. prepare brings the cells up to date and decides whether the camera sees any
 * ground; draw then uploads the foot map, lets KeptGround::cover call paint for the parts that are
 * missing, and draws basins, kept painting and shallows in this order. A version number made from
 * the camera, the build count and the renderers painted on the ground tells when the painting is
 * outdated. The GL calls need a current context, and draw restores the framebuffer and viewport
 * that cover may change.
 */
#include <GLES3/gl3.h>

#include "engine/core/time.h"
#include "engine/render/gl.h"
#include "engine/render/ground.h"
#include "engine/render/textures/pages.h"
#include "engine/scene/scene_object.h"

// Draws the ground for cameras.
namespace engine {

namespace {

// Creates a texture with two patterns of waves and the slope of the first. It repeats every 256
// texels.
GLuint makeWaves() {
  constexpr int side = 256;
  // Hashes a lattice point to a number from 0 up to, but not including, 1: the upper 24 bits of
  // the mixed value are divided by 2^24. Unsigned overflow is intended and well defined.
  auto lattice = [](int x, int y, int seed) {
    std::uint32_t n = std::uint32_t(x) * 374761393u + std::uint32_t(y) * 668265263u +
                      std::uint32_t(seed) * 873357470u;
    n = (n ^ n >> 13) * 1274126177u;
    return float((n ^ n >> 16) >> 8) / float(1 << 24);
  };
  // Sums octaves of smoothly interpolated lattice values, each with twice the frequency and half
  // the weight of the last. Dividing by the total weight, 0.875 for three octaves, keeps the
  // result between 0 and 1.
  auto noise = [&](float x, float y, int period, int seed, int octaves) {
    float sum = 0, total = 0, weight = 0.5f;
    for (int octave = 0; octave < octaves; ++octave, weight /= 2, seed += 17) {
      int column = toIntFloor(x), row = toIntFloor(y);
      float fx = x - float(column), fy = y - float(row);
      float u = fx * fx * (3 - 2 * fx), v = fy * fy * (3 - 2 * fy);
      auto at = [&](int dx, int dy) {
        // Wrapping at the period makes the pattern repeat without a seam: with a period of 16, the
        // right neighbour of column 15 is column 0. The period doubles with the coordinates, so
        // this holds in the finer octaves too.
        return lattice((column + dx) % period, (row + dy) % period, seed);
      };
      sum += weight * lerp(lerp(at(0, 0), at(1, 0), u), lerp(at(0, 1), at(1, 1), u), v);
      total += weight;
      x *= 2, y *= 2, period *= 2;
    }
    return sum / total;
  };
  std::vector<float> swell(side * side), net(side * side);
  // Lattice cells per side: the swell has cells of 16 texels, the net of 8.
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
        // Adding the side first keeps the index positive, so that the neighbour of column 0 is
        // column 255 and the slopes match at the edges as well.
        return swell[std::size_t((y + dy + side) % side * side + (x + dx + side) % side)];
      };
      // Stores a signed slope in a byte: level is 128, and the limits of -0.8 and 0.8 become 26
      // and 229.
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
  // The wrap mode stays at its default, GL_REPEAT, which the pattern is made for.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  return name;
}

}  // namespace

void Ground::prepare(const CameraView& camera, const Rect& seen) {
  // Comes first, because cellsIn depends on the current corner and size of the ground.
  update();
  const auto [left, right, bottom, top] = cellsIn(seen, 0);
  // The camera must overlap the grid and share a layer with the ground. The cells in view may
  // still be empty.
  isSeen_ = left < right && bottom < top && camera.layers.bits & layers_.bits;
}

void Ground::uploadFootMap() {
  // Takes the waiting rows and clears them, so that unchanged ground costs no upload in the next
  // frame.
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

// Textures of a camera that no longer exists are reused.
KeptGround& Ground::keptBy(const CameraView& camera) {
  const auto isGone = [](int id) {
    return std::ranges::none_of(Drawing::cameras, [&](auto* c) { return c->id() == id; });
  };
  auto found = std::ranges::find(kept_, camera.id(), [](auto& k) { return k.first; });
  // A reused painting shows the view of the old camera, but versionOf includes the camera's id, so
  // cover paints it anew.
  if (found == kept_.end())
    found = std::ranges::find_if(kept_, isGone, [](auto& k) { return k.first; });
  // The paintings are held by pointer, so references to them stay valid when the list grows.
  if (found == kept_.end())
    found = kept_.insert(found, {camera.id(), std::make_unique<KeptGround>()});
  found->first = camera.id();
  return *found->second;
}

static void addKept(const KeptGround& kept, const Rect& seen, Batch& batch) {
  Batch::Vertex* v = batch.addRelief(1, keptPage);
  for (Vec2 corner : {Vec2{0, 0}, {1, 0}, {1, 1}, {0, 1}}) {
    *v = {};
    v->at = seen.min() + Vec2{seen.width * corner.x, seen.height * corner.y};
    // Coordinates may exceed 1 where the view crosses the edge of the kept textures, which repeat.
    v->uv = kept.place()(v->at);
    ++v;
  }
}

static GLuint waves() {
  // Made at the first call and then shared by all cameras.
  static const GLuint name = makeWaves();
  return name;
}

// A paintVersion of zero means that the renderer does not paint on the ground. paint and versionOf
// share this test, so that what is painted also counts in the version.
static bool isPaintedFor(const CameraView& camera, const Renderer& r) {
  return camera.layers.has(r.object().layer) && r.paintVersion() && !r.object().isIsolated();
}

// Expects the framebuffer and viewport to be set for this part, as KeptGround::paintArea does.
// Water and Shallows are left out, because they move with time and are drawn anew by draw.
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
    // Opaque courses replace what is below them. Shade and PostInk need blending, which is
    // switched on again after each course.
    if (course != Shade && course != PostInk) glDisable(GL_BLEND);
    Drawing::submit(batch, view, &look);
    glEnable(GL_BLEND);
  }
  std::vector<Renderer*> onGround;
  for (Renderer* r : Drawing::renderers)
    if (isPaintedFor(camera, *r) && r->bounds().overlaps(part)) onGround.push_back(r);
  // The id settles ties, so that overlapping renderers keep their order when neighbouring parts
  // are painted at different times.
  std::ranges::sort(onGround, {}, [](const Renderer* r) {
    return std::tuple(r->sortingLayer, r->order, r->id());
  });
  batch.clear();
  // `pixel` is the height of one pixel in world units: a part 4 units high on 128 pixels gives
  // 1/32.
  Renderer::Look look{
      .seen = part, .flash = {1, 1, 1, 0}, .pixel = part.height / pixels.y, .paintsGround = true};
  for (Renderer* r : onGround) r->draw(batch, look);
  Drawing::submit(batch, view);
}

// Returns a number that changes with everything painted on the ground.
static std::uint64_t versionOf(const CameraView& camera) {
  std::uint64_t sum = std::uint64_t(camera.id()) << 32 | camera.layers.bits;
  for (const Renderer* r : Drawing::renderers)
    if (isPaintedFor(camera, *r)) {
      // Mixing after every number makes its position count, so swapping two values gives another
      // result.
      std::uint64_t one = 0;
      for (std::uint64_t part :
           {r->paintVersion(), std::uint64_t(r->id()), std::uint64_t(r->order)})
        one = (one ^ part) * 0x9E3779B97F4A7C15u, one ^= one >> 29;
      sum += one;  // a sum, because the order does not matter
    }
  return sum;
}

// Whether the ground covers the area without holes that show water or the background.
bool Ground::fills(const Rect& seen) const {
  if (!isSeen_) return false;
  // Cells are centred on whole coordinates, hence the half: a view from x = 2.6 to 4.6 needs cells
  // 3 to 5. Cells outside the grid read as None and count as holes.
  const Vec2 low = seen.min() + Vec2{0.5f, 0.5f}, high = seen.max() + Vec2{0.5f, 0.5f};
  for (int y = toIntFloor(low.y); y <= toIntFloor(high.y); ++y)
    for (int x = toIntFloor(low.x); x <= toIntFloor(high.x); ++x)
      if (const Kind kind = at(x - corner_.x, y - corner_.y).kind;
          kind == Kind::None || kind == Kind::Water)
        return false;
  return true;
}

void Ground::draw(const View& view, const CameraView& camera, const Rect& seen) {
  if (!isSeen_) return;
  using Shader = GroundLook::Shader;
  // Must precede the creation of `foot`, since the upload may replace the texture.
  uploadFootMap();
  // The outer edges of the grid lie half a cell beyond the centres of its outermost cells.
  const Rect all{float(corner_.x) - 0.5f, float(corner_.y) - 0.5f, float(size_.x), float(size_.y)};
  const FootMap foot{footTexture_, Placing::between(all, {0, 0, 1, 1})};
  KeptGround& kept = keptBy(camera);
  GLint target, area[4];
  // cover may bind its own framebuffer and set other viewports, so the current ones are saved here
  // and restored after it.
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &target);
  glGetIntegerv(GL_VIEWPORT, area);
  // laid_ changes with every build, so that new quads also make the painting outdated.
  kept.cover(seen, view.pixels, versionOf(camera) + laid_ * 0x9E3779B97F4A7C15u,
             [&](const Rect& part, Vec2 pixels) { paint(camera, part, pixels, foot); });
  glBindFramebuffer(GL_FRAMEBUFFER, GLuint(target));
  glViewport(area[0], area[1], area[2], area[3]);

  // Keep all sheets loaded, so that painting the next edge does not have to wait for them.
  for (const std::vector<Sheetful>& course : courses_)
    for (const Sheetful& s : course) pages::use(s.page);

  static Batch batch;
  const auto drawWater = [&](Course course) {
    batch.clear();
    copySeen(course, seen, batch);
    // Time wraps at 3600, because a growing float would lose the small steps between frames.
    const GroundLook look{.shader = Shader::Water,
                          .waves = waves(),
                          .kept = &kept,
                          .time = float(std::fmod(time::now(), 3600.))};
    Drawing::submit(batch, view, &look);
  };
  drawWater(Water);
  batch.clear();
  addKept(kept, seen, batch);
  const GroundLook look{.shader = Shader::Kept, .kept = &kept};
  // Blending lets the basins and the background show through the transparent holes of the
  // painting. Without holes in view, it can be left out.
  if (fills(seen)) glDisable(GL_BLEND);
  Drawing::submit(batch, view, &look);
  glEnable(GL_BLEND);
  drawWater(Shallows);
  ++drawingCost.fullScreen;
}

}  // namespace engine
