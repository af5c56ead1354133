/*
 * Scrolls a content rectangle within a viewport by changing the content's `anchored`. room
 * measures both in the same coordinates; value translates between that position and 0 to 1, and
 * move shifts the content by an offset within its limits. Drags, wheel, bars, gliding and the
 * selection all end in one of these two. Most of them call rest first, so that an earlier movement
 * does not work against the new one. lateFrame advances gliding and inertia, then brings the bars
 * up to date and reports a changed value.
 */
#include "engine/ui/scroll_view.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/slider.h"

COMPONENT(engine::ScrollView, content, viewport, bar, sideBar, vertical, horizontal, inertia,
          wheelSpeed, selectionRoom, onScrolled)

namespace engine {

// The content, in coordinates of the viewport.
struct ScrollView::Room {
  Rect view, content;
  Vec2 hidden;  // size of the content that does not fit
};

ScrollView::Room ScrollView::room() const {
  Room r;
  // Everything stays zero here, so callers see nothing hidden and have nothing to scroll.
  if (!content || !viewport) return r;
  r.view = viewport->rect();
  // localPosition is relative to the content's parent, so the result is only in viewport
  // coordinates if the viewport is that parent.
  Vec2 middle = content->object().localPosition(), scale = content->object().localScale();
  Rect c = content->rect();
  r.content = {middle.x + c.x * scale.x, middle.y + c.y * scale.y, c.width * scale.x,
               c.height * scale.y};
  r.hidden = {std::max(0.f, r.content.width - r.view.width),
              std::max(0.f, r.content.height - r.view.height)};
  return r;
}

void ScrollView::created() {
  if (!viewport) viewport = get<RectTransform>();
  if (bar) bar->onChanged.add(this, &ScrollView::readBar);
  if (sideBar) sideBar->onChanged.add(this, &ScrollView::readSideBar);
}

Vec2 ScrollView::value() const {
  Room r = room();
  Vec2 v{1, 1};
  if (r.hidden.x > 0) v.x = (r.view.x - r.content.x) / r.hidden.x;
  // With the view at 0 and 300 units hidden, content at -300 gives 1 and shows its upper end, and
  // content at -100 gives 0.33.
  if (r.hidden.y > 0) v.y = (r.view.y - r.content.y) / r.hidden.y;
  return {std::clamp(v.x, 0.f, 1.f), std::clamp(v.y, 0.f, 1.f)};
}

void ScrollView::rest() {
  speed_ = {};
  glideSpeed_ = 0;
}

void ScrollView::value(Vec2 v) {
  Room r = room();
  // This also ends a glide, which is why glide has to restore its speed after calling this method.
  rest();
  Vec2 target{r.view.x - r.hidden.x * std::clamp(v.x, 0.f, 1.f),
              r.view.y - r.hidden.y * std::clamp(v.y, 0.f, 1.f)};
  if (r.hidden.x <= 0) target.x = r.content.x;
  // Content that fits is aligned with the upper edge, while horizontally it stays where it is.
  if (r.hidden.y <= 0) target.y = r.view.y + r.view.height - r.content.height;
  if (content) content->anchored += target - r.content.min();
}

// Stops at the content's edges.
void ScrollView::move(Vec2 offset) {
  Room r = room();
  if (!content) return;
  if (!horizontal) offset.x = 0;
  if (!vertical) offset.y = 0;
  auto limited = [](float offset, float low, float view, float hidden) {
    // With the view at 0, 300 hidden and the content at -100, offsets from -200 to 100 are
    // allowed. Including 0 in the range keeps it valid if the content is already past an edge; it
    // can then only move back.
    return std::clamp(offset, std::min(0.f, view - hidden - low), std::max(0.f, view - low));
  };
  Vec2 possible{limited(offset.x, r.content.x, r.view.x, r.hidden.x),
                limited(offset.y, r.content.y, r.view.y, r.hidden.y)};
  if (r.hidden.x <= 0) possible.x = 0;
  if (r.hidden.y <= 0) possible.y = 0;
  // A movement that was cut short has reached an edge, so inertia must not keep pushing there.
  if (possible.x != offset.x) speed_.x = 0;
  if (possible.y != offset.y) speed_.y = 0;
  content->anchored += possible;
}

// Returns how far the content must move to show the item, in coordinates of the viewport.
Vec2 ScrollView::scrollNeeded(const RectTransform& item, float margin) const {
  Rect seen = viewport->onScreen(), wanted = item.onScreen();
  auto missing = [margin](float low, float size, float from, float room, float unit) {
    // Positions are in pixels but the margin is in units, so it is scaled here and the result is
    // scaled back at the end.
    from += margin * unit;
    room -= 2 * margin * unit;
    float above = low + size - from - room, below = from - low;
    // An item below the view moves the content up, and one above moves it down. The limit low -
    // from keeps the lower edge of an item that is taller than the view from leaving it.
    float way = below > 0 ? below : above > 0 ? -std::min(above, low - from) : 0.f;
    return way / std::max(0.01f, unit);
  };
  Vec2 units = viewport->object().worldScale();
  return {missing(wanted.x, wanted.width, seen.x, seen.width, units.x),
          missing(wanted.y, wanted.height, seen.y, seen.height, units.y)};
}

void ScrollView::show(const RectTransform& item) {
  if (!viewport) return;
  rest();
  move(scrollNeeded(item, 0));
}

Vec2 ScrollView::valueShowing(const RectTransform& item, float margin) const {
  Vec2 v = value();
  if (!viewport) return v;
  Room r = room();
  Vec2 way = scrollNeeded(item, margin);
  // Moving the content up or right lowers the value: a way of 60 with 300 hidden takes off 0.2.
  if (r.hidden.x > 0) v.x -= way.x / r.hidden.x;
  if (r.hidden.y > 0) v.y -= way.y / r.hidden.y;
  return {std::clamp(v.x, 0.f, 1.f), std::clamp(v.y, 0.f, 1.f)};
}

void ScrollView::glideTo(Vec2 value, float speed) {
  rest();
  goal_ = {std::clamp(value.x, 0.f, 1.f), std::clamp(value.y, 0.f, 1.f)};
  // Only stores the goal. lateFrame takes the steps, and a speed of 0 or less starts none.
  glideSpeed_ = speed;
}

void ScrollView::glide() {
  constexpr float nearEnough = 0.1f;
  Room r = room();
  Vec2 way = goal_ - value();
  // value reports 1 on an axis that fits, whatever the goal is. Without this the glide might never
  // count as finished.
  if (r.hidden.x <= 0) way.x = 0;
  if (r.hidden.y <= 0) way.y = 0;
  float speed = glideSpeed_, step = speed * time::unscaledDelta();
  // Jumps the last tenth. value has called rest by then, so glideSpeed_ stays 0 and the glide is
  // over.
  if (std::abs(way.x) <= nearEnough && std::abs(way.y) <= nearEnough) return value(goal_);
  value(value() + Vec2{std::clamp(way.x, -step, step), std::clamp(way.y, -step, step)});
  glideSpeed_ = speed;
}

void ScrollView::readBar(float v) { value({value().x, v}); }
void ScrollView::readSideBar(float v) { value({v, value().y}); }

// Players who use keys or a gamepad must see what is selected.
void ScrollView::followSelection() {
  if (glideSpeed_ > 0) return;  // it probably leads to the selection
  Ref<SceneObject> selected = selection::get();
  // Reacts only to a new selection, so players can scroll away from it afterwards.
  if (selected == lastSelected_) return;
  lastSelected_ = selected;
  if (!selected || !selection::isShown() || !content || !selected->isBelow(content->object()))
    return;
  Ref<RectTransform> item = selected->get<RectTransform>();
  if (!item || !viewport) return;
  rest();
  move(scrollNeeded(*item, selectionRoom));
}

void ScrollView::lateFrame() {
  if (glideSpeed_ > 0) glide();
  followSelection();
  float delta = time::unscaledDelta();
  if (!dragging_ && speed_.squaredLength() > 1) {
    move(speed_ * delta);
    // The exponential makes the slowdown independent of the frame rate: about 37% of the speed is
    // left after 0.2 seconds.
    speed_ *= std::exp(-5 * delta);
  }
  Room r = room();
  // If the content has become shorter, scrolls back to it.
  float gap = r.hidden.y > 0 ? r.content.y - r.view.y
                             : r.content.y + r.content.height - r.view.y - r.view.height;
  // Not a no-op: reading limits the value to 0 to 1, and setting it puts the content back at the
  // edge.
  if (vertical && !dragging_ && gap > 0.5f) value(value());
  auto show = [](const Ref<ScrollBar>& b, float value, float view, float hidden) {
    if (!b) return;
    b->object().setActive(hidden > 0.5f);
    // A view of 200 with 300 hidden gives a handle of 0.4.
    b->share(view / std::max(1.f, view + hidden));
    // Setting it silently keeps the bar from calling readBar, which would stop the current
    // movement.
    b->setSilent(value);
  };
  Vec2 now = value();
  show(bar, now.y, r.view.height, r.hidden.y);
  show(sideBar, now.x, r.view.width, r.hidden.x);
  // lastValue_ is stored before the listeners run. It starts outside the valid range, so the first
  // call always reports.
  if (!(now == lastValue_)) onScrolled(lastValue_ = now);
}

// Stops any movement.
bool ScrollView::pointerPressed(const PointerEvent&) {
  rest();
  return false;
}

bool ScrollView::dragBegan(const PointerEvent& event) {
  Room r = room();
  // Refusing a drag when nothing can move lets it go on to a scroll view further up.
  bool moves = (vertical && r.hidden.y > 0) || (horizontal && r.hidden.x > 0);
  dragging_ = event.button == 0 && moves;
  return dragging_;
}

void ScrollView::dragged(const PointerEvent& event) {
  Vec2 scale = object().worldScale();
  Vec2 way{event.moved.x / std::max(0.01f, scale.x), event.moved.y / std::max(0.01f, scale.y)};
  float delta = std::max(0.001f, time::unscaledDelta());
  // Blends in 40% of the newest speed, so one uneven frame does not decide the throw. A steady
  // 1000 gives 400, 640, 784 and so on.
  speed_ = lerp(speed_, way / delta, 0.4f);
  move(way);
}

void ScrollView::dragEnded(const PointerEvent&) {
  dragging_ = false;
  if (!inertia) speed_ = {};
}

bool ScrollView::scrolled(const PointerEvent& event) {
  Room r = room();
  // The wheel scrolls sideways only if there is nothing to scroll vertically.
  bool sideways = !vertical || r.hidden.y <= 0;
  if (sideways && (!horizontal || r.hidden.x <= 0)) return false;
  rest();
  float way = -event.wheel * wheelSpeed;
  move(sideways ? Vec2{way, 0} : Vec2{0, way});
  return true;
}

}  // namespace engine
