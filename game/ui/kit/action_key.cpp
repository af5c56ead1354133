#include "game/ui/kit/action_key.h"

#include "engine/assets/resources.h"
#include "engine/core/type.h"
#include "engine/input/devices.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/kinds.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/key_icon_object.h"

COMPONENT(ActionKey, player, action, positive, aimingAction, picture, caption)

using engine::input::Binding;
using engine::input::Device;

namespace {

engine::Ref<engine::Picture> pictureOf(const Binding& binding) {
  using enum KeyIconData::KeyID;
  static const std::map<std::string, KeyIconData::KeyID> buttons{
      {"a", Btn_A},           {"b", Btn_B},           {"x", Btn_X},
      {"y", Btn_Y},           {"leftshoulder", L1},   {"rightshoulder", R1},
      {"lefttrigger", L2},    {"righttrigger", R2},   {"leftstick", L3},
      {"rightstick", R3},     {"dpup", Arrow_Top},    {"dpright", Arrow_Right},
      {"dpdown", Arrow_Down}, {"dpleft", Arrow_Left}, {"back", Select},
      {"start", Pause},       {"leftx", LeftStick},   {"lefty", LeftStick},
      {"rightx", RightStick}, {"righty", RightStick}};
  if (binding.device == Device::Mouse)
    return engine::resources::find<engine::Picture>("art/key_Mouse_" + binding.element);
  const auto button = buttons.find(binding.element);
  if (binding.device != Device::Gamepad || button == buttons.end()) return {};
  return KeyIconsContainer::GetKeyIcon(button->second);
}

bool isOn(Device device, bool gamepad) {
  return gamepad ? device == Device::Gamepad
                 : device == Device::Keyboard || device == Device::Mouse;
}

}  // namespace

void ActionKey::frame() {
  const engine::Ref<KeyBinding> keys = KeyBinding::Instance;
  if (!keys || !picture || !caption) return;
  const bool gamepad = keys->UsesGamepad(player),
             touch = !gamepad && keys->InputType(player) < InputTypes::GAMEPAD;
  const bool aims = gamepad && !aimingAction.empty() && keys->InputData(player).RStickActive;
  const std::string& wanted = aims ? aimingAction : action;
  const Binding* found = nullptr;
  for (const Binding& binding : KeyBinding::GetPlayer(player)->bindings())
    if (!found && !touch && binding.action == wanted && isOn(binding.device, gamepad) &&
        (binding.device != Device::Keyboard || binding.positive == positive))
      found = &binding;

  const std::string text = found ? engine::input::elementCaption(*found) : "";
  const std::string about = text + engine::enumName(keys->activeGamepadType) + (gamepad ? "+" : "");
  if (about == shown_) return;
  shown_ = about;
  const auto glyph = found ? pictureOf(*found) : nullptr;
  picture->picture = glyph;
  picture->setEnabled(bool(glyph));
  caption->object().parent()->setActive(!glyph && !text.empty());
  caption->text(glyph ? "" : text);
}
