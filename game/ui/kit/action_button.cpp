/*
 * Turns presses on a button on the screen into a virtual button of the player's input. A press
 * counts only if the base button took it and is usable, while releasing or disabling always lets
 * go, so the action can't stay held.
 */
#include "game/ui/kit/action_button.h"

#include "engine/core/types/type.h"
#include "engine/input/devices.h"

COMPONENT(ActionButton, player, action)

bool ActionButton::pointerPressed(const engine::PointerEvent& event) {
  const bool taken = Button::pointerPressed(event);
  if (taken && isUsable()) engine::input::player(player).virtualButton(action, true);
  return taken;
}

void ActionButton::pointerReleased(const engine::PointerEvent& event) {
  Button::pointerReleased(event);
  engine::input::player(player).virtualButton(action, false);
}

// The button may disappear while it is pressed.
void ActionButton::disabled() {
  Button::disabled();
  engine::input::player(player).virtualButton(action, false);
}
