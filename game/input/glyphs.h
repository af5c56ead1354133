#pragma once

#include <string>
#include <vector>

#include "engine/core/component.h"

namespace engine::input {
struct Binding;
}

// Which part of an axis is meant.
ENUM(AxisRange, Full = 0, Positive = 1, Negative = 2)

// The pictures of buttons and sticks, by the model of a gamepad. The three styles of the
// KeyIconsContainer beside it are added to its own entries, so that each picture is named once.
class ControllerGlyphs : public engine::Component {
 public:
  struct GlyphEntry {
    int elementIdentifierId = 0;  // a KeyIconData::KeyID
    engine::Ref<engine::Picture> glyph, glyphPos, glyphNeg;

    engine::Ref<engine::Picture> GetGlyph(AxisRange range) const;
  };
  struct ControllerEntry {
    std::string name;
    std::string joystick;  // the model, as KeyBinding::GamepadType names it
    std::vector<GlyphEntry> glyphs;

    engine::Ref<engine::Picture> GetGlyph(int elementIdentifierId, AxisRange range) const;
  };
  static constexpr int createdOrder = 1;
  static inline engine::Ref<ControllerGlyphs> Instance;

  std::vector<ControllerEntry> controllers;

  static engine::Ref<engine::Picture> GetGlyph(const std::string& joystick, int elementIdentifierId,
                                               AxisRange range);
  // Of the model in use. Every picture of a gamepad's button is looked up here.
  engine::Ref<engine::Picture> inUse(int elementIdentifierId, AxisRange range) const;
  void created() override;

 private:
  engine::Ref<engine::Picture> find(const std::string& joystick, int elementIdentifierId,
                                    AxisRange range) const;
};

// How hints show what an action is bound to.
namespace glyphs {

// A player's first binding on the gamepad, or else on keyboard and mouse. None: there is none.
const engine::input::Binding* bindingOf(int player, std::string_view action, bool onGamepad,
                                        bool positive = true);
// In the style of the gamepad in use. None: it is told by its caption.
engine::Ref<engine::Picture> pictureOf(const engine::input::Binding& binding);
// As it stands on the keyboard or the gamepad, in the player's language.
std::string caption(const engine::input::Binding& binding);
// The name of the first player's key or mouse button.
std::string keyName(std::string_view action);
// What the first player presses on the device in use, for a label: a picture or a name. On a touch
// screen nothing.
std::string inText(std::string_view action, bool positive = true);
std::string walkingInText();  // the keys of all four directions, or the stick

}  // namespace glyphs
