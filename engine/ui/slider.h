#pragma once

#include "engine/ui/control.h"

namespace engine {

class Slider : public Control {
 public:
  float least = 0, most = 1;
  bool wholeNumbers = false;
  float step = 0.1f;  // for one press of an arrow key, as a share of the range
  Ref<RectTransform> fillRect, handleRect;
  Event<float> onChanged;

  float value() const { return value_; }
  void value(float v);  // raises onChanged if it changes
  void setSilent(float v);
  bool steered(Int2 direction) override;
  bool pointerPressed(const PointerEvent&) override;
  bool dragBegan(const PointerEvent&) override;
  void dragged(const PointerEvent&) override;
  void created() override;

 private:
  void follow(const PointerEvent&);
  void place();
  float snapped(float v) const;
  float value_ = 0;
};

class ScrollBar : public Control {
 public:
  bool vertical = true;
  Ref<RectTransform> handleRect;
  Event<float> onChanged;

  float value() const { return value_; }  // 1: top or right
  void value(float v);
  void setSilent(float v);
  float share() const { return share_; }  // visible part of the content
  void share(float s);
  bool steered(Int2 direction) override;
  bool pointerPressed(const PointerEvent&) override;
  bool dragBegan(const PointerEvent&) override;
  void dragged(const PointerEvent&) override;
  void created() override;

 private:
  void follow(const PointerEvent&);
  void place();
  float value_ = 1, share_ = 1;
  float grip_ = 0;  // where the handle is held, relative to its centre
};

}  // namespace engine
