/*
 * Keeps one colour and shows it in sliders, number fields and a hexadecimal code at once. A valid
 * edit in any of them goes through colour(), which stores the value, refreshes the controls
 * silently and raises onChanged. open() starts this on a copy of a template, and accept() and
 * cancel() both destroy that copy, but only accept() hands the colour to the callback.
 */
#include "engine/ui/widgets/colour_dialog.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/json_values.h"
#include "engine/storage/texts.h"
#include "engine/storage/whole_number.h"
#include "engine/ui/graphic.h"
#include "engine/ui/slider.h"
#include "engine/ui/text/text_input.h"

COMPONENT(engine::ColourDialog, redSlider, greenSlider, blueSlider, alphaSlider, redField,
          greenField, blueField, alphaField, hex, sample, former, alphaRow, onChanged, accept,
          cancel, take)

namespace engine {

namespace {

// The length decides about alpha: after "#" and three channels the code has 7 characters, so an
// opaque colour stops there. A channel of 0.5 gives 127.5, rounded to 128, written as "80".
std::string codeOf(Colour colour, bool isOpaque) {
  std::string code = "#";
  for (const float channel : {colour.r, colour.g, colour.b, colour.a})
    if (code.size() < 7 || !isOpaque)
      code += texts::number(std::round(std::clamp(channel, 0.f, 1.f) * 255), "X2");
  return code;
}

}  // namespace

Ref<ColourDialog> ColourDialog::open(const Ref<SceneObject>& dialog, const Ref<SceneObject>& canvas,
                                     Colour initial, std::function<void(Colour)> onChosen,
                                     Alpha alpha) {
  const Ref<SceneObject> object = spawn(dialog, canvas);
  if (!object) return {};
  object->setActive(true);
  const Ref<ColourDialog> opened = object->getInChildren<ColourDialog>();
  // Must be set before colour(), which uses it to force alpha to 1.
  opened->isOpaque_ = alpha == Alpha::Opaque;
  opened->onChosen_ = std::move(onChosen);
  if (opened->alphaRow) opened->alphaRow->setActive(!opened->isOpaque_);
  opened->colour(initial);
  if (opened->former) opened->former->colour = opened->colour_;
  return opened;
}

void ColourDialog::created() {
  for (const auto& slider : {redSlider, greenSlider, blueSlider, alphaSlider})
    slider->onChanged.add(this, &ColourDialog::readSliders);
  for (const auto& field : {redField, greenField, blueField, alphaField})
    field->onEndEdit.add(this, &ColourDialog::readFields);
  hex->onEndEdit.add(this, &ColourDialog::readCode);
}

void ColourDialog::colour(Colour colour) {
  // With an opaque dialog, alpha from a slider, field or code is overruled here.
  colour_ = isOpaque_ ? colour.withAlpha(1) : colour;
  show();
  onChanged(colour_);
}

void ColourDialog::show() {
  const std::pair<float, std::pair<Ref<Slider>, Ref<TextInput>>> channels[] = {
      {colour_.r, {redSlider, redField}},
      {colour_.g, {greenSlider, greenField}},
      {colour_.b, {blueSlider, blueField}},
      {colour_.a, {alphaSlider, alphaField}}};
  for (const auto& [share, controls] : channels) {
    // Only the shown value is rounded. A channel of 0.5 appears as 128 while colour_ keeps 0.5,
    // until an edit reads the sliders back and makes it 128/255.
    const float value = std::round(share * 255);
    controls.first->setSilent(value);
    controls.second->setSilent(texts::number(value));
  }
  hex->setSilent(codeOf(colour_, isOpaque_));
  if (sample) sample->colour = colour_;
}

void ColourDialog::readSliders(float) {
  colour({redSlider->value() / 255, greenSlider->value() / 255, blueSlider->value() / 255,
          alphaSlider->value() / 255});
}

// An invalid number is replaced by the slider's value.
void ColourDialog::readFields(std::string) {
  const std::pair<Ref<TextInput>, Ref<Slider>> channels[] = {{redField, redSlider},
                                                             {greenField, greenSlider},
                                                             {blueField, blueSlider},
                                                             {alphaField, alphaSlider}};
  for (const auto& [field, slider] : channels)
    if (const auto typed = texts::wholeNumber(field->text())) slider->setSilent(float(*typed));
  // The sliders now hold the valid numbers, so one call reads all channels and raises a single
  // onChanged. The argument is ignored.
  readSliders(0);
}

void ColourDialog::readCode(std::string typed) {
  Colour read;
  const std::string code = typed.starts_with('#') ? typed : "#" + typed;
  // "FF8000" becomes "#FF8000" with 7 characters and keeps the current alpha; a longer code brings
  // its own. An unreadable code changes nothing, and show() puts the old one back into the field.
  json::parseColour(code, read) ? colour(code.size() > 7 ? read : read.withAlpha(colour_.a))
                                : show();
}

void ColourDialog::take(std::string code) { readCode(std::move(code)); }

void ColourDialog::accept() {
  // The callback and the colour are taken out first, because cancel() destroys the object that
  // holds them.
  const auto onChosen = std::move(onChosen_);
  const Colour chosen = colour_;
  cancel();
  if (onChosen) onChosen(chosen);
}

void ColourDialog::cancel() { destroy(Ref(&object())); }

}  // namespace engine
