/*
 * Creates the page on the first toggle, then shows and hides that same window, stopping time
 * whenever it opens.
 */
#include "game/sandbox/page_switch.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "game/ui/kit/window.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(PageSwitch, key, padButton, opener, page, Toggle)

void PageSwitch::started() {
  if (opener) opener->onClick.add(this, &PageSwitch::Toggle);
}

void PageSwitch::frame() {
  const auto& pads = engine::input::gamepads();
  // An empty name turns the gamepads off for this switch.
  const bool byPad = !padButton.empty() && std::ranges::any_of(pads, [&](const auto& pad) {
    return engine::input::padPressed(pad.id, padButton);
  });
  if (byPad || engine::input::keyPressed(key)) Toggle();
}

void PageSwitch::Toggle() {
  const auto window = shown_ ? shown_->get<QDUI_Controller>() : nullptr;
  // While a window is open, a toggle can close this page if it is innermost, but never opens it
  // over another.
  if (const auto innermost = WindowLayer::innermost()) {
    if (shown_ == &innermost->object()) window->Hide();
    return;
  }
  if (window)
    window->Show();
  else
    shown_ = engine::spawn(page);
  engine::time::scale(0);
}
