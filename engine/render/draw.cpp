/*
 * Draws a frame: the cameras one after another, then the interface over them. For each camera, the
 * visible renderers become items with a 64-bit key, are sorted by it and fill two batches, one for
 * the front layer and one for the rest. Light, ground, batches and labels then go to OpenGL, by
 * way of a separate picture if effects have to change the result. Without a window, a camera's
 * work stops after collecting. The working buffers are static and shared by all cameras, so draws
 * must not be nested or run in parallel.
 */
#include "engine/core/colour32.h"
#include "engine/core/log.h"

#include <GLES3/gl3.h>
#include "engine/core/time.h"
#include "engine/physics/smooth.h"
#include "engine/platform/window.h"
#include "engine/render/drawing.h"
#include "engine/render/gl.h"
#include "engine/render/picture.h"
#include "engine/render/textures/pages.h"
#include "engine/render/textures/png.h"
#include "engine/render/textures/render_texture.h"
#include "engine/scene/frame_steps.h"
#include "engine/scene/game.h"
#include "engine/scene/scene_object.h"

namespace engine {

std::vector<Renderer*> Drawing::renderers;
// Pointers without ownership: a camera adds itself when enabled and takes itself out when
// disabled.
std::vector<CameraView*> Drawing::cameras;
std::vector<Light*> Drawing::lights;
std::vector<ShadowCaster*> Drawing::casters;
std::vector<Particles*> Drawing::particles;
std::vector<Trail*> Drawing::trails;
std::vector<Tilemap*> Drawing::tilemaps;
// Reset at the start of drawAll and then summed over its cameras.
DrawingCost drawingCost;

namespace {

// --- What cameras see, sorted ---

struct Item {
  std::uint64_t key;
  Renderer* renderer;
  // Also set for parts under water, although their key ignores the figure.
  const Figure* figure;
  bool isShadow;  // does not change when its figure flashes
};

// Radix sort by key, one byte at a time. Equal keys keep their order.
void sort(std::vector<Item>& items) {
  // Keeps its memory between calls. Each pass writes into it and then swaps, so the result always
  // ends up in `items`.
  static std::vector<Item> other;
  other.resize(items.size());
  // One walk counts all eight bytes. The counts stay right while the passes reorder the items,
  // since they do not depend on order.
  std::array<std::array<std::uint32_t, 256>, 8> count{};
  for (const Item& i : items)
    for (int b = 0; b < 8; ++b) ++count[std::size_t(b)][i.key >> (8 * b) & 255];
  for (int b = 0; b < 8; ++b) {
    auto& starts = count[std::size_t(b)];
    // If all items share this byte, the pass would only copy them, so it is skipped.
    if (items.empty() || starts[items[0].key >> (8 * b) & 255] == items.size()) continue;
    std::uint32_t sum = 0;
    // Turns counts into first positions: 2, 0, 3 becomes 0, 2, 2. The next loop moves each
    // position on as it places an item, which keeps equal keys in order.
    for (std::uint32_t& s : starts) sum += std::exchange(s, sum);
    for (const Item& i : items) other[starts[i.key >> (8 * b) & 255]++] = i;
    items.swap(other);
  }
}

// Bits of the key, highest first: layer 3, order 12, closeness to the camera 8, closeness to the
// lower edge of the screen 16, figure 12, part of the figure 4, order within the part 9.
std::uint64_t signedBits(int value, int bits) {
  // Shifts the range up so that negative values sort first as unsigned bits: with 12 bits, -2048
  // becomes 0 and 0 becomes 2048. Clamping keeps large values out of the neighbouring fields.
  int half = 1 << (bits - 1);
  return std::uint64_t(std::clamp(value, -half, half - 1) + half);
}

constexpr int rankOf(SortingLayer layer) {
  // One entry per layer, in the order of the enum. Two neighbours share rank 3, so the rest of the
  // key sorts their renderers among each other. Ranks must stay below 8 to fit their 3 bits.
  constexpr int ranks[] = {0, 1, 2, 3, 3, 4, 5};
  return ranks[int(layer)];
}
constexpr int bodies = rankOf(SortingLayer::Mob), front = rankOf(SortingLayer::Front);
// Parts of a figure in this layer are under water, so they are tinted.
constexpr int underWater = rankOf(SortingLayer::Environment);
constexpr Colour water = rgb(0x143E4A, 0.72f);

std::uint64_t keyOf(const Renderer& r, const Drawing::Belongs& belongs, const SceneObject& stands,
                    const Rect& seen) {
  const Figure* figure = belongs.figure;
  int rank = rankOf(r.sortingLayer);
  Vec3 at = stands.position();
  // Stays 0 outside the bodies' rank, where only order and z decide before the id.
  std::uint64_t height = 0;
  if (rank == bodies) {
    // Moves the sorting point down, so the figure is drawn later, over others that stand at the
    // same height.
    if (figure) at.y -= figure->ahead;
    // Lower on the screen means a larger share and later drawing. The margin of 4 cells on both
    // sides keeps things apart that stand just outside: with seen from 0 to 8, y 12 gives 0, y 4
    // gives 32767 and y -4 gives 65535.
    float share = (seen.y + seen.height + 4 - at.y) / (seen.height + 8);
    height = std::uint64_t(std::clamp(share, 0.f, 1.f) * 65535);
  }
  // The parts of a figure share everything down to its id, which keeps them together; depth and
  // their own order then sort them. z counts in eighths of a unit, with smaller z later: z -1
  // becomes 8, stored as 136. The depth is not clamped and must stay below 16, or it would run
  // into the id.
  return std::uint64_t(rank) << 61 | signedBits(figure ? figure->order : r.order, 12) << 49 |
         signedBits(toIntFloor(-at.z * 8), 8) << 41 | height << 25 |
         std::uint64_t((figure ? stands.id() : r.id()) & 4095) << 13 |
         (figure ? std::uint64_t(belongs.depth) << 9 | signedBits(r.order, 9) : 0);
}

// Draws the outline of a whole figure, before its parts so that none is covered.
void drawRim(Batch& batch, const Item* part, const Item* end, Renderer::Look look) {
  // Expects `part` to be the first item of its figure and walks on until another figure begins,
  // which works because the key keeps parts together. `look` is a copy, so the rim does not reach
  // the caller's.
  const Figure& figure = *part->figure;
  const bool shines = figure.glow.a > 0;
  // A glow replaces the normal rim, and unlike it also surrounds transparent sprites.
  look.rim = shines ? figure.glow : figure.rim;
  if (look.rim.a <= 0) return;
  batch.additive(0);
  for (; part != end && part->figure == &figure; ++part) {
    const auto* sprite = dynamic_cast<const Sprite*>(part->renderer);
    if (!sprite || part->isShadow || sprite->glows) continue;
    if (!shines && sprite->colour.a < 1) continue;  // the outline would fill a transparent figure
    batch.material(sprite->material.get());
    part->renderer->draw(batch, look);
  }
}

std::uint8_t darkestOf(const Renderer& r, const Figure* figure) {
  if (const Material* m = r.material.get(); m && !m->lit) return 0;
  // The lower bound of 0.01 gives 2, not 0, because 0 would mean unlit. Without a figure, 0.5
  // gives 127.
  return std::uint8_t(std::clamp(figure ? figure->darkest : 0.5f, 0.01f, 1.f) * 255);
}

}  // namespace

void Drawing::collect(const CameraView& camera, const Rect& seen, float pixel, Picture& picture) {
  static std::vector<Item> items;
  items.clear();
  int frame = time::frameNumber();
  for (Renderer* r : renderers) {
    const SceneObject& object = r->object();
    if (!camera.layers.has(object.layer) || !r->bounds().overlaps(seen) || object.isIsolated())
      continue;
    // Marks the renderer as seen in this frame, whichever camera sees it.
    r->drawnIn_ = frame;
    int rank = rankOf(r->sortingLayer);
    Belongs belongs;
    if (rank == bodies || rank == underWater) belongs = belonging(object);
    Figure* figure = belongs.figure;
    // Only the key loses the figure, so that the renderer sorts by its own order and position. The
    // item keeps it for the tint.
    if (rank == underWater) belongs.figure = nullptr;  // here, the renderer's own order counts
    const SceneObject& stands = belongs.figure ? figure->object() : object;
    // The part at depth 0 of a figure counts as its shadow.
    items.push_back({keyOf(*r, belongs, stands, seen), r, figure, figure && belongs.depth == 0});
  }
  sort(items);

  picture.below.clear();
  picture.above.clear();
  Renderer::Look look{seen, {}, 0, {1, 1, 1, 0}, pixel};
  bool halos = false;
  const Figure* last = nullptr;
  for (const Item& i : items) {
    int rank = int(i.key >> 61);
    // Halos belong over all bodies but under whatever ranks higher, so they go in once, before the
    // first such item.
    if (rank > bodies && !halos) drawHalos(picture.below, camera, seen), halos = true;
    // Kept apart because draw() submits the front layer without the vignette.
    Batch& batch = rank == front ? picture.above : picture.below;
    // The exchange also runs for bodies without a figure, so `last` follows each body item and the
    // rim is drawn just once, before a figure's first part.
    if (rank == bodies && i.figure != std::exchange(last, i.figure) && i.figure)
      drawRim(batch, &i, items.data() + items.size(), look);
    // All parts of a figure use its position instead of their own.
    look.feet = i.figure ? i.figure->object().position() : i.renderer->object().position();
    look.darkest = darkestOf(*i.renderer, i.figure);
    bool flashes = i.figure && !i.isShadow;
    // White with alpha 0 stands for no flash. Under water, the tint takes the place of the
    // figure's flash.
    look.flash = !flashes ? Colour{1, 1, 1, 0} : rank == underWater ? water : i.figure->flash;
    look.glow = flashes ? i.figure->glow : Colour{1, 1, 1, 0};
    const Material* material = i.renderer->material.get();
    batch.material(material);
    batch.additive(i.renderer->glows ? 1 : 0);
    i.renderer->draw(batch, look);
  }
  picture.below.material(nullptr);
  // Nothing ranked above the bodies, so the halos are still due.
  if (!halos) drawHalos(picture.below, camera, seen);
}

void drawBlob(Batch& batch, Vec2 at, float radius, Colour colour) {
  Batch::Vertex* v = batch.add(1);
  constexpr Vec2 signs[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
  // The signs serve as both directions and uv: at (3, 2) with radius 1, the corners run from (2,
  // 1) around to (2, 3). Resetting each vertex first leaves it unlit, and additive 255 makes it
  // pure light.
  for (Vec2 sign : signs) {
    *v = {};
    v->at = at + sign * radius;
    v->uv = sign;
    v->colour = toColour32(colour);
    v->paint = Batch::Paint::Blob;
    v->additive = 255;
    ++v;
  }
}

// --- OpenGL ---

namespace {

gl::Program& screenProgram(const char* shader) {
  // Each program is built on first use. A std::map does not move its entries, so the returned
  // references stay valid.
  static std::map<std::string, gl::Program> all;
  return all
      .try_emplace(shader, std::string(gl::source("screen.vert")), std::string(gl::source(shader)))
      .first->second;
}

// Replaces the screen if there is no window.
gl::Target hidden;
bool drawHidden = false;  // also while taking a screenshot

void bindScreen() {
  Int2 size = window::size();
  // Everything meant for the screen must bind it through here, or it would be missing from
  // headless pictures and screenshots.
  if (Game::current()->options().headless || drawHidden) {
    hidden.require(size, GL_RGBA8);
    hidden.bind();
  } else {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, size.x, size.y);
  }
}

struct Area {
  GLint left, bottom;
  GLsizei width, height;
};

// Binds the target of a camera. Pictures that are shown elsewhere are upside down.
Area bindTarget(const CameraView& camera) {
  Rect r = camera.onScreen();
  Area area{toIntNearest(r.x), toIntNearest(r.y), toIntNearest(r.width), toIntNearest(r.height)};
  if (camera.target) {
    // Counts from the other edge, as rows are stored upside down: in a target 256 high, the lowest
    // 64 pixels start at 192.
    area.bottom = camera.target->height - area.bottom - area.height;
    glBindFramebuffer(GL_FRAMEBUFFER, camera.target->canvas().frame);
  } else {
    bindScreen();
  }
  glViewport(area.left, area.bottom, area.width, area.height);
  // Only sets the area; it has no effect until draw() enables the test for clearing.
  glScissor(area.left, area.bottom, area.width, area.height);
  return area;
}

// The combined effects of a camera.
struct Effects {
  float vignette = 0;
  Colour vignetteColour;
  float brightness = 1, contrast = 1, saturation = 1, blur = 0;
  Colour tint;

  explicit Effects(const CameraView& camera) {
    for (const Component* c : camera.object().components()) {
      const auto* e = dynamic_cast<const CameraEffects*>(c);
      if (!e || !e->isActiveAndEnabled()) continue;
      // Several effects combine in different ways: the strongest vignette wins together with its
      // colour, factors multiply (0.8 and 0.5 give 0.4), and of all blurs and veils the largest
      // counts.
      if (e->vignette > vignette) {
        vignette = e->vignette;
        vignetteColour = e->vignetteColour;
      }
      brightness *= e->brightness;
      contrast *= e->contrast;
      saturation *= e->saturation;
      blur = std::max({blur, e->blur, e->veil});
      tint = tint * e->tint;
    }
  }
  // The vignette is left out, since draw() hands it to the view and it needs no separate picture.
  bool changePicture() const {
    return blur > 0 || brightness != 1 || contrast != 1 || saturation != 1 || tint != Colour{};
  }
};

// Wide blurs use smaller versions of the picture, which keeps them smooth and as fast as others.
GLuint blurred(const gl::Target& picture, float radius) {
  // The returned texture belongs to these targets, so it holds its content only until the next
  // blur.
  static gl::Target small[6], between;
  gl::Program& p = screenProgram("blur");
  p.use();
  GLuint from = picture.texture();
  Int2 size = picture.size();
  auto pass = [&](gl::Target& to, Vec2 texels) {
    to.require(size, GL_RGBA8);
    to.bind();
    p.texture("picture", 0, from);
    p.set("texel", Vec2{texels.x / float(size.x), texels.y / float(size.y)});
    gl::fillTarget();
    from = to.texture();
    ++drawingCost.calls;
  };
  int level = 0;
  // Each halving of the picture halves the radius left to do: 10 becomes 5, then 2.5 at a quarter
  // of the size. The level ends at 5 at most, the last of the six targets.
  for (; radius > 2.7f && level < 5; radius /= 2) {
    size = {std::max(1, size.x / 2), std::max(1, size.y / 2)};
    pass(small[level++], {});
  }
  // Stretching the shader's kernel would leave gaps, so the blur is done in two rounds.
  float step = radius / 2 / std::sqrt(2.f);
  for (int round = 0; round < 2; ++round) {
    // Sideways into one target, then upwards into the other, so that no pass reads the texture it
    // draws into.
    pass(between, {step, 0});
    pass(small[level], {0, step});
  }
  return from;
}

void drawEffects(const Effects& effects, const gl::Target& picture, float pixelScale) {
  GLuint texture = picture.texture();
  // The passes replace what is in their target instead of mixing with it. Blending is switched on
  // again at the end for whatever is drawn next.
  glDisable(GL_BLEND);
  GLint view[4], target = 0;
  // The blur binds targets of its own, so the caller's framebuffer and viewport are noted first
  // and restored after it.
  glGetIntegerv(GL_VIEWPORT, view);
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &target);
  if (effects.blur > 0) texture = blurred(picture, effects.blur * pixelScale);
  glBindFramebuffer(GL_FRAMEBUFFER, GLuint(target));
  glViewport(view[0], view[1], view[2], view[3]);
  gl::Program& p = screenProgram("effects");
  p.use();
  p.texture("picture", 0, texture);
  p.set("tint", effects.tint);
  p.set("grade", Vec3{effects.brightness, effects.contrast, effects.saturation});
  gl::fillTarget();
  glEnable(GL_BLEND);
  ++drawingCost.calls;
  ++drawingCost.fullScreen;
}

}  // namespace

