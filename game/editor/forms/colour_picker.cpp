/*
 * Edits a colour as four percentages, each held by a slider with a text field beside it. The
 * sliders hold the actual values: typed numbers are copied into them, and UpdateColor reads them
 * to set the colour, the sample and the callback's news. Sliders and fields update each other
 * silently, so a change does not travel in circles.
 */
#include "game/editor/forms/colour_picker.h"

#include <array>

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/graphic.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/text_input.h"

COMPONENT(ColorPicker, redSlider, greenSlider, blueSlider, alphaSlider, inputField_red,
          inputField_green, inputField_blue, inputField_alpha, colorSample, CloseAndForget)

using engine::Ref;

namespace {

struct Channel {
  Ref<engine::Slider> slider;
  Ref<engine::TextInput> field;

  std::string shown() const { return engine::texts::number(std::round(slider->value())); }
};

std::array<Channel, 4> channelsOf(const ColorPicker& p) {
  return {{{p.redSlider, p.inputField_red},
           {p.greenSlider, p.inputField_green},
           {p.blueSlider, p.inputField_blue},
           {p.alphaSlider, p.inputField_alpha}}};
}

}  // namespace

void ColorPicker::started() {
  for (const Channel& channel : channelsOf(*this)) {
    channel.field->onEdited.add(this, &ColorPicker::OnInputFieldUpdate);
    // When editing ends, the field is rewritten from its slider, which replaces text that was not
    // a valid number.
    channel.field->onEndEdit.add(this, [this](const std::string&) { UpdateInputValues(); });
    channel.slider->onChanged.add(this, &ColorPicker::OnColorChanged);
  }
  // Stays open if it was shown before it was started.
  if (!std::exchange(_isInitialized, true)) CloseAndForget();
}

void ColorPicker::Show(engine::Colour color) {
  Show();
  const float parts[] = {color.r, color.g, color.b, color.a};
  const auto channels = channelsOf(*this);
  // A part of 0.25 puts its slider at 25. Silent setting leaves one report, from UpdateColor
  // below, instead of one for each slider. A callback that is already set is therefore called on
  // showing too.
  for (std::size_t i = 0; i < channels.size(); ++i) channels[i].slider->setSilent(parts[i] * 100);
  UpdateInputValues();
  UpdateColor();
}

void ColorPicker::UpdateInputValues() {
  for (const Channel& channel : channelsOf(*this)) channel.field->setSilent(channel.shown());
}

void ColorPicker::UpdateColor() {
  currentColor = {redSlider->value() * 0.01f, greenSlider->value() * 0.01f,
                  blueSlider->value() * 0.01f, alphaSlider->value() * 0.01f};
  if (colorSample) colorSample->colour = currentColor;
  // Called through a copy, because the callback may close the window, which empties the member
  // while the function is still running.
  const auto onChanged = OnColorChangedEvent;
  if (onChanged) onChanged();
}

void ColorPicker::OnColorChanged(float) {
  UpdateColor();
  UpdateInputValues();
}

// Ignores fields with invalid text, and those whose number is only a rounded slider value.
void ColorPicker::OnInputFieldUpdate(std::string) {
  for (const Channel& channel : channelsOf(*this)) {
    const std::string& text = channel.field->text();
    const auto typed = engine::texts::wholeNumber(engine::texts::trimmed(text));
    // A slider at 33.4 shows "33". Without the comparison, typing in another field would move this
    // slider to 33 and lose the fraction.
    if (typed && text != channel.shown()) channel.slider->setSilent(float(*typed));
  }
  // The fields are not rewritten here, as that would change the text while it is being typed.
  UpdateColor();
}

void ColorPicker::CloseAndForget() {
  Btn_Close();
  OnColorChangedEvent = {};
}
