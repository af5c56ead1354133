#pragma once

namespace engine {

// Gets mouse events for the colliders of its object. Only the collider nearest to the camera gets
// them, and none does while the interface is in the way.
class ColliderListener {
 public:
  ColliderListener() { ++count; }
  ColliderListener(const ColliderListener&) = delete;
  virtual ~ColliderListener() { --count; }

  virtual void mouseOver() {}  // every frame
  virtual void mouseLeft() {}
  // For the left button. `mouseHeld` is called every frame, even if the mouse has moved away.
  virtual void mousePressed() {}
  virtual void mouseHeld() {}
  virtual void mouseReleased() {}

 private:
  friend struct Pointing;
  static inline int count = 0;
};

}  // namespace engine
