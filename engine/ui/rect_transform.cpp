/*
 * Computes places and sizes of interface rectangles on demand from anchors, pivot, anchored and
 * size. realSize asks the nearest rectangle further up whenever the anchors stretch, so a change
 * in a parent needs no update here. rect builds on realSize, and the functions for corners and
 * hits combine rect with the conversion between local and screen coordinates. The object holds a
 * plain pointer to its rectangle, which attached sets and the destructor takes back.
 */
#include "engine/ui/rect_transform.h"

#include "engine/core/types/type.h"
#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer.h"
#include "engine/ui/tree.h"

COMPONENT(engine::RectTransform, anchorMin, anchorMax, pivot, anchored, size, realWidth, realHeight)

namespace engine {

namespace {

Vec2 times(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }

}  // namespace

RectTransform::~RectTransform() {
  // Another RectTransform may have registered itself since, and its pointer must stay.
  if (object().rect_ == this) object().rect_ = nullptr;
}

void RectTransform::attached() { object().rect_ = this; }

const RectTransform::Parts& RectTransform::parts() const {
  std::span<Component* const> all = object().components();
  int last = all.empty() ? 0 : all.back()->id();
  // Count and last id form the key of the cache. Replacing the last component by one with a
  // different id is noticed although the count is the same.
  if (parts_.count == all.size() && parts_.last == last) return parts_;
  // Starts from empty Parts, or pointers to removed components would remain and filters would grow
  // with each lookup.
  parts_ = {.count = all.size(), .last = last};
  std::size_t graphics = 0;
  for (Component* c : all) {
    // The casts do not exclude each other, so one component can fill several places. Of several
    // canvases, groups and so on the last one counts, while of the graphics the first three do.
    if (auto* p = dynamic_cast<Canvas*>(c)) parts_.canvas = p;
    if (auto* p = dynamic_cast<CanvasGroup*>(c)) parts_.group = p;
    if (auto* p = dynamic_cast<Control*>(c)) parts_.control = p;
    if (auto* p = dynamic_cast<Mask*>(c)) parts_.mask = p;
    if (auto* p = dynamic_cast<LayoutGroup*>(c)) parts_.layout = p;
    if (auto* p = dynamic_cast<LayoutElement*>(c)) parts_.element = p;
    if (auto* p = dynamic_cast<FitContent*>(c)) parts_.fit = p;
    if (auto* p = dynamic_cast<PointerFilter*>(c)) parts_.filters.push_back(p);
    if (auto* p = dynamic_cast<Graphic*>(c); p && graphics < parts_.graphics.size())
      parts_.graphics[graphics++] = p;
  }
  return parts_;
}

const RectTransform* RectTransform::of(const SceneObject& object) { return object.rect_; }

const RectTransform* RectTransform::around(const SceneObject* parent) {
  for (const SceneObject* o = parent; o; o = o->parent_)
    if (o->rect_) return o->rect_;
  return nullptr;
}

bool RectTransform::isScreen() const {
  if (object().isTemplate()) return false;
  const Canvas* canvas = parts().canvas;
  return canvas && canvas->space == Canvas::Space::Screen && !around(object().parent_);
}

Vec2 RectTransform::realSize() const {
  if (isScreen()) return Vec2(window::size()) / parts().canvas->scale();
  Vec2 stretched = anchorMax - anchorMin;
  // Without stretching the parent does not matter, which ends the recursion early. Otherwise size
  // is a difference: anchors 0 and 1 with size -30 in a parent of 200 give 170.
  if (stretched.x == 0 && stretched.y == 0) return size;
  const RectTransform* outer = around(object().parent_);
  return outer ? size + times(stretched, outer->realSize()) : size;
}

Rect RectTransform::rect() const {
  Vec2 s = realSize();
  return {-pivot.x * s.x, -pivot.y * s.y, s.x, s.y};
}

Vec2 RectTransform::anchorPoint(const Rect& outer) const {
  // The reference point lies between the anchors in proportion to the pivot: anchors 0.2 and 0.6
  // with pivot 0.5 give 0.4 of the parent.
  Vec2 share = anchorMin + times(anchorMax - anchorMin, pivot);
  return outer.min() + times(share, outer.size());
}

Vec2 RectTransform::place() const {
  if (const RectTransform* outer = around(object().parent_))
    return anchorPoint(outer->rect()) + anchored;
  // A screen canvas gets its pivot at the same share of the window, which puts its lower left
  // corner at the origin. Other roots keep their own position.
  return isScreen() ? times(pivot, window::size()) : Vec2(object().localPosition_);
}

void RectTransform::moveTo(Vec2 place, const SceneObject* parent) {
  // The inverse of place, for a parent that need not be the current one. Without a rectangle
  // above, nothing changes.
  if (const RectTransform* outer = around(parent)) anchored = place - anchorPoint(outer->rect());
}

std::array<Vec2, 4> RectTransform::corners() const {
  Rect r = rect();
  return {toScreen(r.min()), toScreen({r.x, r.y + r.height}), toScreen(r.max()),
          toScreen({r.x + r.width, r.y})};
}

Rect RectTransform::onScreen() const {
  std::array<Vec2, 4> all = corners();
  Vec2 low = all[0], high = all[0];
  // Rotation or negative scale can make any corner the lowest, so all four are compared.
  for (Vec2 c : all) {
    low = {std::min(low.x, c.x), std::min(low.y, c.y)};
    high = {std::max(high.x, c.x), std::max(high.y, c.y)};
  }
  return Rect::between(low, high);
}

Vec2 RectTransform::toScreen(Vec2 own) const {
  Vec2 at = object().toWorld().point(own);
  if (Interface::isOnScreen(object())) return at;
  Ref<CameraView> camera = CameraView::main();
  return camera ? camera->toScreen(at) : at;
}

Vec2 RectTransform::fromScreen(Vec2 screen) const {
  if (!Interface::isOnScreen(object()))
    if (Ref<CameraView> camera = CameraView::main()) screen = camera->toWorld(screen);
  return object().toWorld().inverse().point(screen);
}

// Tested in local coordinates, so a rotated rectangle is hit by its real shape and not by its
// bounding box.
bool RectTransform::contains(Vec2 screen) const { return rect().contains(fromScreen(screen)); }

void RectTransform::stretch(float left, float bottom, float right, float top) {
  anchorMin = {0, 0};
  anchorMax = {1, 1};
  size = {-left - right, -bottom - top};
  anchored = {left - (left + right) * pivot.x, bottom - (bottom + top) * pivot.y};
}

// Adding the difference works with any anchors: with size.x -40 and a real width of 160, asking
// for 200 gives size.x 0.
void RectTransform::realWidth(float width) { size.x += width - realSize().x; }
void RectTransform::realHeight(float height) { size.y += height - realSize().y; }

void RectTransform::fromUpperLeft(Vec2 place) {
  anchorMin = anchorMax = {0, 1};
  // Uses the current size, which therefore has to be set before. For place (10, 20), size (100,
  // 50) and a centred pivot, anchored becomes (60, -45).
  anchored = {place.x + size.x * pivot.x, -place.y - size.y * (1 - pivot.y)};
}

}  // namespace engine
