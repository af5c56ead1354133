#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

namespace engine::input {
struct Binding;
}

// Which part of an axis is meant
ENUM(AxisRange, Full = 0, Positive = 1, Negative = 2)

// The pictures of buttons and sticks, by gamepad model. The three styles from the KeyIconsContainer
// on the same object are added, so that files only name each picture once.
class ControllerGlyphs : public engine::Component {
 public:
  struct GlyphEntry {
    int elementIdentifierId = 0;  // a KeyIconData::KeyID
    engine::Ref<engine::Picture> glyph, glyphPos, glyphNeg;

    engine::Ref<engine::Picture> GetGlyph(AxisRange range) const;
  };
  struct ControllerEntry {
    std::string name;
    std::string joystick;  // the model, as in KeyBinding::GamepadType
    std::vector<GlyphEntry> glyphs;

    engine::Ref<engine::Picture> GetGlyph(int elementIdentifierId, AxisRange range) const;
  };
  static constexpr int createdOrder = 1;
  static inline engine::Ref<ControllerGlyphs> Instance;

  std::vector<ControllerEntry> controllers;

  static engine::Ref<engine::Picture> GetGlyph(const std::string& joystick, int elementIdentifierId,
                                               AxisRange range);
  // Returns the picture in the style of the gamepad in use. Empty if it has none.
  engine::Ref<engine::Picture> forActiveGamepad(int elementIdentifierId, AxisRange range) const;
  void created() override;

 private:
  engine::Ref<engine::Picture> find(const std::string& joystick, int elementIdentifierId,
                                    AxisRange range) const;
};

// How hints show the key or button of an action.
namespace glyphs {

// Returns the player's first binding on the gamepad, or on keyboard and mouse. May be null.
const engine::input::Binding* bindingOf(int player, std::string_view action, bool onGamepad,
                                        bool positive = true);
// Returns the picture for the gamepad in use. Empty: use `caption` instead.
engine::Ref<engine::Picture> pictureOf(const engine::input::Binding& binding);
// Returns the label on the key or button, in the player's language.
std::string caption(const engine::input::Binding& binding);
// Returns the name of the first player's key or mouse button.
std::string keyName(std::string_view action);
// Returns what the first player must press on the current device, as a picture or a name for a
// label. Empty on touch screens.
std::string buttonText(std::string_view action, bool positive = true);
std::string walkingText();  // the keys for all directions, or the stick

}  // namespace glyphs
