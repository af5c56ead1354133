#pragma once

#include "engine/ui/control.h"

// A button that also reports when it is pressed and released.
class HeldButton : public engine::Button {
 public:
  engine::Event<> onPressed, onReleased;

  bool pointerPressed(const engine::PointerEvent& event) override;
  void pointerReleased(const engine::PointerEvent& event) override;
};
