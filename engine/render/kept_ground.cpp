#include "engine/render/kept_ground.h"

#include <GLES3/gl3.h>

namespace engine {

namespace {

constexpr int step = 32;  // pixels that are painted ahead

int wrapped(int v, int size) { return (v % size + size) % size; }
int roundedUp(int v) { return (v + step - 1) / step * step; }

}  // namespace

void KeptGround::makeRoom(Int2 size) {
  size_ = size;
  if (!both_) glGenFramebuffers(1, &both_);
  constexpr GLenum places[] = {GL_COLOR_ATTACHMENT0, GL_COLOR_ATTACHMENT1};
  for (int i = 0; i < 2; ++i) {
    gl::Target& target = i == 0 ? stone_ : relief_;
    target.require(size, GL_RGBA8);
    glBindTexture(GL_TEXTURE_2D, target.texture());
    // Its pixels lie exactly under those of the screen.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_REPEAT);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_REPEAT);
    glBindFramebuffer(GL_FRAMEBUFFER, both_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, places[i], GL_TEXTURE_2D, target.texture(), 0);
  }
  glDrawBuffers(2, places);
}

void KeptGround::cover(const Rect& seen, Vec2 pixels, std::uint64_t version, const Paint& paint) {
  const float scale = pixels.y / seen.height;
  const Int2 low{toIntNearest(seen.x * scale), toIntNearest(seen.y * scale)};
  const Int2 size{roundedUp(toIntNearest(pixels.x) + step),
                  roundedUp(toIntNearest(pixels.y) + step)};
  const Int2 corner{low.x - wrapped(low.x, step), low.y - wrapped(low.y, step)};
  const Area wanted{corner, corner + size};
  const Int2 start{wrapped(low.x, size.x), wrapped(low.y, size.y)};
  const Vec2 part{pixels.x / float(size.x), pixels.y / float(size.y)};
  place_ = Placing::between(
      seen, {float(start.x) / float(size.x), float(start.y) / float(size.y), part.x, part.y});

  const Int2 moved = corner - painted_.low;
  const bool isNew = size != size_ || scale != scale_ || version != version_ ||
                     std::abs(moved.x) >= size.x || std::abs(moved.y) >= size.y;
  if (!isNew && moved == Int2{}) return;
  if (size != size_) makeRoom(size);
  glBindFramebuffer(GL_FRAMEBUFFER, both_);
  scale_ = scale;
  version_ = version;
  const Area before = std::exchange(painted_, wanted);
  if (isNew) return paintArea(wanted, paint);
  Area column = wanted, row = wanted;
  (moved.x > 0 ? column.low.x : column.high.x) = moved.x > 0 ? before.high.x : before.low.x;
  (moved.y > 0 ? row.low.y : row.high.y) = moved.y > 0 ? before.high.y : before.low.y;
  if (moved.x) paintArea(column, paint);
  if (moved.y) paintArea(row, paint);
}

// In pieces, where the textures begin anew.
void KeptGround::paintArea(const Area& area, const Paint& paint) {
  for (int y = area.low.y, top; y < area.high.y; y = top) {
    const int bottom = wrapped(y, size_.y);
    top = std::min(area.high.y, y + size_.y - bottom);
    for (int x = area.low.x, right; x < area.high.x; x = right) {
      const int left = wrapped(x, size_.x);
      right = std::min(area.high.x, x + size_.x - left);
      const Int2 pixels{right - x, top - y};
      glViewport(left, bottom, pixels.x, pixels.y);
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
