/*
 * Raises events beside the normal button behaviour. A press is reported only while usable, a
 * release always, so listeners must accept a release without a press.
 */
#include "game/ui/kit/held_button.h"

#include "engine/core/types/type.h"

COMPONENT(HeldButton, onPressed, onReleased)

bool HeldButton::pointerPressed(const engine::PointerEvent& event) {
  const bool taken = Button::pointerPressed(event);
  if (isUsable()) onPressed();
  return taken;
}

void HeldButton::pointerReleased(const engine::PointerEvent& event) {
  Button::pointerReleased(event);
  onReleased();
}
