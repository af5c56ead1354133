#pragma once

#include "engine/ui/control.h"

// Acts like a key or gamepad button of the player.
class ActionButton : public engine::Button {
 public:
  int player = 0;
  std::string action;  // name in content/input.json

  bool pointerPressed(const engine::PointerEvent& event) override;
  void pointerReleased(const engine::PointerEvent& event) override;
  void disabled() override;
};