void Drawing::draw(CameraView& camera) {
  smooth::Places places;
  Rect seen = camera.seen(), screen = camera.onScreen();
  // Less than a pixel leaves nothing to draw, and the size of a pixel below is a division by this
  // height.
  if (screen.width < 1 || screen.height < 1 || seen.height <= 0) return;
  static Picture picture;
  auto begin = std::chrono::steady_clock::now();
  if (window::isOpen()) prepareGround(camera, seen);  // tilemaps then ask what it hides
  collect(camera, seen, seen.height / screen.height, picture);
  if (window::isOpen()) prepareLight(camera, seen);
  // Measures only the preparation on the processor, which is why it ends before the first OpenGL
  // call here.
  std::chrono::duration<double> passed = std::chrono::steady_clock::now() - begin;
  drawingCost.seconds += passed.count();
  if (!window::isOpen()) return;

  glEnable(GL_BLEND);
  // Expects colours already multiplied by their alpha, so the background is multiplied too before
  // clearing: 0.4 at alpha 0.5 becomes 0.2.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glDisable(GL_SCISSOR_TEST);
  LightMap light = drawLight(camera, seen);
  const Effects effects(camera);
  const bool apart = effects.changePicture();
  static gl::Target own;
  if (apart) {
    own.require({toIntNearest(screen.width), toIntNearest(screen.height)}, GL_RGBA8);
    own.bind();
  } else {
    bindTarget(camera);
  }
  if (camera.clear == CameraView::Clear::Colour && !groundFills(seen)) {
    // glClear ignores the viewport and obeys only the scissor, without which it would wipe the
    // areas of other cameras. The separate picture belongs to this camera alone and is cleared
    // whole.
    if (!apart) glEnable(GL_SCISSOR_TEST);
    Colour c = camera.background;
    glClearColor(c.r * c.a, c.g * c.a, c.b * c.a, c.a);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
  }

  bool flipped = camera.target && !apart;
  // When flipped, the negative height puts the lower edge of the world at 1 and the upper at -1.
  View view{Placing::between(seen, {-1, flipped ? 1.f : -1.f, 2, flipped ? -2.f : 2.f}),
            screen.size(), &light, effects.vignetteColour.withAlpha(effects.vignette)};
  drawGround(view, camera, seen);
  submit(picture.below, view);
  // The front layer is not darkened by the vignette, but still gets the light.
  view.vignette.a = 0;
  submit(picture.above, view);
  static Batch labels;
  labels.clear();
  steps::drawInWorld(camera, labels);
  // This view has neither light nor vignette. Labels are still drawn before the effects, so a blur
  // or tint covers them too.
  submit(labels, {view.place, view.pixels});
  if (apart) {
    bindTarget(camera);
    // Blur is given for a height of 720: in a window 1440 high, 3 becomes 6 pixels.
    drawEffects(effects, own, float(window::size().y) / 720);
  }
}

