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

COMPONENT(ActionKey, player, action, positive, aimingAction, picture, caption)

using engine::input::Binding;
using engine::input::Device;

namespace {

std::string padPicture(const std::string& element, KeyBinding::GamepadType style) {
  static const std::map<std::string, const char*> names{
      {"a", "Btn_A"},           {"b", "Btn_B"},           {"x", "Btn_X"},
      {"y", "Btn_Y"},           {"leftshoulder", "L1"},   {"rightshoulder", "R1"},
      {"lefttrigger", "L2"},    {"righttrigger", "R2"},   {"leftstick", "L3"},
      {"rightstick", "R3"},     {"dpup", "Arrow_Top"},    {"dpright", "Arrow_Right"},
      {"dpdown", "Arrow_Down"}, {"dpleft", "Arrow_Left"}, {"back", "Select"},
      {"start", "Pause"},       {"leftx", "LeftStick"}};
  const auto name = names.find(element);
  return name == names.end() ? "" : "art/key_" + engine::enumName(style) + "_" + name->second;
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

  std::string path;
  if (found && found->device == Device::Mouse) path = "art/key_Mouse_" + found->element;
  if (found && gamepad) path = padPicture(found->element, keys->activeGamepadType);
  const std::string text = found ? engine::input::elementCaption(*found) : "";
  if (path + text == shown_) return;
  shown_ = path + text;
  const auto glyph = path.empty() ? nullptr : engine::resources::find<engine::Picture>(path);
  picture->picture = glyph;
  picture->setEnabled(bool(glyph));
  caption->object().parent()->setActive(!glyph && !text.empty());
  caption->text(glyph ? "" : text);
}
