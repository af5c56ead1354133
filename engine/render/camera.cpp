/*
 * Converts between the world and the pixels of a camera's target, and keeps the textures that
 * cameras can draw into. An enabled camera enters the list that the drawing code walks. Its
 * visible cells follow from its size and the shape of its viewport, and both conversions map
 * between these two rectangles. The OpenGL side of a render texture is made when it is first asked
 * for, from the width and height of that moment, and dropped by a resize; pixels, PNG files and
 * the picture for sprites all go through it.
 */
#include "engine/render/camera.h"

#include <GLES3/gl3.h>

#include "engine/core/types/type.h"
#include "engine/physics/smooth.h"
#include "engine/platform/window.h"
#include "engine/render/drawing.h"
#include "engine/render/picture.h"
#include "engine/render/textures/pages.h"
#include "engine/render/textures/png.h"
#include "engine/render/textures/render_texture.h"
#include "engine/scene/scene_object.h"

COMPONENT(engine::CameraView, size, viewport, layers, clear, background, order, target, lighting,
          shadows, ambient, gain, relief, neverMain)
COMPONENT(engine::CameraEffects, vignette, vignetteColour, brightness, contrast, saturation, blur,
          tint)
ASSET(engine::RenderTexture, width, height)

namespace engine {

void CameraView::enabled() {
  Drawing::cameras.push_back(this);
  smooth::add(object());
}
void CameraView::disabled() {
  std::erase(Drawing::cameras, this);
  smooth::remove(object());
}

Rect CameraView::onScreen() const {
  Vec2 whole = target ? Vec2(float(target->width), float(target->height)) : Vec2(window::size());
  // The edges are cut, not the width: x -0.25 with width 0.5 gives edges 0 and 0.25, so 0 to 200
  // on a target 800 wide.
  const auto cut = [](float share) { return std::clamp(share, 0.f, 1.f); };
  const Vec2 low{cut(viewport.x), cut(viewport.y)};
  const Vec2 high{cut(viewport.x + viewport.width), cut(viewport.y + viewport.height)};
  return {low.x * whole.x, low.y * whole.y, (high.x - low.x) * whole.x, (high.y - low.y) * whole.y};
}

float CameraView::aspect() const {
  Rect r = onScreen();
  return r.height > 0 ? r.width / r.height : 1;
}

Rect CameraView::seen() const {
  Vec2 middle = object().position();
  // Half the height is fixed and the width follows the cut viewport: size 4 at aspect 2 shows 16
  // by 8 cells.
  Vec2 half{size * aspect(), size};
  return {middle.x - half.x, middle.y - half.y, half.x * 2, half.y * 2};
}

Vec2 CameraView::toScreen(Vec2 world) const { return Placing::between(seen(), onScreen())(world); }
Vec2 CameraView::toWorld(Vec2 screen) const { return Placing::between(onScreen(), seen())(screen); }

Ref<CameraView> CameraView::main() {
  CameraView* first = nullptr;
  // Compares ids because the list is in the order of enabling, which changes when a camera is
  // switched off and on.
  for (CameraView* c : Drawing::cameras)
    if (!c->target && !c->neverMain && (!first || c->id() < first->id())) first = c;
  return Ref<CameraView>(first);
}

// OpenGL stores its picture upside down, like all others.
RenderCanvas& RenderTexture::canvas() const {
  if (!canvas_) canvas_ = std::make_shared<RenderCanvas>(width, height);
  return *canvas_;
}

RenderCanvas::RenderCanvas(int width, int height) : texture(width, height) {
  page = pages::add(texture);
  // Leaves without a framebuffer; pixels() and the destructor both test for that.
  if (!texture.name()) return;
  glGenFramebuffers(1, &frame);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.name(), 0);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

RenderCanvas::~RenderCanvas() {
  pages::remove(page);
  if (frame) glDeleteFramebuffers(1, &frame);
}

bool RenderTexture::resize(Int2 size) {
  if (size == Int2{width, height}) return false;
  width = size.x;
  height = size.y;
  canvas_.reset();
  // The picture object stays the same and only gets the new page, so whoever holds it shows the
  // new canvas. Without a picture, the canvas waits until it is needed.
  if (picture_) {
    picture_->size = size;
    picture_->page = canvas().page;
  }
  return true;
}

std::vector<std::uint8_t> RenderTexture::pixels() const {
  const RenderCanvas& c = canvas();
  if (!c.frame) return {};
  std::vector<std::uint8_t> rgba(std::size_t(width * height) * 4);
  glBindFramebuffer(GL_FRAMEBUFFER, c.frame);
  // OpenGL returns its lowest row first. As the content is stored upside down, that is the top
  // row, and nothing has to be turned.
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, rgba.data());
  return rgba;
}

void RenderTexture::pixels(const std::vector<std::uint8_t>& rgba) {
  // Data of any other length is ignored: 256 by 256 takes exactly 262144 bytes.
  if (rgba.size() == std::size_t(width * height) * 4)
    canvas().texture.fill(0, 0, width, height, rgba.data());
}

std::string RenderTexture::png() const {
  std::vector<std::uint8_t> rgba = pixels();
  return rgba.empty() ? std::string() : png::write({width, height}, rgba);
}

bool RenderTexture::png(std::string_view file) {
  Int2 size;
  std::vector<std::uint8_t> rgba = png::read(file, size);
  if (rgba.empty() || size != Int2{width, height}) return false;
  pixels(rgba);
  return true;
}

Ref<Picture> RenderTexture::picture() {
  if (!picture_) {
    picture_ = makeAsset<Picture>();
    picture_->size = {float(width), float(height)};
    picture_->page = canvas().page;
  }
  return picture_;
}

}  // namespace engine
