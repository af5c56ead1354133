/*
 * Opens the shared colour dialog for an editor form, with or without a choice of transparency.
 * Both variants wrap the caller's callback to correct the alpha of the chosen colour, then go
 * through one function that finds the dialog template and the canvas to put it on. If either is
 * missing, a warning is logged and the callback is not called.
 */
#include "game/editor/forms/pick_colour.h"

#include <algorithm>

#include "engine/assets/resources.h"
#include "engine/core/log.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/widgets/colour_dialog.h"

using Picker = QD_MapPropertiesColorPickerUi;
using Alpha = engine::ColourDialog::Alpha;

static void open(const engine::Component& host, engine::Colour initial,
                 const Picker::Chosen& onSelected, Alpha alpha) {
  const auto dialog = Picker::ResolveColorPickerTemplate();
  const auto canvas = host.object().getInParents<engine::Canvas>();
  if (!dialog || !canvas)
    return engine::log::warning("[MapProperties] There is no colour dialog, or no page for it.");
  engine::ColourDialog::open(dialog, &canvas->object(), initial, onSelected, alpha);
}

void Picker::OpenRgbColorPicker(const engine::Component& host, engine::Colour initial,
                                const Chosen& onSelected) {
  // Alpha is forced on the way in and on the way out: an initial alpha of 0.3 is passed on as 1,
  // and the callback gets 1 whatever the dialog returns.
  open(
      host, ForceOpaque(initial),
      [onSelected](engine::Colour colour) { onSelected(ForceOpaque(colour)); }, Alpha::Opaque);
}

void Picker::OpenRgbaColorPicker(const engine::Component& host, engine::Colour initial,
                                 const Chosen& onSelected) {
  open(
      host, initial,
      [onSelected](engine::Colour colour) {
        // Only alpha is limited, so 1.2 becomes 1. Red, green and blue pass unchanged.
        onSelected(colour.withAlpha(std::clamp(colour.a, 0.f, 1.f)));
      },
      Alpha::Free);
}

engine::Ref<engine::SceneObject> Picker::ResolveColorPickerTemplate() {
  return engine::resources::find<engine::SceneObject>("ui/widgets/colour/colour_dialog");
}
