#pragma once

#include "engine/ui/control.h"

// Does what a key or gamepad button of the player would do.
class ActionButton : public engine::Button {
 public:
  int player = 0;
  std::string action;  // as content/input.json names it

  bool pointerPressed(const engine::PointerEvent& event) override;
  void pointerReleased(const engine::PointerEvent& event) override;
  void disabled() override;
};
