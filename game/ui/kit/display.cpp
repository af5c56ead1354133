/*
 * Sets the state of widgets and builds short texts for them. Showing and writing compare first, so
 * repeated calls don't set again what is already there. Opening and closing go through the
 * object's QDUI_Controller if it has one, and otherwise just switch the object.
 */
#include "game/ui/kit/display.h"

#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/text/label.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/window.h"

using engine::Ref;

namespace display {

// Compares the object's own switch, while isShown also needs its parents to be active.
void show(const Ref<engine::SceneObject>& object, bool on) {
  if (object && object->isActive() != on) object->setActive(on);
}

void show(const engine::Component* component, bool on) {
  if (component) show(Ref<engine::SceneObject>(&component->object()), on);
}

bool isShown(const Ref<engine::SceneObject>& object) {
  return object && object->isActiveInHierarchy();
}

void open(const Ref<engine::SceneObject>& object) {
  if (const auto window = object ? object->get<QDUI_Controller>() : nullptr)
    window->Show();
  else
    show(object, true);
}

void close(const Ref<engine::SceneObject>& object) {
  // An object hidden only by a parent is left alone, so it reappears with that parent.
  if (!isShown(object)) return;
  if (const auto window = object->get<QDUI_Controller>())
    window->Hide();
  else
    object->setActive(false);
}

void write(const Ref<engine::Label>& label, const std::string& text) {
  if (label && label->text() != text) label->text(text);
}

std::string amountText(int amount) {
  // Numbers up to 9, including all negative ones, are written without grouping.
  return amount > 9 ? engine::texts::number(amount, "0,0") : std::to_string(amount);
}

std::string signedAmountText(int amount) {
  // Zero gets no sign, and negative numbers bring their own.
  return amount > 0 ? "+" + std::to_string(amount) : std::to_string(amount);
}

std::string playerMark(int player) {
  using namespace engine::texts;
  // Players count from 0 in the code but from 1 on the screen.
  return format(translate("Network/SplitScreen/PlayerIdShort"), {player + 1}) + " – ";
}

std::string ownerPrefix(int player) {
  return KeyBinding::localPlayerCount() > 1 ? playerMark(player) : "";
}

std::string lostGamepad() {
  using namespace engine::texts;
  return translate("Settings/Input/Gamepad") + ": " +
         lower(translate("Network/SplitScreen/NotConnected"));
}

}  // namespace display
