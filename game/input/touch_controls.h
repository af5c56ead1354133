#pragma once

#include <array>

#include "engine/core/component.h"
#include "engine/ui/pointer.h"

// Four arrows on the screen; the thumb slides from one to the next.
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

// Runs while a thumb lies on it.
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
