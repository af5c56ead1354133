#pragma once

#include <vector>

#include "engine/ui/dropdown.h"
#include "engine/ui/slider.h"
#include "game/foundation/autosave.h"

// Connects the controls of the settings with the store. Without a screen, all controls are empty.
namespace controls {

template <class Control, class Value>
void setSilently(const engine::Ref<Control>& control, Value value) {
  if (control) control->setSilent(value);
}

inline void setSilently(const std::vector<engine::Ref<engine::Toggle>>& twins, bool on) {
  for (const auto& toggle : twins) setSilently(toggle, on);
}

// For toggles and dropdowns.
template <class Control>
void store(const char* key, const engine::Ref<Control>& control) {
  if (control) storeOption(key, int(control->value()));
}

inline void store(const char* key, const engine::Ref<engine::Slider>& slider) {
  if (slider) storeOption(key, slider->value());
}

inline void allow(const engine::Ref<engine::Control>& control, bool on) {
  if (control) control->interactable(on);
}

}  // namespace controls
