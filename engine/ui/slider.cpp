/*
 * Two controls that hold a number and show it through the anchors of their handle. Pointer and
 * direction input goes through value, which calls setSilent and raises onChanged only if the
 * stored number is different afterwards. setSilent limits the number and calls place, so the
 * anchors follow it. Code that mirrors a number from elsewhere uses setSilent to avoid hearing its
 * own change.
 */
#include "engine/ui/slider.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"

COMPONENT(engine::Slider, least, most, wholeNumbers, step, fillRect, handleRect, onChanged, value_)
COMPONENT(engine::ScrollBar, vertical, handleRect, onChanged, value_, share_)

namespace engine {

namespace {

// Returns the position of a point along a control: 0 to 1, from the left or the bottom.
float shareAt(const Component& control, Vec2 screen, bool vertical) {
  // The control's object must have a RectTransform, as this is not checked.
  RectTransform& rect = *control.get<RectTransform>();
  Rect r = rect.rect();
  Vec2 at = rect.fromScreen(screen);
  return vertical ? inverseLerp(r.y, r.y + r.height, at.y) : inverseLerp(r.x, r.x + r.width, at.x);
}

}  // namespace

// --- Slider ---

void Slider::created() {
  Control::created();
  // Brings a preset number within the limits and places the handle, without an event.
  setSilent(value_);
}

float Slider::snapped(float v) const {
  // `least` may be greater than `most`, which makes the slider run backwards.
  v = std::clamp(v, std::min(least, most), std::max(least, most));
  return wholeNumbers ? std::nearbyint(v) : v;
}

void Slider::setSilent(float v) {
  value_ = snapped(v);
  place();
}

void Slider::value(float v) {
  float before = value_;
  setSilent(v);
  // Compared after snapping, so dragging within one whole step raises no further events.
  if (value_ != before) onChanged(value_);
}

void Slider::place() {
  float share = inverseLerp(least, most, value_);
  if (fillRect) fillRect->anchorMax.x = share;
  if (handleRect) handleRect->anchorMin.x = handleRect->anchorMax.x = share;
}

bool Slider::steered(Int2 direction) {
  if (direction.x == 0 || !isUsable()) return false;
  float by = (most - least) * step;
  // Whole numbers need a step of at least 1: a range of 0 to 3 with step 0.1 gives 0.3, which
  // would round to 0. copysign keeps the direction of a reversed range.
  if (wholeNumbers) by = std::copysign(std::max(1.f, std::round(std::abs(by))), by);
  value(value_ + by * float(direction.x));
  // Also true at the end of the range, so the selection does not jump to a neighbour there.
  return true;
}

void Slider::follow(const PointerEvent& event) {
  if (isUsable()) value(lerp(least, most, shareAt(*this, event.position, false)));
}

bool Slider::pointerPressed(const PointerEvent& event) {
  if (!Control::pointerPressed(event)) return false;
  follow(event);
  return true;
}
// Taking the drag keeps it from a scroll view further up.
bool Slider::dragBegan(const PointerEvent& event) { return event.button == 0; }
void Slider::dragged(const PointerEvent& event) { follow(event); }

// --- Scroll bar ---

void ScrollBar::created() {
  Control::created();
  place();
}

void ScrollBar::setSilent(float v) {
  value_ = std::clamp(v, 0.f, 1.f);
  place();
}
void ScrollBar::value(float v) {
  float before = value_;
  setSilent(v);
  if (value_ != before) onChanged(value_);
}
void ScrollBar::share(float s) {
  share_ = std::clamp(s, 0.08f, 1.f);  // so that the handle can always be grabbed
  place();
}

void ScrollBar::place() {
  if (!handleRect) return;
  // The handle travels only over the part it does not cover: value 0.5 and share 0.4 give 0.3 to
  // 0.7.
  float low = value_ * (1 - share_), high = low + share_;
  if (vertical)
    handleRect->anchorMin.y = low, handleRect->anchorMax.y = high;
  else
    handleRect->anchorMin.x = low, handleRect->anchorMax.x = high;
}

bool ScrollBar::steered(Int2 direction) {
  int way = vertical ? direction.y : direction.x;
  float before = value_;
  if (way != 0 && isUsable()) value(value_ + float(way) * 0.1f);
  // Unlike the slider, a bar at its end lets the direction move the selection on.
  return value_ != before;
}

// A press beside the handle moves its centre there.
bool ScrollBar::pointerPressed(const PointerEvent& event) {
  if (!Control::pointerPressed(event)) return false;
  float middle = value_ * (1 - share_) + share_ / 2;
  // Keeps the distance between pointer and centre, so a grabbed handle does not jump. With the
  // handle at 0.3 to 0.7, a press at 0.6 gives 0.1, while one at 0.9 is outside and resets it to
  // 0.
  grip_ = shareAt(*this, event.position, vertical) - middle;
  if (std::abs(grip_) > share_ / 2) grip_ = 0;
  follow(event);
  return true;
}
bool ScrollBar::dragBegan(const PointerEvent& event) { return event.button == 0; }
void ScrollBar::dragged(const PointerEvent& event) { follow(event); }

void ScrollBar::follow(const PointerEvent& event) {
  // A handle that fills the bar has no way to go, and the division below would be by zero.
  if (!isUsable() || share_ >= 1) return;
  float middle = shareAt(*this, event.position, vertical) - grip_;
  value((middle - share_ / 2) / (1 - share_));
}

}  // namespace engine
