#pragma once

#include <functional>

#include "engine/core/component.h"

// Opens the colour dialog above an editor window. `host` can be the window or any part of it.
struct QD_MapPropertiesColorPickerUi {
  using Chosen = std::function<void(engine::Colour)>;

  static void OpenRgbColorPicker(const engine::Component& host, engine::Colour initial,
                                 const Chosen& onSelected);  // always opaque
  static void OpenRgbaColorPicker(const engine::Component& host, engine::Colour initial,
                                  const Chosen& onSelected);
  static engine::Ref<engine::SceneObject> ResolveColorPickerTemplate();
  static engine::Colour ForceOpaque(engine::Colour colour) { return colour.withAlpha(1); }
};
