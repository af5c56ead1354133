/*
 * Turns the lights and walls around a camera into a small light map. prepareLight() collects the
 * lights that reach the view, finds places for their shadows and fills the shared `work` with
 * triangles. drawLight() then draws these shadows, adds up the lights on the map, blurs the result
 * and derives its slopes. Both must run in this order for one camera before the next is prepared,
 * because `work` is cleared each time. Lights and walls come from lists that the components join
 * when enabled and leave when disabled.
 */
#include "engine/render/light.h"

#include <GLES3/gl3.h>

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/drawing.h"
#include "engine/render/gl.h"
#include "engine/render/tilemap.h"
#include "engine/scene/scene_object.h"

COMPONENT(engine::Light, colour, radius, intensity, flicker, shadows, halo, haloAlpha)
COMPONENT(engine::ShadowCaster, shapes_)

namespace engine {

namespace {

struct Settings {
  Colour ambient = rgb(0x2B3351), fire = rgb(0xFF9A44);
  bool shadows = true;
};
Settings settings;

// Soft light needs no higher resolution: a texel of this map covers eight pixels of a small screen.
constexpr float mapHeight = 90;
constexpr Int2 passingSize{512, 512};

// An edge of a wall, which is on its left.
struct Edge {
  Vec2 a, b;
};

// Compares boxes, so a slanted edge may be returned although it misses the area. Starting with the
// last corner closes each outline: a square has four edges.
std::vector<Edge> edgesNear(const Rect& area) {
  std::vector<Edge> near;
  for (const ShadowCaster* caster : Drawing::casters) {
    const Affine& world = caster->object().toWorld();
    for (const std::vector<Vec2>& shape : caster->shapes()) {
      if (shape.size() < 3) continue;
      Vec2 before = world.point(shape.back());
      for (Vec2 corner : shape) {
        Vec2 here = world.point(corner);
        Rect box = Rect::between(before, here);
        // Touching counts too, as the box of an upright or level edge has no width or no height.
        if (box.x <= area.x + area.width && box.x + box.width >= area.x &&
            box.y <= area.y + area.height && box.y + box.height >= area.y)
          near.push_back({before, here});
        before = here;
      }
    }
  }
  return near;
}

// A light on the map, with the place of its shadows in their texture.
struct Spot {
  const Light* light;
  Vec2 at;
  Rect reach;           // in the world, limited to what the camera sees
  Int2 corner{-1, -1};  // of its shadows, in texels; -1: none
  Int2 size;

