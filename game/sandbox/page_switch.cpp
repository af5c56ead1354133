#include "game/sandbox/page_switch.h"

#include "engine/core/time.h"
#include "engine/core/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"

COMPONENT(PageSwitch, key, padButton, opener, page, Toggle)

void PageSwitch::started() {
  if (opener) opener->onClick.add(this, &PageSwitch::Toggle);
}

void PageSwitch::frame() {
  const auto& pads = engine::input::gamepads();
  if (engine::input::keyPressed(key) || std::ranges::any_of(pads, [&](const auto& pad) {
        return engine::input::padPressed(pad.id, padButton);
      }))
    Toggle();
}

void PageSwitch::Toggle() {
  if (shown_) {
    engine::destroy(std::exchange(shown_, {}));
  } else {
    shown_ = engine::spawn(page);
    for (const auto& button : shown_->getAllInChildren<engine::Button>())
      if (button->object().name == "Btn_Close") button->onClick.add(this, &PageSwitch::Toggle);
  }
  engine::time::scale(shown_ ? 0 : 1);
}
