#pragma once

#include <optional>

#include "engine/core/types/values.h"

namespace engine {

struct PointerEvent {
  Vec2 position, pressedAt, moved;  // pixels from the lower left corner of the screen
  int button = 0;                   // 0 left or touch, 1 right, 2 middle
  int clicks = 1;
  float wheel = 0;  // notches, away from the player
  bool fromTouch = false;
  Ref<SceneObject> target;  // the frontmost object under the pointer; for a drag, where it started
};

// A component that gets pointer events. An event moves up the hierarchy until a component handles
// it by returning true. The one that handled the press also gets the release, and the one that
// handled the start of a drag gets the rest of it, wherever the pointer is. A handled drag does not
// cause a click.
class PointerListener {
 public:
  virtual ~PointerListener() = default;
  virtual void pointerEntered(const PointerEvent&) {}  // only from a mouse
  virtual void pointerLeft(const PointerEvent&) {}
  virtual bool pointerPressed(const PointerEvent&) { return false; }
  virtual void pointerReleased(const PointerEvent&) {}
  virtual bool pointerClicked(const PointerEvent&) { return false; }
  virtual bool dragBegan(const PointerEvent&) { return false; }
  virtual void dragged(const PointerEvent&) {}
  virtual void dragEnded(const PointerEvent&) {}
  virtual bool dropped(const PointerEvent&) { return false; }  // a drag ended here
  virtual bool scrolled(const PointerEvent&) { return false; }
};

// A component that can let the pointer through to whatever is behind its object.
class PointerFilter {
 public:
  virtual ~PointerFilter() = default;
  virtual bool accepts(Vec2 screen) const = 0;
};

namespace pointer {
Ref<SceneObject> objectAt(Vec2 screen);  // the frontmost object that catches the pointer
bool isOverInterface();                  // any pointer; also true in the frame of a press
// Returns where a finger was put down that is still touching after the object it pressed has gone.
std::optional<Vec2> lostPress(int finger);
}  // namespace pointer

}  // namespace engine
