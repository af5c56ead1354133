/*
 * Keeps the list of enabled renderers and turns sprites into quads for a batch. Each renderer
 * remembers its index in that shared list, so that it can leave without a search. A sprite
 * computes one local rectangle from its picture, which both its bounds and its drawing carry into
 * the world by the object's transform. Drawing adds up to six quads in a fixed order: outline,
 * body, glow. A painted sprite takes the same path, but only when the look asks for it.
 */
#include "engine/render/renderer.h"

#include "engine/core/colour32.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/render/batch.h"
#include "engine/render/drawing.h"
#include "engine/render/picture.h"
#include "engine/render/textures/pages.h"
#include "engine/scene/scene_object.h"

COMPONENT(engine::Renderer, sortingLayer, order, material, glows)
COMPONENT(engine::Sprite, picture, colour, flipX, flipY, size, flash, outline, outlineWidth, show,
          hide)

namespace engine {

void Renderer::enabled() {
  if (place_ >= 0) return;
  place_ = int(Drawing::renderers.size());
  Drawing::renderers.push_back(this);
}

void Renderer::disabled() {
  if (place_ < 0) return;
  // The last renderer fills the gap, which spares moving the rest but changes the order of the
  // list. If this one is itself the last, it gets its old index again, so place_ may only become
  // -1 afterwards.
  Renderer* last = Drawing::renderers.back();
  Drawing::renderers[std::size_t(place_)] = last;
  last->place_ = place_;
  Drawing::renderers.pop_back();
  place_ = -1;
}

bool Renderer::visible() const { return drawnIn_ >= time::frameNumber() - 1; }

bool Renderer::Look::asksForPaint() const {
  return paintsGround || !isGroundSeen();  // no ground on maps, which only show pictures
}

Material& Renderer::ownMaterial() {
  // A material with a path is replaced by a copy, so that changes do not reach its other users.
  // One without a path is returned as it is.
  if (!material)
    material = makeAsset<Material>();
  else if (!material->path().empty())
    material = clone(material);
  return *material;
}

namespace {

// Combines two colours that are mixed over a picture one after the other.
Colour mixed(Colour below, Colour above) {
  // With both alphas 0.5, the result has alpha 0.75, and the upper colour makes up 0.5 / 0.75, or
  // two thirds, of the mixture.
  float alpha = 1 - (1 - below.a) * (1 - above.a);
  if (alpha <= 0) return above;
  return lerp(below, above, above.a / alpha).withAlpha(alpha);
}

// Returns the area that a sprite covers, in local coordinates.
Rect placeOf(const Sprite& sprite, const Picture& picture) {
  Vec2 size{sprite.size.x != 0 ? sprite.size.x : picture.size.x,
            sprite.size.y != 0 ? sprite.size.y : picture.size.y};
  Rect r{(picture.drawn.x - picture.pivot.x) * size.x, (picture.drawn.y - picture.pivot.y) * size.y,
         picture.drawn.width * size.x, picture.drawn.height * size.y};
  // Mirrors around the pivot, which is at 0: an area from -0.25 to 0.75 becomes one from -0.75 to
  // 0.25.
  if (sprite.flipX) r.x = -r.x - r.width;
  if (sprite.flipY) r.y = -r.y - r.height;
  return r;
}

}  // namespace

Rect Sprite::bounds() const {
  const Picture* p = picture.get();
  const Affine& world = object().toWorld();
  if (!p) return {world.shift.x, world.shift.y, 0, 0};
  Rect r = placeOf(*this, *p);
  Vec2 middle = world.point(r.centre());
  // Half the sides of the upright box around the transformed rectangle. A unit square turned by 45
  // degrees gets about 0.71 for each.
  Vec2 half{(std::abs(world.a) * r.width + std::abs(world.c) * r.height) / 2,
            (std::abs(world.b) * r.width + std::abs(world.d) * r.height) / 2};
  return {middle.x - half.x, middle.y - half.y, half.x * 2, half.y * 2};
}

void Sprite::draw(Batch& batch, const Look& look) {
  const Picture* p = picture.get();
  if (!p || p->page < 0 || colour.a <= 0) return;
  Rect r = placeOf(*this, *p);
  const Affine& world = object().toWorld();
  Vec2 corner = world.point(r.min()), right = world.direction({r.width, 0}),
       up = world.direction({0, r.height});
  const Rect uv = pages::use(p->page).placed(p->uv);
  float u0 = uv.x, u1 = u0 + uv.width, v0 = uv.y, v1 = v0 + uv.height;
  if (flipX) std::swap(u0, u1);
  if (flipY) std::swap(v0, v1);

  Batch::Vertex v;
  v.anchor = look.feet;
  v.additive = glows ? 255 : 0;
  auto put = [&](Batch::Vertex* to, Vec2 at) {
    to[0] = to[1] = to[2] = to[3] = v;
    // Corners go counterclockwise from the lower left. Unless flipped, the lower ones take v1,
    // because uv has y down.
    to[0].at = at, to[0].uv = {u0, v1};
    to[1].at = at + right, to[1].uv = {u1, v1};
    to[2].at = at + right + up, to[2].uv = {u1, v0};
    to[3].at = at + up, to[3].uv = {u0, v0};
    // Lit like the ground below, so that there are no seams between the cells of a carpet.
    if (sortingLayer == SortingLayer::Environment)
      for (int i = 0; i < 4; ++i) to[i].anchor = to[i].at;
  };

  const bool rimAlone = look.rim.a > 0, shines = look.glow.a > 0 && !rimAlone;
  const Colour rim = rimAlone ? look.rim : outline;
  // The count must match the calls of put below: 4 for a rim alone, otherwise 1 for the body, 4
  // more for an outline and 1 more for a glow.
  Batch::Vertex* to = batch.add((rim.a > 0 ? 4 : 0) + !rimAlone + shines, *p, v);
  if (rim.a > 0) {  // its shape, moved to all sides
    v.colour = {255, 255, 255, toColour32(rim.withAlpha(rim.a * colour.a)).a};
    v.second = toColour32(rim.withAlpha(1));
    constexpr Vec2 sides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    const float width = rimAlone ? 1.5f * outlineWidth : outlineWidth;
    for (Vec2 side : sides) put(to, corner + side * width), to += 4;
  }
  if (rimAlone) return;
  v.colour = toColour32(colour);
  v.second = toColour32(look.flash.a > 0 ? mixed(flash, look.flash) : flash);
  v.darkest = glows ? 0 : look.darkest;
  put(to, corner);
  if (!shines) return;
  v.colour = toColour32(look.glow.withAlpha(look.glow.a * colour.a));
  v.second = toColour32(look.glow.withAlpha(0.12f));  // also brightens dark bodies
  v.additive = 120;  // tints light ones before they are overexposed
  v.darkest = 0;
  put(to + 4, corner);
}

// A sprite that lies on the ground and can only move. Once it is painted there, it costs nothing.
class PaintedSprite : public Sprite {
 public:
  // The 1 keeps a place version of 0 from meaning that the sprite cannot be painted.
  std::uint64_t paintVersion() const override { return object().placeVersion() + 1; }
  void draw(Batch& batch, const Look& look) override {
    if (look.asksForPaint()) Sprite::draw(batch, look);
  }
};

}  // namespace engine

COMPONENT(engine::PaintedSprite)