// Whether the camera clears the whole screen, so that nothing else has to.
static bool clearsScreen(const CameraView* camera) {
  return camera->isActiveAndEnabled() && !camera->target &&
         camera->clear == CameraView::Clear::Colour && camera->viewport == Rect{0, 0, 1, 1};
}

void Drawing::drawAll() {
  drawingCost = {};
  // Otherwise, areas that no camera clears would keep what was there before.
  if (window::isOpen() && std::ranges::none_of(cameras, clearsScreen)) {
    glDisable(GL_SCISSOR_TEST);
    bindScreen();
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  // A copy, because the handlers of beforeCull and afterRender may change the list. They may also
  // end a camera, so each step below tests its reference again.
  std::vector<Ref<CameraView>> all(cameras.begin(), cameras.end());
  std::stable_sort(all.begin(), all.end(), [](const Ref<CameraView>& a, const Ref<CameraView>& b) {
    // Cameras with a target come first, so that their textures are ready when the screen's cameras
    // show them. Then order decides, then age by id.
    return std::tuple(!a->target, a->order, a->id()) < std::tuple(!b->target, b->order, b->id());
  });
  for (const Ref<CameraView>& camera : all) {
    if (drawHidden && camera && camera->target) continue;  // already drawn in this frame
    if (camera) camera->beforeCull();
    if (camera && camera->isActiveAndEnabled()) draw(*camera);
    if (camera) camera->afterRender();
  }
}

namespace {

// Draws all cameras, then the interface over them.
void drawScreen() {
  pages::beginFrame();
  Drawing::drawAll();
  if (!window::isOpen()) return;
  static Batch batch;
  batch.clear();
  steps::drawInterface(batch);
  // The last camera may have left a smaller viewport bound, while the interface covers the whole
  // window.
  bindScreen();
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  Vec2 size = window::size();
  Drawing::submit(batch, {Placing::between({0, 0, size.x, size.y}, {-1, -1, 2, 2}), size});
}

}  // namespace

void steps::draw() {
  drawScreen();
  if (window::isOpen()) window::show();
}

void steps::saveScreenshot(const std::string& file) {
  if (!window::isOpen()) return log::error("No picture for " + file + ": nothing is drawn");
  // Headless, `hidden` still holds the last frame, so one must have been drawn before. With a
  // window, the frame is drawn again into `hidden`, including the interface.
  if (!Game::current()->options().headless) {  // the window's picture can no longer be read
    drawHidden = true;
    drawScreen();
    drawHidden = false;
  }
  Int2 size = hidden.size();
  std::size_t row = std::size_t(size.x) * 4;
  std::vector<std::uint8_t> upward(row * std::size_t(size.y)), pixels(upward.size());
  hidden.bind();
  glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, upward.data());
  // OpenGL delivers the lowest row first and the file wants the top one: of 720 rows, row 0 is
  // copied from row 719.
  for (std::size_t y = 0; y < std::size_t(size.y); ++y)
    std::copy_n(&upward[(std::size_t(size.y) - 1 - y) * row], row, &pixels[y * row]);
  // Blending can leave alpha below 255, which would make the saved picture transparent in places.
  for (std::size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
  std::ofstream out(file, std::ios::binary);
  // One test covers both a file that did not open and a failed write.
  if (!(out << png::write(size, pixels))) log::error(file + ": cannot be written");
}

void steps::advanceParticles(float delta) {
  smooth::Places places;
  Drawing::pose(delta);
  Drawing::advance(delta, time::unscaledDelta());
}

void steps::forgetRender() {
  forgetGround();
  pages::close();
}

}  // namespace engine
