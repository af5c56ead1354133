/*
 * Small components that fill, animate, size or bend the label on their own object, and others that
 * decide where an image takes presses. The ones for translated text work when enabled and again
 * through onLanguageChanged. Most of them quietly do nothing if the label or image is missing, but
 * TextCurveWarp and ButtonWithCheckmark need theirs.
 */
#include "game/ui/kit/text_helpers.h"

#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "engine/ui/text/text_input.h"
#include "game/input/key_binding.h"

COMPONENT(LocReplaceText, replaceText, prefix, postfix)
RECORD(LocalizedListClass, _strings, _addSpace)
COMPONENT(LocalizedList, _data)
COMPONENT(LocalizedParams, _id, _translatedValue)
COMPONENT(AddTextRoutine, addingText, loopLength, timeDelay)
COMPONENT(TextCurveWarp, height)
COMPONENT(AdjustSizeToText, updateDelay)
COMPONENT(ImageRaycastCondition, enableIfMobile)
COMPONENT(AlphaRaycastFilter, alphaThreshold)
COMPONENT(ButtonWithCheckmark, textComponent, checkmark)

std::string signedPercent(float value) {
  // Only a positive value needs a sign added, as a negative number brings its own: 3 gives "+3%",
  // -3 gives "-3%".
  return (value > 0 ? "+" : "") + engine::texts::number(value) + "%";
}

void awaitText(engine::TextInput& field) {
  engine::selection::set(&field.object());
  if (!KeyBinding::menusUseGamepad()) field.edit();
}

namespace {

// Returns the label on the same object, which may be missing.
engine::Ref<engine::Label> labelOf(const engine::Component& component) {
  return component.object().get<engine::Label>();
}

}  // namespace

// When the language changes, the label's text is translated again, so it must be filled in again.
void LocReplaceText::created() {
  engine::texts::onLanguageChanged.add(this, &LocReplaceText::Replace);
}

void LocReplaceText::enabled() { Replace(); }

void LocReplaceText::Replace() {
  if (const auto label = labelOf(*this))
    label->text(replaceText.Replace(label->text(), prefix, postfix));
}

std::string LocalizedListClass::Get() const {
  std::string text;
  // With _addSpace, a space follows every part, the last one too: "A" and "B" give "A B ".
  for (const engine::LocalText& part : _strings) text += part.text() + (_addSpace ? " " : "");
  return text;
}

void LocalizedList::created() {
  engine::texts::onLanguageChanged.add(this, &LocalizedList::enabled);
}

void LocalizedList::enabled() {
  // Builds the whole text anew and ignores what the label held, so it can run any number of times.
  if (const auto label = labelOf(*this)) label->text(_data.Get());
}

void LocalizedParams::created() {
  engine::texts::onLanguageChanged.add(this, &LocalizedParams::enabled);
}

void LocalizedParams::enabled() {
  // An _id of "hp" replaces each "{[hp]}". Filling in uses up the placeholder, so a new value
  // shows only after the label has its original text back.
  if (const auto label = labelOf(*this))
    label->text(replaceAll(label->text(), "{[" + _id + "]}", _translatedValue.text()));
}

void AddTextRoutine::started() { start(grow()); }

engine::Routine AddTextRoutine::grow() {
  const auto label = labelOf(*this);
  if (!label) co_return;
  // Kept as the text to return to. Whatever others write to the label later is overwritten at the
  // next step.
  _defString = label->text();
  std::string text = _defString;
  for (int added = 0;; ++added) {
    // The check comes before the text is added, so a loopLength of 3 shows one to four dots: added
    // runs from 0 to 3, and at 4 the text starts again with one dot.
    if (added > loopLength) {
      text = _defString;
      added = 0;
    }
    text += addingText;
    label->text(text);
    co_await engine::realSeconds(timeDelay);
  }
}

// height is read only here, so a change takes effect when the component is next enabled.
void TextCurveWarp::enabled() { get<engine::Label>()->bend = height; }

void TextCurveWarp::disabled() { get<engine::Label>()->bend = 0; }

void AdjustSizeToText::enabled() {
  if (updateDelay <= 0) return UpdateSize();
  // Drops a wait that is still running, so enabling twice leads to one update.
  stopAllRoutines();
  start(updateLater());
}

engine::Routine AdjustSizeToText::updateLater() {
  co_await engine::realSeconds(updateDelay);
  UpdateSize();
}

void AdjustSizeToText::UpdateSize() {
  const auto label = labelOf(*this);
  const auto rect = object().get<engine::RectTransform>();
  // The height depends on how the text wraps at the current width, so the width must be settled
  // before this runs.
  if (label && rect) rect->realHeight(label->preferredHeight(rect->realSize().x));
}

void ImageRaycastCondition::enabled() {
  // Applies on every device, as the platform is not checked.
  if (const auto image = object().get<engine::Image>()) image->catchesPointer = enableIfMobile;
}

bool AlphaRaycastFilter::accepts(engine::Vec2 screen) const {
  const auto image = object().get<engine::Image>();
  // Without an image every press is accepted. A point with exactly the threshold's alpha still
  // counts as a hit.
  return !image || image->alphaAt(screen) >= alphaThreshold;
}

void ButtonWithCheckmark::Initialize(const std::string& text, bool active) {
  textComponent->text(text);
  Initialize(active);
}

void ButtonWithCheckmark::Initialize(bool active) { checkmark->setActive(active); }

void ButtonWithCheckmark::SetColor(engine::Colour color) { textComponent->colour = color; }

// Also false while the button or one of its parents is hidden, even after Initialize(true).
bool ButtonWithCheckmark::IsActive() { return checkmark->isActiveInHierarchy(); }
