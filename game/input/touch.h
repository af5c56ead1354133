#pragma once

#include <array>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

// Controls on the screen, for thumbs.

// Four arrows; the thumb slides from one to the next.
class MovementArrows : public engine::Component {
 public:
  static engine::Ref<MovementArrows> Instance;

  engine::Ref<engine::RectTransform> up, right, down, left;

  std::array<bool, 4> enters{};  // the arrows in this order that are pressed
  engine::Vec2 direction;        // whole numbers

  void created() override;
  void Enter(int arrow) { enters.at(std::size_t(arrow)) = true; }
  void Exit(int arrow) { enters.at(std::size_t(arrow)) = false; }
  engine::Vec2 Direction();  // of length 1, or none
};

// The hero runs while a thumb lies on it.
class RightPanel : public engine::Component, public engine::PointerListener {
 public:
  static engine::Ref<RightPanel> Instance;

  bool _runPressed = false;
  engine::Ref<engine::Image> image;

  bool isRunPressed() const { return _runPressed; }
  void created() override;
  void started() override;
  bool pointerPressed(const engine::PointerEvent&) override;
  void pointerReleased(const engine::PointerEvent&) override;
};

// A stick of two pictures: the knob, in the ring that is its parent's parent.
class VirtualJoystick : public engine::Component, public engine::PointerListener {
 public:
  engine::Ref<engine::Image> joystickImage;
  float joystickRange = 100;
  float rangeMod = 1;
  engine::Ref<engine::RectTransform> axisObject, joystickObject;
  engine::Vec2 InputDirection;  // as long as 1 at most
  bool touched = false;

  float _range() const { return joystickRange / rangeMod; }
  void ChangeRange(float value) { rangeMod = std::clamp(value, 0.f, 1.f); }
  void started() override;
  bool pointerPressed(const engine::PointerEvent&) override;
  bool dragBegan(const engine::PointerEvent&) override;
  void dragged(const engine::PointerEvent&) override;
  void pointerReleased(const engine::PointerEvent&) override;

 private:
  void show(bool on);
};

// Where its stick comes to the thumb.
class MoveVJ : public engine::Component, public engine::PointerListener {
 public:
  engine::Ref<VirtualJoystick> VJ;
  engine::Vec2 VJ_startPosition;
  engine::Ref<engine::RectTransform> VJ_RT, RT;

  void started() override;
  bool pointerPressed(const engine::PointerEvent&) override;
  bool dragBegan(const engine::PointerEvent&) override;
  void dragged(const engine::PointerEvent&) override;
  void pointerReleased(const engine::PointerEvent&) override;
};

// A hint that is shown to players with a gamepad, or to all others.
class ActiveIfGamepad : public engine::Component {
 public:
  bool deactive = false;  // to all others
  bool show = false;
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Label> text;
  float time = 0, time_delay = 0;

  void enabled() override;
  void physicsStep() override;

 private:
  void apply();
};
