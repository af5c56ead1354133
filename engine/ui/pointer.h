#pragma once

#include <optional>

#include "engine/core/types/values.h"

namespace engine {

struct PointerEvent {
  Vec2 position, pressedAt, moved;  // pixels of the screen from the lower left
  int button = 0;                   // 0 left or touch, 1 right, 2 middle
  int clicks = 1;
  float wheel = 0;  // notches, away from the player
  bool fromTouch = false;
  Ref<SceneObject> target;  // the foremost object under it; of a drag, where it began
};

// A component that hears of the pointer. Events climb to the first parent that handles them: true.
// Whoever handles the press hears of the release, and whoever handles the start of a drag hears of
// the rest, wherever the pointer is by then. A drag that somebody handles is no click.
class PointerListener {
 public:
  virtual ~PointerListener() = default;
  virtual void pointerEntered(const PointerEvent&) {}  // from a mouse only
  virtual void pointerLeft(const PointerEvent&) {}
  virtual bool pointerPressed(const PointerEvent&) { return false; }
  virtual void pointerReleased(const PointerEvent&) {}
  virtual bool pointerClicked(const PointerEvent&) { return false; }
  virtual bool dragBegan(const PointerEvent&) { return false; }
  virtual void dragged(const PointerEvent&) {}
  virtual void dragEnded(const PointerEvent&) {}
  virtual bool dropped(const PointerEvent&) { return false; }  // a drag ended over it
  virtual bool scrolled(const PointerEvent&) { return false; }
};

// A component that can let the pointer through, to whatever lies below its object.
class PointerFilter {
 public:
  virtual ~PointerFilter() = default;
  virtual bool accepts(Vec2 screen) const = 0;
};

namespace pointer {
Ref<SceneObject> objectAt(Vec2 screen);  // the foremost part of the interface that catches it
bool isOverInterface();                  // any pointer, also in the frame of the press
// Where a finger landed that is still down, although what it pressed is gone.
std::optional<Vec2> lostPress(int finger);
}  // namespace pointer

}  // namespace engine