  // Starts and ends at the centres of texels, so that neighbouring lights do not leak in.
  Rect shadows() const {
    return {(float(corner.x) + 0.5f) / float(passingSize.x),
            (float(corner.y) + 0.5f) / float(passingSize.y),
            float(size.x - 1) / float(passingSize.x), float(size.y - 1) / float(passingSize.y)};
  }
};

// The order of the fields must match the attributes {2, 4} in drawShadows(): the last four floats
// travel as one.
struct ShadowVertex {
  Vec2 at, away;
  float times, enters;
};
struct LightVertex {
  Vec2 at, away, shadow;
  float r, g, b;
};

// Places the shadows of all lights side by side. If there is no room left, a light casts none.
void arrange(std::vector<Spot>& spots, const Placing& toTexels) {
  Int2 next{};
  int rowHeight = 0;
  for (Spot& s : spots) {
    if (!s.light->shadows) continue;
    // Adding two leaves a texel centre at each end and keeps size - 1, a divisor elsewhere, above
    // 0. At 10 texels per cell, a reach of 8 cells takes 82 texels.
    s.size = {toIntFloor(s.reach.width * toTexels.scale.x) + 2,
              toIntFloor(s.reach.height * toTexels.scale.y) + 2};
    if (next.x + s.size.x > passingSize.x) next = {0, next.y + rowHeight}, rowHeight = 0;
    // The light keeps its corner of -1. `next` stays, so a smaller light later in the list may
    // still fit.
    if (next.y + s.size.y > passingSize.y) continue;
    s.corner = next;
    next.x += s.size.x;
    rowHeight = std::max(rowHeight, s.size.y);
  }
}

// Adds the shadow of an edge, within the reach of the light.
void addShadow(const Spot& s, const Edge& edge, const Placing& place,
               std::vector<ShadowVertex>& out) {
  Vec2 a = edge.a - s.at, b = edge.b - s.at, along = b - a;
  float length = along.length();
  if (length < 1e-5f) return;
  Vec2 outward{along.y / length, -along.x / length};  // away from the wall
  float height = dot(a, outward);                     // below 0: light enters the wall here
  // A light in line with the edge sees it as a point, and the divisions by `height` would fail.
  if (std::abs(height) < 1e-4f) return;
  // Pushes the far side of the shadow beyond the reach. With a radius of 4 and a height of 2, far
  // is 7, which puts that side at a distance of 14.
  float far = 3 * s.light->radius / std::abs(height) + 1;

  // The shape is convex, so each of the four cuts adds at most one corner: 8 places are enough.
  std::array<Vec2, 12> shape{a, b, b * far, a * far};
  int count = 4;
  const Vec2 texel{s.reach.width / float(s.size.x - 1), s.reach.height / float(s.size.y - 1)};
  // Half a texel more on each side, since the reach ends at texel centres. Cutting here also keeps
  // the shadow out of its neighbours in the shared texture.
  const Rect box =
      Rect::between(s.reach.min() - s.at - texel / 2, s.reach.max() - s.at + texel / 2);
  // Keeps the part where `inside` is not negative. Where a side crosses the limit, a corner is
  // added in proportion: values of 1 at p and -3 at q put it a quarter of the way along. If
  // nothing is left, count is 0 and no triangles follow.
  auto cut = [&](auto inside) {
    std::array<Vec2, 12> left;
    int n = 0;
    for (int i = 0; i < count; ++i) {
      Vec2 p = shape[std::size_t(i)], q = shape[std::size_t((i + 1) % count)];
      float dp = inside(p), dq = inside(q);
      if (dp >= 0) left[std::size_t(n++)] = p;
      if ((dp >= 0) != (dq >= 0)) left[std::size_t(n++)] = p + (q - p) * (dp / (dp - dq));
    }
    shape = left;
    count = n;
  };
  cut([&](Vec2 p) { return p.x - box.x; });
  cut([&](Vec2 p) { return p.y - box.y; });
  cut([&](Vec2 p) { return box.x + box.width - p.x; });
  cut([&](Vec2 p) { return box.y + box.height - p.y; });

  auto vertex = [&](int i) -> ShadowVertex {
    Vec2 p = shape[std::size_t(i)];
    // The third value compares the point's distance from the light with that of the edge, measured
    // across the edge: 1 on the edge itself, 3 at three times the distance.
    return {place(p + s.at), p, dot(p, outward) / height, height < 0 ? 1.f : 0.f};
  };
  for (int i = 1; i + 1 < count; ++i) {
    out.push_back(vertex(0));
    out.push_back(vertex(i));
    out.push_back(vertex(i + 1));
  }
}

// The layout is set at the first upload and then remembered by the vertex array, so one Buffer
// must be given the same `floats` each time.
struct Buffer {
  GLuint array = 0, buffer = 0;
  // `floats`: number of floats in each attribute, by location.
  void upload(std::initializer_list<int> floats, const void* data, std::size_t bytes) {
    bool isNew = !array;
    if (isNew) {
      glGenVertexArrays(1, &array);
      glGenBuffers(1, &buffer);
    }
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, buffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(bytes), data, GL_STREAM_DRAW);
    if (!isNew) return;
    int stride = 0, at = 0;
    for (int n : floats) stride += n * 4;
    GLuint place = 0;
    for (int n : floats) {
      glEnableVertexAttribArray(place);
      glVertexAttribPointer(place++, n, GL_FLOAT, GL_FALSE, stride,
                            reinterpret_cast<void*>(std::intptr_t(at)));
      at += n * 4;
    }
  }
};

struct Programs {
  gl::Program shadow{"#define VERTEX\n" + std::string(gl::source("shadow")),
                     std::string(gl::source("shadow"))};
  gl::Program light{"#define VERTEX\n" + std::string(gl::source("light")),
                    std::string(gl::source("light"))};
  gl::Program soften{std::string(gl::source("screen.vert")), std::string(gl::source("soften"))};
  gl::Program finish{std::string(gl::source("screen.vert")),
                     "#define FINISHES\n" + std::string(gl::source("soften"))};
  gl::Program slope{std::string(gl::source("screen.vert")), std::string(gl::source("slope"))};
  gl::Target passing, map, blurred, soft, steep;
  Buffer shadows, lights;
};
Programs& programs() {
  static auto* all = new Programs;
  return *all;
}

float strength(const Light& light) {
  if (light.flicker <= 0) return light.intensity;
  float noise = gradientNoise(float(std::fmod(time::now(), 3600.) * 9), float(light.id() % 997));
  return light.intensity * (1 + light.flicker * (noise * 2 - 1));
}

Colour colourOf(const Light& light) { return light.colour.a > 0 ? light.colour : settings.fire; }

// The data for one camera's light, between preparing and drawing.
struct Work {
  Int2 size;  // of the map
  std::vector<Spot> spots;
  bool hasShadows = false;
  std::vector<ShadowVertex> shadows;
  std::vector<LightVertex> lights;
};
Work work;

Rect around(const Rect& r, Vec2 p) {
  return Rect::between({std::min(r.x, p.x), std::min(r.y, p.y)},
                       {std::max(r.x + r.width, p.x), std::max(r.y + r.height, p.y)});
}

void prepareShadows() {
  // Includes walls between the visible area and lights outside, whose shadows can reach into it.
  Rect all = work.spots[0].reach;
  for (const Spot& s : work.spots)
    all = around(around(around(all, s.reach.min()), s.reach.max()), s.at);
  std::vector<Edge> edges = edgesNear(all);
  for (const Spot& s : work.spots) {
    if (s.corner.x < 0) continue;
    const Rect to = s.shadows();
    // Leads from the world to clip space, which runs from -1 to 1 where texture coordinates run
    // from 0 to 1.
    const Placing place =
        Placing::between(s.reach, {to.x * 2 - 1, to.y * 2 - 1, to.width * 2, to.height * 2});
    // The light may be outside the view, so edges between it and its visible reach count as well.
    Rect reach = around(s.reach, s.at);
    for (const Edge& e : edges) {
      Rect box = Rect::between(e.a, e.b);
      if (box.x <= reach.x + reach.width && box.x + box.width >= reach.x &&
          box.y <= reach.y + reach.height && box.y + box.height >= reach.y)
        addShadow(s, e, place, work.shadows);
    }
  }
}

void prepareLights(const Rect& seen) {
  Placing toMap = Placing::between(seen, {-1, -1, 2, 2});
  for (const Spot& s : work.spots) {
    const Rect shadows = s.shadows();
    Colour c = colourOf(*s.light) * strength(*s.light);
    auto corner = [&](float x, float y) {
      Vec2 at{s.reach.x + s.reach.width * x, s.reach.y + s.reach.height * y};
      Vec2 shadow{-1, -1};
      if (s.corner.x >= 0) shadow = {shadows.x + shadows.width * x, shadows.y + shadows.height * y};
      // The second value is the distance in radii, 1 at the light's limit; prepareLight() has left
      // out lights with a radius of 0. A shadow place of -1, -1 marks a light without shadows.
      work.lights.push_back({toMap(at), (at - s.at) / s.light->radius, shadow, c.r, c.g, c.b});
    };
    corner(0, 0), corner(1, 0), corner(1, 1);
    corner(0, 0), corner(1, 1), corner(0, 1);
  }
}

void drawShadows() {
  if (!work.hasShadows) return;
  Programs& p = programs();
  p.passing.require(passingSize, GL_R8);
  p.passing.bind();
  // White lets the light pass. The texture is cleared even if no edge is near, because lights with
  // a place there still read it.
  glClearColor(1, 1, 1, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  if (work.shadows.empty()) return;
  p.shadow.use();
  p.shadows.upload({2, 4}, work.shadows.data(), work.shadows.size() * sizeof work.shadows[0]);
  // Keeps the lower of the old and new values, so the order of overlapping shadows does not
  // matter. It must be reset below, as the lights are added up afterwards.
  glBlendEquation(GL_MIN);
  glDrawArrays(GL_TRIANGLES, 0, GLsizei(work.shadows.size()));
  glBlendEquation(GL_FUNC_ADD);
  ++drawingCost.calls;
}

void addLights() {
  if (work.lights.empty()) return;
  Programs& p = programs();
  p.light.use();
  p.light.texture("passing", 0, p.passing.texture());
  p.lights.upload({2, 2, 2, 3}, work.lights.data(), work.lights.size() * sizeof work.lights[0]);
  // Adds each light to the ambient colour already on the map. drawLight() sets the usual blending
  // again afterwards.
  glBlendFunc(GL_ONE, GL_ONE);
  glDrawArrays(GL_TRIANGLES, 0, GLsizei(work.lights.size()));
  ++drawingCost.calls;
}

// Blurs across into `blurred`, then down into `soft`, and takes the slopes of that into `steep`:
// each pass reads what the one before wrote. Blending is off meanwhile, since the results must
// replace what the targets hold.
void soften(Int2 size) {
  Programs& p = programs();
  const Vec2 texel{1 / float(size.x), 1 / float(size.y)};
  glDisable(GL_BLEND);
  p.blurred.require(size, GL_RGB10_A2);
  p.soft.require(size, GL_RGBA8);
  p.steep.require(size, GL_RGBA8);

  p.blurred.bind();
  p.soften.use();
  p.soften.texture("picture", 0, p.map.texture());
  p.soften.set("texel", Vec2{texel.x, 0});
  gl::fillTarget();

  p.soft.bind();
  p.finish.use();
  p.finish.texture("picture", 0, p.blurred.texture());
  p.finish.set("texel", Vec2{0, texel.y / 2});
  gl::fillTarget();

  p.steep.bind();
  p.slope.use();
  p.slope.texture("picture", 0, p.soft.texture());
  p.slope.set("texel", texel);
  p.slope.set("oval", Vec2{float(size.x) / float(size.y) / 2, 0.5f});
  gl::fillTarget();
  glEnable(GL_BLEND);
  drawingCost.calls += 3;
}

}  // namespace

// The lists hold plain pointers, so a component must leave them before it is destroyed.
void Light::enabled() { Drawing::lights.push_back(this); }
void Light::disabled() { std::erase(Drawing::lights, this); }
void ShadowCaster::enabled() { Drawing::casters.push_back(this); }
void ShadowCaster::disabled() { std::erase(Drawing::casters, this); }
void ShadowCaster::shapes(std::vector<std::vector<Vec2>> outlines) {
  shapes_ = std::move(outlines);
}

void prepareLight(const CameraView& camera, const Rect& seen) {
  work.spots.clear();
  work.shadows.clear();
  work.lights.clear();
  work.hasShadows = false;
  float share = camera.viewport.height;
  // A view of 16 by 9 cells over the full height gets 160 by 90 texels; at half the height, 80 by
  // 45.
  work.size = {std::max(8, int(mapHeight * share * seen.width / seen.height + 0.5f)),
               std::max(8, int(mapHeight * share + 0.5f))};
  if (!camera.lighting) return;
  for (const Light* light : Drawing::lights) {
    Vec2 at = light->object().position();
    Rect reach{at.x - light->radius, at.y - light->radius, light->radius * 2, light->radius * 2};
    if (light->radius <= 0 || !reach.overlaps(seen) || !camera.layers.has(light->object().layer) ||
        light->object().isIsolated())
      continue;
    Vec2 low{std::max(reach.x, seen.x), std::max(reach.y, seen.y)};
    Vec2 high{std::min(reach.x + reach.width, seen.x + seen.width),
              std::min(reach.y + reach.height, seen.y + seen.height)};
    work.spots.push_back({light, at, Rect::between(low, high)});
  }
  if (camera.shadows && settings.shadows) {
    // Must come before prepareShadows(), which needs the corners and sizes set here.
    arrange(work.spots, Placing::between(seen, {0, 0, float(work.size.x), float(work.size.y)}));
    work.hasShadows = std::any_of(work.spots.begin(), work.spots.end(),
                                  [](const Spot& s) { return s.corner.x >= 0; });
    if (work.hasShadows) prepareShadows();
  }
  prepareLights(seen);
}

LightMap drawLight(const CameraView& camera, const Rect& seen) {
  if (!camera.lighting && !isGroundSeen() && camera.target) return {};  // a map: only flat pictures
  if (!camera.lighting) work.size = {8, 8};                             // completely white
  drawShadows();
  Programs& p = programs();
  p.map.require(work.size, GL_RGB10_A2);
  p.map.bind();
  Colour dark = !camera.lighting       ? Colour{}
                : camera.ambient.a > 0 ? camera.ambient
                                       : settings.ambient;
  constexpr float range = 4;  // LIGHT_RANGE of the shaders
  // The target stores values up to 1, so brightness is divided: 1 becomes 0.25, and sums of up to
  // 4 fit.
  glClearColor(dark.r / range, dark.g / range, dark.b / range, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  addLights();
  soften(work.size);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  return {.light = p.soft.texture(),
          .slope = p.steep.texture(),
          .place = Placing::between(seen, {0, 0, 1, 1}),
          .gain = camera.lighting ? camera.gain : 1.12f,  // makes up for the bending in soften.glsl
          .relief = camera.lighting ? camera.relief : 0,
          .ambient = 0.3f * dark.r + 0.59f * dark.g + 0.11f * dark.b,
          .on = camera.lighting};
}

// Does not depend on `radius`, so a light that lights nothing can still glow. Using strength()
// here too makes the glow flicker with the light.
void drawHalos(Batch& batch, const CameraView& camera, const Rect& seen) {
  for (const Light* light : Drawing::lights) {
    if (!camera.layers.has(light->object().layer)) continue;
    float r = light->halo;
    Vec2 at = light->object().position();
    if (r <= 0 || !Rect{at.x - r, at.y - r, 2 * r, 2 * r}.overlaps(seen)) continue;
    Colour c = colourOf(*light);
    drawBlob(batch, at, r, c.withAlpha(light->haloAlpha * strength(*light)));
  }
}

namespace lighting {
// Replaces both colours, so one set by hand must be set again after this. The choice of shadows
// stays.
void land(const Land& land) {
  settings.ambient = land.ambient;
  settings.fire = land.fire;
}
Colour ambient() { return settings.ambient; }
void ambient(Colour colour) { settings.ambient = colour; }
Colour fire() { return settings.fire; }
void fire(Colour colour) { settings.fire = colour; }
bool shadows() { return settings.shadows; }
void shadows(bool on) { settings.shadows = on; }
}  // namespace lighting

}  // namespace engine
