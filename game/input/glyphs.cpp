/*
 * Finds what a hint should show for an action. bindingOf picks a binding, pictureOf turns it into
 * a picture, and caption gives the text to fall back on; buttonText joins these steps. Gamepad
 * pictures come from ControllerGlyphs, whose created method publishes Instance and adds the three
 * built-in styles. Until that has run, pictureOf has nothing for a gamepad and the caption is
 * used.
 */
#include "game/input/glyphs.h"

#include "engine/assets/resources.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "game/dungeon/kinds.h"
#include "game/input/key_binding.h"
#include "game/ui/kit/key_icon_object.h"

RECORD(ControllerGlyphs::GlyphEntry, elementIdentifierId, glyph, glyphPos, glyphNeg)
RECORD(ControllerGlyphs::ControllerEntry, name, joystick, glyphs)
COMPONENT(ControllerGlyphs, controllers)

using engine::Picture;
using engine::Ref;
using engine::input::Binding;
using engine::input::Device;

Ref<Picture> ControllerGlyphs::GlyphEntry::GetGlyph(AxisRange range) const {
  // A half of an axis without its own picture falls back to the general one, which may itself be
  // empty.
  if (range == AxisRange::Positive && glyphPos) return glyphPos;
  if (range == AxisRange::Negative && glyphNeg) return glyphNeg;
  return glyph;
}

Ref<Picture> ControllerGlyphs::ControllerEntry::GetGlyph(int elementIdentifierId,
                                                         AxisRange range) const {
  const auto entry =
      std::ranges::find(glyphs, elementIdentifierId, &GlyphEntry::elementIdentifierId);
  return entry == glyphs.end() ? nullptr : entry->GetGlyph(range);
}

Ref<Picture> ControllerGlyphs::GetGlyph(const std::string& joystick, int elementIdentifierId,
                                        AxisRange range) {
  return Instance ? Instance->find(joystick, elementIdentifierId, range) : nullptr;
}

Ref<Picture> ControllerGlyphs::forActiveGamepad(int elementIdentifierId, AxisRange range) const {
  // Without a KeyBinding the XBox style is assumed. The enum name must equal the joystick text of
  // an entry, which holds for the styles added in created.
  const auto style = KeyBinding::Instance ? KeyBinding::Instance->activeGamepadType
                                          : KeyBinding::GamepadType::XBox;
  return find(engine::enumName(style), elementIdentifierId, range);
}

Ref<Picture> ControllerGlyphs::find(const std::string& joystick, int elementIdentifierId,
                                    AxisRange range) const {
  // The first entry for a model wins. Since created appends its styles, an entry already listed
  // for the same model hides the built-in one, even for pictures it lacks.
  const auto model = std::ranges::find(controllers, joystick, &ControllerEntry::joystick);
  return model == controllers.end() ? nullptr : model->GetGlyph(elementIdentifierId, range);
}

void ControllerGlyphs::created() {
  // Set before the icons are looked up, so entries already in controllers can be used without a
  // KeyIconsContainer.
  Instance = this;
  const auto icons = get<KeyIconsContainer>();
  if (!icons) return;
  using enum KeyBinding::GamepadType;
  // Each style is paired with a pointer to the field that holds its picture, so one loop over the
  // same rows serves all three.
  for (const auto& [style, icon] : {std::pair{XBox, &KeyIconData::icon_XBox},
                                    {PS4, &KeyIconData::icon_PS4},
                                    {Switch, &KeyIconData::icon_Switch}}) {
    ControllerEntry model{engine::enumName(style), engine::enumName(style)};
    // Just the identifier and the general picture are filled in. glyphPos and glyphNeg stay empty,
    // so each range returns the same picture.
    for (const KeyIconData& row : icons->DATA) model.glyphs.push_back({int(row.ID), row.*icon});
    controllers.push_back(std::move(model));
  }
}

