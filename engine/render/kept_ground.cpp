/*
 * Keeps a painting of the ground around a camera in three textures that are addressed with
 * wrap-around, so that a moving view needs just its new edges painted. cover picks the scale and
 * the area, and passes what is missing to paintArea, which splits it at the texture borders and
 * calls back for the content. The area is counted in painting pixels from the world's origin.
 * cover can leave its framebuffer and viewport set, so the caller has to restore them.
 */
#include "engine/render/kept_ground.h"

#include <GLES3/gl3.h>

namespace engine {

namespace {

constexpr int step = 32;               // painted in advance, in pixels
constexpr float mostStretch = 1.125f;  // enough for the wider view of a running hero
constexpr int framesToRest = 10;

// The remainder of a negative number is negative in C++: for v = -5 and size = 64 it is -5, and
// adding the size gives 59.
int wrapped(int v, int size) { return (v % size + size) % size; }
int roundedUp(int v) { return (v + step - 1) / step * step; }

}  // namespace

void KeptGround::makeRoom(Int2 size) {
  size_ = size;
  if (!all_) glGenFramebuffers(1, &all_);
  constexpr GLenum places[] = {GL_COLOR_ATTACHMENT0, GL_COLOR_ATTACHMENT1, GL_COLOR_ATTACHMENT2};
  for (int i = 0; i < 3; ++i) {
    gl::Target& target = i == 0 ? stone_ : i == 1 ? relief_ : rise_;
    target.require(size, i == 2 ? GL_R8 : GL_RGBA8);
    glBindTexture(GL_TEXTURE_2D, target.texture());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_REPEAT);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_REPEAT);
    glBindFramebuffer(GL_FRAMEBUFFER, all_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, places[i], GL_TEXTURE_2D, target.texture(), 0);
  }
  glDrawBuffers(3, places);
  // Forces the smooth(false) that follows in cover to set the filters. Stretching requires an
  // unchanged size, so it cannot coincide with this.
  isSmooth_ = true;
}

// Filtering is only needed while the painting is stretched. Otherwise, the pixels match exactly.
void KeptGround::smooth(bool on) {
  if (std::exchange(isSmooth_, on) == on) return;
  for (unsigned texture : {stone(), relief(), rise()}) {
    glBindTexture(GL_TEXTURE_2D, texture);
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
      glTexParameteri(GL_TEXTURE_2D, filter, on ? GL_LINEAR : GL_NEAREST);
  }
}

void KeptGround::cover(const Rect& seen, Vec2 pixels, std::uint64_t version, const Paint& paint) {
  // Leaves room for stretching, one step of movement and a small margin: 1080 pixels become 1215,
  // then 1251, rounded up to 1280.
  const auto room = [](float length) {
    return roundedUp(toIntNearest(length * mostStretch) + step + 4);
  };
  const Int2 size{room(pixels.x), room(pixels.y)};
  const float scale = pixels.y / seen.height;
  stillFor_ = std::exchange(asked_, scale) == scale ? stillFor_ + 1 : 0;
  // While the zoom changes slightly, the old painting is stretched instead of being repainted each
  // frame. Once the scale has stayed the same for framesToRest frames, it is painted sharply.
  const bool stretches = scale != scale_ && stillFor_ < framesToRest && size == size_ &&
                         version == version_ &&
                         std::max(scale / scale_, scale_ / scale) <= mostStretch;
  const float own = stretches ? scale_ : scale;
  Vec2 low = seen.min() * own;
  // Whole pixels make texels and screen pixels coincide, as the unfiltered textures require.
  if (!stretches) low = {std::round(low.x), std::round(low.y)};
  const auto share = [](float at, int size) {
    return at / float(size) - std::floor(at / float(size));
  };
  place_ =
      Placing::between(seen, {share(low.x, size.x), share(low.y, size.y),
                              seen.width * own / float(size.x), seen.height * own / float(size.y)});
  const Vec2 corners = (seen.centre() * own - Vec2(size) / 2) / float(step);
  // Snapping to steps means that small movements paint nothing. It shifts the area by up to 16
  // pixels, less than the 18 spare ones on each side.
  const Int2 corner{toIntNearest(corners.x) * step, toIntNearest(corners.y) * step};
  const Area wanted{corner, corner + size};

  const Int2 moved = corner - painted_.low;
  const bool isNew = size != size_ || own != scale_ || version != version_ ||
                     std::abs(moved.x) >= size.x || std::abs(moved.y) >= size.y;
  if (size != size_) makeRoom(size);
  smooth(stretches);
  if (!isNew && moved == Int2{}) return;
  glBindFramebuffer(GL_FRAMEBUFFER, all_);
  // Must be set before painting, because paintArea converts pixels to world units with it.
  scale_ = own;
  version_ = version;
  const Area before = std::exchange(painted_, wanted);
  if (isNew) return paintArea(wanted, paint);
  // Reduces both areas to the newly exposed strips. If the painting covered x from 0 to 256 and
  // moves by 32, the column is 256 to 288, and it wraps onto the texels that fell out of view on
  // the left.
  Area column = wanted, row = wanted;
  (moved.x > 0 ? column.low.x : column.high.x) = moved.x > 0 ? before.high.x : before.low.x;
  (moved.y > 0 ? row.low.y : row.high.y) = moved.y > 0 ? before.high.y : before.low.y;
  if (moved.x) paintArea(column, paint);
  if (moved.y) paintArea(row, paint);
}

// Paints parts separately where the textures wrap around.
void KeptGround::paintArea(const Area& area, const Paint& paint) {
  for (int y = area.low.y, top; y < area.high.y; y = top) {
    const int bottom = wrapped(y, size_.y);
    top = std::min(area.high.y, y + size_.y - bottom);
    for (int x = area.low.x, right; x < area.high.x; x = right) {
      const int left = wrapped(x, size_.x);
      // Ends the part at the texture border. With a width of 256, an area from 240 to 272 is
      // painted as 240 to 256 and then at 0 to 16.
      right = std::min(area.high.x, x + size_.x - left);
      const Int2 pixels{right - x, top - y};
      glViewport(left, bottom, pixels.x, pixels.y);
      // glClear ignores the viewport, so the scissor protects the rest of the painting. Clearing
      // to zero leaves cells without ground transparent.
      glScissor(left, bottom, pixels.x, pixels.y);
      glEnable(GL_SCISSOR_TEST);
      glClearColor(0, 0, 0, 0);
      glClear(GL_COLOR_BUFFER_BIT);
      glDisable(GL_SCISSOR_TEST);
      paint({float(x) / scale_, float(y) / scale_, float(pixels.x) / scale_,
             float(pixels.y) / scale_},
            pixels);
    }
  }
}

}  // namespace engine
