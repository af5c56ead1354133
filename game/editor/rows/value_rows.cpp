/*
 * Implements the rows for numbers, long texts and colours. The number row keeps the last valid
 * number as a double next to the text shown, and each finished edit passes through take, which
 * parses, limits and reformats it before reporting. The text area reports its text unchanged and
 * then updates its layout. The colour row only displays a colour and leaves the choice to its
 * click action.
 */
#include "game/editor/rows/value_rows.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/editor/forms/form_numbers.h"

COMPONENT(InEditor_UI_DynamicFormNumberRow, _txtLabel, _input, _txtSuffix)
COMPONENT(InEditor_UI_DynamicFormTextAreaRow, _txtLabel, _input)
COMPONENT(InEditor_UI_DynamicFormColorRow, _txtLabel, _btnColor, _imgColor, _alphaFill)

using Numbers = InEditor_DynamicFormNumberUtil;
using NumberRow = InEditor_UI_DynamicFormNumberRow;
using TextArea = InEditor_UI_DynamicFormTextAreaRow;

// --- Number ---

void NumberRow::Setup(const std::string& label, double value, const Spec& spec) {
  // Kept because later edits are parsed, limited and formatted by the same rules.
  _spec = spec;
  write(_txtLabel, label);
  if (_txtSuffix) _txtSuffix->object().setActive(!spec.suffix.empty());
  write(_txtSuffix, spec.suffix);
  if (!_input) return;
  using Content = engine::TextInput::Content;
  _input->content = spec.isInteger ? Content::Whole : Content::Decimal;
  // A value outside the limits is shown corrected, but the caller is not told until a valid edit.
  _lastValidValue = Numbers::Clamp(value, spec);
  _input->setSilent(Numbers::FormatInputValue(_lastValidValue, spec));
}

void NumberRow::BindValueChanged(const std::function<void(double)>& onValueChanged,
                                 const Predicate& isSuppressed) {
  _onValueChanged = onValueChanged;
  listen(_input, [this, isSuppressed](const std::string& text) {
    if (!(isSuppressed && isSuppressed())) take(text);
  });
}

// Text that is no number is replaced by the last valid one, without a callback. With a maximum of
// 100, typing 150 stores, shows and reports 100.
void NumberRow::take(const std::string& text) {
  double typed = 0;
  const bool isNumber = Numbers::TryParse(text, _spec.isInteger, typed);
  // The field shows a rounded number, so unchanged text must keep the exact value.
  const bool isSame = !_spec.isInteger && text == Numbers::FormatInputValue(_lastValidValue, _spec);
  if (isNumber && !isSame) _lastValidValue = Numbers::Clamp(typed, _spec);
  // Silent, because a normal change would lead back into this method.
  _input->setSilent(Numbers::FormatInputValue(_lastValidValue, _spec));
  const auto onValueChanged = _onValueChanged;  // copied, because it may clear this row
  if (isNumber && onValueChanged) onValueChanged(_lastValidValue);
}

void NumberRow::ReleaseBindings() {
  _onValueChanged = {};
  listen(_input, {});
}

// --- Text ---

void TextArea::Setup(const std::string& label, const std::string& value,
                     const std::string& placeholder, int minLines) {
  write(_txtLabel, label);
  if (!_input) return;
  _input->severalLines = true;
  const auto& text = _input->label;
  if (text) {
    text->wrap = true;
    text->overflow = engine::Label::Overflow::Show;
  }
  _input->text(value);
  writePlaceholder(_input, placeholder);
  // A line is 8 higher than the font size but at least 22; without a label, 28 is assumed.
  const float lineHeight = text ? std::max(text->fontSize + 8, 22.f) : 28;
  if (const auto element = get<engine::LayoutElement>()) {
    // With font size 20, three lines need 3 * 28 = 84. With size 12, they would need 3 * 22 = 66,
    // which is raised to 80.
    element->minSize.y = std::max(lineHeight * float(minLines), 80.f);
    // Only ever raised, so a larger preferred height from the prefab survives.
    element->preferredSize.y = std::max(element->minSize.y, element->preferredSize.y);
  }
  InEditor_DynamicFormLayoutUtil::RefreshRowLayout(*this);
}

void TextArea::BindEndEdit(const TextAction& onEndEdit, const Predicate& isSuppressed) {
  // An empty action changes nothing here; ReleaseBindings is what removes a listener.
  if (!onEndEdit) return;
  listen(_input, [this, onEndEdit, isSuppressed](const std::string& text) {
    if (isSuppressed && isSuppressed()) return;
    onEndEdit(text);
    // The new text may have more or fewer lines, so the height is worked out again.
    InEditor_DynamicFormLayoutUtil::RefreshRowLayout(*this);
  });
}

// --- Colour ---

void InEditor_UI_DynamicFormColorRow::Setup(const std::string& label, engine::Colour color,
                                            const Action& onClick) {
  write(_txtLabel, label);
  // Shown opaque, so that the colour stays recognisable even at an opacity of 0. The opacity
  // appears separately in the fill below.
  if (_imgColor) _imgColor->colour = color.withAlpha(1);
  if (_alphaFill) _alphaFill->fillAmount(color.a);
  listen(_btnColor, onClick);
}
