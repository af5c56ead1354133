#pragma once

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

namespace engine {

// Shows a part of a larger content. Code may also move the content directly.
class ScrollView : public Component, public PointerListener {
 public:
  Ref<RectTransform> content, viewport;
  Ref<ScrollBar> bar, sideBar;  // hidden if everything fits
  bool vertical = true, horizontal = false, inertia = true;
  float wheelSpeed = 60;    // units per notch
  float selectionRoom = 0;  // margin around an element that the player selects
  Event<Vec2> onScrolled;

  Vec2 value() const;  // (1, 1) is the upper right; also valid while hidden
  void value(Vec2 v);
  void show(const RectTransform& item);  // scrolls as little as necessary
  // Returns the value at which the item is visible with this margin.
  Vec2 valueShowing(const RectTransform& item, float margin = 0) const;
  void glideTo(Vec2 value, float speed);  // `speed`: sizes of the content per real second

  void created() override;
  void lateFrame() override;
  bool pointerPressed(const PointerEvent&) override;
  bool dragBegan(const PointerEvent&) override;
  void dragged(const PointerEvent&) override;
  void dragEnded(const PointerEvent&) override;
  bool scrolled(const PointerEvent&) override;

 private:
  struct Room;
  Room room() const;
  Vec2 scrollNeeded(const RectTransform& item, float margin) const;
  void rest();
  void glide();
  void move(Vec2 offset);
  void readBar(float value);
  void readSideBar(float value);
  void followSelection();
  Vec2 speed_;  // units per second
  Vec2 goal_;   // target of glideTo
  float glideSpeed_ = 0;
  Vec2 lastValue_{-1, -1};
  Ref<SceneObject> lastSelected_;
  bool dragging_ = false;
};

}  // namespace engine
