/*
 * Walks the objects of the interface and paints them. Enabled canvases register themselves in
 * Interface::canvases; walkAll() sorts them and starts a walk at each one, which goes down the
 * scene depth first and calls a visitor for parents before their children. A Node carries what is
 * inherited, such as transform, clip and alpha, so a visitor needn't look at the parents. Drawing
 * uses paint() as the visitor, once for canvases on the screen and per camera for those in the
 * world.
 */
#include "engine/ui/tree.h"

#include "engine/core/profile_scope.h"
#include "engine/core/types/type.h"
#include "engine/platform/window.h"
#include "engine/render/batch.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/scene/frame_steps.h"
#include "engine/ui/text/label.h"

COMPONENT(engine::Canvas, space, order, referenceHeight, referenceWidth)
COMPONENT(engine::CanvasGroup, alpha, interactable, blocksPointer)
COMPONENT(engine::Mask, margin)
COMPONENT(engine::Backdrop, blur)

namespace engine {

std::vector<Canvas*> Interface::canvases;

// The list holds plain pointers, so disabled() must run before a canvas is destroyed.
void Canvas::enabled() { Interface::canvases.push_back(this); }
void Canvas::disabled() { std::erase(Interface::canvases, this); }

float Canvas::scale() const {
  Vec2 screen = window::size();
  // The smaller ratio lets the whole reference area fit: for 1920 by 1080, a window of 2560 by
  // 1080 gives min(1, 1.33) = 1. The lower bound keeps the scale above zero for a window without
  // size.
  return std::max(0.01f, std::min(screen.y / referenceHeight, screen.x / referenceWidth));
}

namespace {

using Node = Interface::Node;

bool isOn(const Component* c) { return c && c->isEnabled(); }

void apply(Node& node, const CanvasGroup* group) {
  if (!isOn(group)) return;
  // Groups add up on the way down: two with an alpha of 0.5 give 0.25, and nothing below a group
  // that isn't interactable can become usable again.
  node.alpha *= group->alpha;
  node.usable &= group->interactable;
  node.blocksPointer &= group->blocksPointer;
}

// Gives the upright rectangle around a transformed one. A box of 100 by 20 turned by 45 degrees
// becomes about 85 by 85.
Rect bounds(const Affine& to, const Rect& r) {
  Vec2 middle = to.point(r.centre());
  Vec2 half{(std::abs(to.a) * r.width + std::abs(to.c) * r.height) / 2,
            (std::abs(to.b) * r.width + std::abs(to.d) * r.height) / 2};
  return {middle.x - half.x, middle.y - half.y, half.x * 2, half.y * 2};
}

Rect common(const Rect& a, const Rect& b) {
  Vec2 low{std::max(a.x, b.x), std::max(a.y, b.y)};
  Vec2 high{std::min(a.x + a.width, b.x + b.width), std::min(a.y + a.height, b.y + b.height)};
  // Rectangles that don't overlap give a size of zero, never a negative one; walk() then skips the
  // children.
  return {low.x, low.y, std::max(0.f, high.x - low.x), std::max(0.f, high.y - low.y)};
}

// Applies the node's own components.
void enter(Node& node) {
  // Must run before walk() gets the node, since the children copy its alpha and flags.
  if (!node.rect) return;
  const Interface::Parts& parts = Interface::parts(*node.rect);
  apply(node, parts.group);
  if (isOn(parts.control)) node.alpha *= Interface::fadeOf(*parts.control);
}

void walk(const Node& node, const Interface::Visit& visit) {
  // Comes before the mask and the control's shift, which therefore affect the children but not the
  // node itself.
  visit(node);
  std::optional<Rect> clip = node.clip;
  if (const Mask* mask = node.rect ? Interface::parts(*node.rect).mask : nullptr; isOn(mask)) {
    const Vec2 margin{mask->margin, mask->margin};
    // Clips are upright rectangles, so a turned mask shows everything within its bounds.
    Rect own =
        bounds(node.toBatch, Rect::between(node.place.min() - margin, node.place.max() + margin));
    clip = clip ? common(*clip, own) : own;
    if (clip->width <= 0 || clip->height <= 0) return;
  }
  Affine toBatch = node.toBatch;
  if (const Control* c = node.rect ? Interface::parts(*node.rect).control : nullptr)
    toBatch.shift += toBatch.direction(Interface::shiftOf(*c));
  for (const SceneObject* child : node.object->children()) {
    if (!child->isActive() || child->isIsolated()) continue;
    const RectTransform* rect = Interface::rectOf(*child);
    if (rect && isOn(Interface::parts(*rect).canvas)) continue;  // drawn separately
    // The copy passes on alpha and flags. A child without a rectangle also keeps its parent's
    // place, in which its own children are then laid out.
    Node next = node;
    next.object = child;
    next.rect = rect;
    next.clip = clip;
    Vec2 at =
        rect ? Interface::placeIn(*rect, node.place, next.place) : Vec2(child->localPosition());
    next.toBatch = toBatch * Affine::make(at, child->localAngle(), child->localScale());
    enter(next);
    walk(next, visit);
  }
}

bool isBefore(const Canvas* a, const Canvas* b) {
  // The id decides between equal orders; std::sort alone might arrange them differently from one
  // frame to the next.
  return std::pair(a->order, a->id()) < std::pair(b->order, b->id());
}

void walkAll(bool onScreen, const Interface::Visit& visit) {
  // Sorting a copy leaves the list as it is, and a canvas enabled during a visit can't disturb the
  // loop.
  std::vector<Canvas*> all = Interface::canvases;
  std::sort(all.begin(), all.end(), isBefore);
  for (const Canvas* canvas : all) {
    const SceneObject& object = canvas->object();
    const RectTransform* rect = Interface::rectOf(object);
    if (!rect || object.isIsolated() || Interface::isOnScreen(object) != onScreen) continue;
    Node root{&object, rect, rect->rect(), object.toWorld()};
    // A canvas inside another one is skipped by the outer walk, so the groups above it are
    // collected here. Its own group is left to enter(), or it would count twice.
    for (const SceneObject* o = object.parent().get(); o; o = o->parent().get())
      if (const RectTransform* outer = Interface::rectOf(*o))
        apply(root, Interface::parts(*outer).group);
    enter(root);
    walk(root, visit);
  }
}

}  // namespace

void Interface::walkScreen(const Visit& visit) { walkAll(true, visit); }
void Interface::walkWorld(const Visit& visit) { walkAll(false, visit); }

const RectTransform* Interface::rectOf(const SceneObject& object) {
  return RectTransform::of(object);
}

Vec2 Interface::placeIn(const RectTransform& rect, const Rect& outer, Rect& own) {
  Vec2 stretched = rect.anchorMax - rect.anchorMin;
  Vec2 size = rect.size + Vec2(stretched.x * outer.width, stretched.y * outer.height);
  // Relative to the pivot, whose position is the returned value. Anchors from 0 to 1 across a
  // width of 400 with a size of -20 give 380; a pivot of 0.5 then puts the left edge at -190.
  own = {-rect.pivot.x * size.x, -rect.pivot.y * size.y, size.x, size.y};
  return rect.anchorPoint(outer) + rect.anchored;
}

const RectTransform* Interface::rootOf(const SceneObject& object) {
  const RectTransform* root = nullptr;
  // Continues to the top, past objects without a rectangle, so that the outermost one is found.
  // Returns null if there is none.
  for (const SceneObject* o = &object; o; o = o->parent().get())
    if (const RectTransform* rect = rectOf(*o)) root = rect;
  return root;
}

bool Interface::isOnScreen(const SceneObject& object) {
  const RectTransform* root = rootOf(object);
  return root && root->isScreen();
}

// Follows the same rule as Node::usable, but climbs from a single object and so needs no walk.
bool Interface::isUsable(const SceneObject& object) {
  for (const SceneObject* o = &object; o; o = o->parent().get())
    if (const RectTransform* rect = rectOf(*o))
      if (const CanvasGroup* group = parts(*rect).group; isOn(group) && !group->interactable)
        return false;
  return true;
}

void Interface::paint(const Node& node, Batch& batch, float pixel) {
  if (!node.rect || node.alpha <= 0) return;
  for (const Graphic* graphic : parts(*node.rect).graphics) {
    if (!isOn(graphic)) continue;
    // Set again for each graphic, so that nothing carries over from the one before.
    batch.clip(node.clip);
    batch.alpha(node.alpha);
    batch.material(graphic->material.get());
    const Colour& tint = graphic->tint;
    // A tint brighter than 1 turns into a white overlay: with 1.4 as its highest channel, the
    // overlay's alpha is 0.4. Up to 1 there is none.
    batch.overlay({1, 1, 1, std::clamp(std::max({tint.r, tint.g, tint.b}) - 1, 0.f, 1.f)});
    Painter painter{batch, node.toBatch, node.place, pixel};
    guarded("painting", graphic, [&] { graphic->paint(painter); });
  }
}

void steps::drawInterface(Batch& batch) {
  const ProfileScope effort(ProfileScope::Interface);
  Interface::walkScreen([&](const Node& node) { Interface::paint(node, batch, 1); });
  Interface::drawDebugGui(batch);
}

void steps::drawInWorld(const CameraView& camera, Batch& batch) {
  // World units per pixel of the screen: a view 10 units high on 1000 pixels gives 0.01. The lower
  // bound avoids a division by zero.
  float pixel = camera.seen().height / std::max(1.f, camera.onScreen().height);
  Interface::walkWorld([&](const Node& node) {
    // Each node is judged by its own layer, so children can be painted even if their parent isn't.
    if (camera.layers.has(node.object->layer)) Interface::paint(node, batch, pixel);
  });
}

}  // namespace engine
