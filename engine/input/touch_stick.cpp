#include "engine/input/touch_stick.h"

#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/rect_transform.h"

COMPONENT(engine::TouchStick, ring, knob, followsThumb, runsByTilt, radiusFactor, place)

namespace engine {

void TouchStick::enabled() { reposition(); }

void TouchStick::disabled() { release(); }

void TouchStick::reposition() {
  if (!ring) return;
  ring->anchorMin = ring->anchorMax = place / 100;
  ring->anchored = {ring->size.x * ring->pivot.x, ring->size.y * ring->pivot.y};
}

// A second touch changes nothing.
bool TouchStick::pointerPressed(const PointerEvent& event) {
  if (held_ || event.button != 0) return false;
  int finger = -1;
  for (const input::Touch& touch : input::touches())
    if (event.fromTouch && touch.began && touch.position == event.position) finger = touch.finger;
  take(finger, event.position);
  return true;
}

void TouchStick::take(int finger, Vec2 at) {
  finger_ = finger;
  held_ = true;
  if (followsThumb) ring->anchored += ring->fromScreen(at) - ring->rect().centre();
}

std::optional<Vec2> TouchStick::thumb() const {
  if (!held_) return {};
  if (finger_ < 0) return input::mouseHeld(0) ? std::optional(input::mouse()) : std::nullopt;
  for (const input::Touch& touch : input::touches())
    if (touch.finger == finger_ && !touch.ended) return touch.position;
  return {};
}

float TouchStick::radius() const { return ring->rect().width * 1.5f / std::max(1.f, radiusFactor); }

Vec2 TouchStick::tilt() const {
  std::optional<Vec2> at = thumb();
  if (!at) return {};
  Vec2 way = (ring->fromScreen(*at) - ring->rect().centre()) / radius();
  return way.length() > 1 ? way.unit() : way;
}

// The stick starts where the touch began, so that the hero keeps walking.
void TouchStick::takeOverHeldFinger() {
  for (const input::Touch& touch : input::touches()) {
    const std::optional<Vec2> at = touch.ended ? std::nullopt : pointer::lostPress(touch.finger);
    const Ref<SceneObject> under = at ? pointer::objectAt(*at) : nullptr;
    if (under && under->isBelow(object())) return take(touch.finger, *at);
  }
}

void TouchStick::frame() {
  if (!held_) takeOverHeldFinger();
  if (!held_) return;
  if (!thumb()) return release();
  if (knob) knob->anchored = tilt() * radius();
}

void TouchStick::release() {
  held_ = false;
  if (knob) knob->anchored = {};
  reposition();
}

}  // namespace engine
