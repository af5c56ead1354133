#pragma once

namespace engine {

// Hears of the mouse on the colliders of its object. The collider nearest to the camera takes the
// mouse; the interface above hides them all.
class ColliderListener {
 public:
  ColliderListener() { ++count; }
  ColliderListener(const ColliderListener&) = delete;
  virtual ~ColliderListener() { --count; }

  virtual void mouseOver() {}  // in every frame
  virtual void mouseLeft() {}
  // The left button. Held: in every frame from the press on, also when the mouse has gone
  // elsewhere.
  virtual void mousePressed() {}
  virtual void mouseHeld() {}
  virtual void mouseReleased() {}

 private:
  friend struct Pointing;
  static inline int count = 0;
};

}  // namespace engine
