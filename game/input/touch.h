#pragma once

#include <array>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

// Touch controls

// Four arrows. The finger can slide from one to another.
class MovementArrows : public engine::Component {
 public:
  static engine::Ref<MovementArrows> Instance;

  engine::Ref<engine::RectTransform> up, right, down, left;

  std::array<bool, 4> enters{};  // whether each arrow is pressed, in this order
  engine::Vec2 direction;        // -1, 0 or 1 on each axis

  void created() override;
  void Enter(int arrow) { enters.at(std::size_t(arrow)) = true; }
  void Exit(int arrow) { enters.at(std::size_t(arrow)) = false; }
  engine::Vec2 Direction();  // length 1, or zero
};

// The hero runs while this panel is pressed.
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

// A stick made of two pictures: the knob, and a ring as its grandparent.
class VirtualJoystick : public engine::Component, public engine::PointerListener {
 public:
  engine::Ref<engine::Image> joystickImage;
  float joystickRange = 100;
  float rangeMod = 1;
  engine::Ref<engine::RectTransform> axisObject, joystickObject;
  engine::Vec2 InputDirection;  // length 0 to 1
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

// An area where the stick moves to the finger.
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

// Only shows its object to players with a gamepad.
class ActiveIfGamepad : public engine::Component {
 public:
  bool deactive = false;  // shown to all others instead
  bool show = false;
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Label> text;
  float time = 0, time_delay = 0;

  void enabled() override;
  void physicsStep() override;

 private:
  void apply();
};
