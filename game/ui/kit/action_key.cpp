/*
 * Each frame, finds the binding of an action for the device in use and shows its picture, or its
 * caption if there is no picture. The outcome is summed up in a string and compared with the last
 * one, so the widgets change only when it does.
 */
#include "game/ui/kit/action_key.h"

#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/kinds.h"
#include "game/input/glyphs.h"
#include "game/input/key_binding.h"

COMPONENT(ActionKey, player, action, positive, aimingAction, picture, caption)

using engine::input::Binding;

void ActionKey::frame() {
  const engine::Ref<KeyBinding> keys = KeyBinding::Instance;
  if (!keys || !picture) return;
  const bool gamepad = keys->UsesGamepad(player),
             touch = !gamepad && keys->InputType(player) < InputTypes::GAMEPAD;
  const bool aims = gamepad && !aimingAction.empty() && keys->InputData(player).RStickActive;
  const std::string& wanted = aims ? aimingAction : action;
  const Binding* found = touch ? nullptr : glyphs::bindingOf(player, wanted, gamepad, positive);

  const std::string text = found ? glyphs::caption(*found) : "";
  // The caption alone is not enough: the same text may need another picture on another type of
  // gamepad, or on a keyboard.
  const std::string about = text + engine::enumName(keys->activeGamepadType) + (gamepad ? "+" : "");
  if (about == shown_) return;
  shown_ = about;
  const auto glyph = found ? glyphs::pictureOf(*found) : nullptr;
  picture->picture = glyph;
  picture->setEnabled(bool(glyph));
  if (!caption) return;
  // The caption's parent is hidden with it, so no empty frame remains.
  caption->object().parent()->setActive(!glyph && !text.empty());
  caption->text(glyph ? "" : text);
}
