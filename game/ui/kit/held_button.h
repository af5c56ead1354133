#pragma once

#include "engine/ui/control.h"

// A button that also tells when it goes down and up.
class HeldButton : public engine::Button {
 public:
  engine::Event<> onPressed, onReleased;

  bool pointerPressed(const engine::PointerEvent& event) override;
  void pointerReleased(const engine::PointerEvent& event) override;
};
