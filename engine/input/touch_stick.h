#pragma once

#include <optional>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

namespace engine {

// A stick on the screen, for a thumb. Its own rectangle is where the thumb may land; then it
// follows that thumb alone until it is lifted.
class TouchStick : public Component, public PointerListener {
 public:
  Ref<RectTransform> ring, knob;  // the knob lies in the ring
  bool followsThumb = true;       // the ring goes to where the thumb lands
  bool runsByTilt = false;        // a full tilt means running
  float radiusFactor = 3;         // the larger, the shorter the thumb's way to a full tilt
  Vec2 place;  // of the ring's lower left corner, percent of the parent's rectangle

  Vec2 tilt() const;  // as long as 1 at most
  bool isRunning() const { return runsByTilt && tilt().length() > 0.95f; }
  void reposition();  // brings the ring to its place, after a change of that too

  void enabled() override;
  void frame() override;
  void disabled() override;
  bool pointerPressed(const PointerEvent& event) override;

 private:
  std::optional<Vec2> thumb() const;
  float radius() const;
  void letGo();
  void take(int finger, Vec2 at);
  void takeLeftThumb();  // whose stick has gone with the last scene

  bool held_ = false;
  int finger_ = -1;  // -1: the mouse
};

}  // namespace engine