const Binding* glyphs::bindingOf(int player, std::string_view action, bool onGamepad,
                                 bool positive) {
  // The first match wins. On a gamepad the direction is ignored, because one stick binding covers
  // both ways. On a keyboard the two ends of an axis are separate keys, so positive must match;
  // for a plain button it does not matter.
  for (const Binding& binding : KeyBinding::GetPlayer(player)->bindings())
    if (binding.action == action && (binding.device == Device::Gamepad) == onGamepad &&
        (onGamepad || !engine::input::isAxis(action) || binding.positive == positive))
      return &binding;
  return nullptr;
}

Ref<Picture> glyphs::pictureOf(const Binding& binding) {
  using enum KeyIconData::KeyID;
  // Built once, on the first call. Both axes of a stick lead to the same identifier, because the
  // picture shows the whole stick.
  static const std::map<std::string, KeyIconData::KeyID> buttons{
      {"a", Btn_A},           {"b", Btn_B},           {"x", Btn_X},
      {"y", Btn_Y},           {"leftshoulder", L1},   {"rightshoulder", R1},
      {"lefttrigger", L2},    {"righttrigger", R2},   {"leftstick", L3},
      {"rightstick", R3},     {"dpup", Arrow_Top},    {"dpright", Arrow_Right},
      {"dpdown", Arrow_Down}, {"dpleft", Arrow_Left}, {"back", Select},
      {"start", Pause},       {"leftx", LeftStick},   {"lefty", LeftStick},
      {"rightx", RightStick}, {"righty", RightStick}};
  if (binding.device == Device::Mouse)
    return engine::resources::find<Picture>("art/key_Mouse_" + binding.element);
  const auto button = buttons.find(binding.element);
  const auto glyphs = ControllerGlyphs::Instance;
  // The device has to be tested as well as the name: the keyboard key "a" could otherwise be shown
  // as gamepad button A.
  if (binding.device != Device::Gamepad || button == buttons.end() || !glyphs) return {};
  return glyphs->forActiveGamepad(int(button->second),
                                  binding.positive ? AxisRange::Positive : AxisRange::Negative);
}

std::string glyphs::caption(const Binding& binding) {
  const std::string name = engine::input::elementCaption(binding);
  if (binding.device != Device::Keyboard) return name;
  // Just keyboard names are translated. A key without a translation keeps its plain name.
  return engine::texts::tryTranslate("Settings/KeyBinding/Keys/" + name).value_or(name);
}

std::string glyphs::keyName(std::string_view action) {
  // Passing false covers the mouse too, since bindingOf only separates the gamepad from the rest.
  // For an axis, this gives the key of the positive end.
  const Binding* binding = bindingOf(0, action, false);
  return binding ? caption(*binding) : "";
}

std::string glyphs::buttonText(std::string_view action, bool positive) {
  const auto keys = KeyBinding::Instance;
  // Relies on the order of InputTypes: whatever comes before GAMEPAD gets no text.
  if (!keys || keys->InputType(0) < InputTypes::GAMEPAD) return "";
  const Binding* binding = bindingOf(0, action, keys->UsesGamepad(0), positive);
  if (!binding) return "";
  const auto picture = pictureOf(*binding);
  // A picture is put into the label as a sprite tag by name. Keyboard keys have no picture here,
  // so they end up as captions.
  return picture ? "<sprite name=\"" + picture->name + "\">" : caption(*binding);
}

std::string glyphs::walkingText() {
  // One call is enough, since both axes of a stick share a picture and bindingOf ignores the
  // direction on a gamepad.
  if (KeyBinding::Instance && KeyBinding::Instance->UsesGamepad(0))
    return buttonText("MoveHorizontal");
  // The order is positive vertical, negative horizontal, negative vertical, positive horizontal.
  // If positive means up and right, WASD keys read in just that order.
  return buttonText("MoveVertical") + " " + buttonText("MoveHorizontal", false) + " " +
         buttonText("MoveVertical", false) + " " + buttonText("MoveHorizontal");
}
