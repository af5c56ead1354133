#pragma once

#include <optional>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

namespace engine {

// A stick on the screen. The first touch that starts in its rectangle controls it until it ends.
class TouchStick : public Component, public PointerListener {
 public:
  Ref<RectTransform> ring, knob;  // the knob is inside the ring
  bool followsThumb = true;       // the ring moves to where the touch starts
  bool runsByTilt = false;        // tilting it fully means running
  float radiusFactor = 3;         // higher: the thumb needs to move less
  Vec2 place;                     // lower left corner of the ring, in percent of the parent's size

  Vec2 tilt() const;  // length 0 to 1
  bool isRunning() const { return runsByTilt && tilt().length() > 0.95f; }
  void reposition();  // moves the ring to `place`, also after that has changed

  void enabled() override;
  void frame() override;
  void disabled() override;
  bool pointerPressed(const PointerEvent& event) override;

 private:
  std::optional<Vec2> thumb() const;
  float radius() const;
  void release();
  void take(int finger, Vec2 at);
  void takeOverHeldFinger();  // takes over a touch from the last scene's stick

  bool held_ = false;
  int finger_ = -1;  // -1: the mouse
};

}  // namespace engine
