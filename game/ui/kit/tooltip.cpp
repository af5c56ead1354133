/*
 * Tooltips for controls and other objects, all drawn in one shared box. TipOnSelect reacts to
 * hovering, focus and clicks, works out its text and the corner to start from, and passes both to
 * the TipsManager in `Instance`. That one sizes the box around the text, moves it into the window
 * and remembers the object in `currentSelected`, which clicks, touches and the disabling of the
 * object are later compared with. As there is one box, a new tooltip replaces the previous one.
 */
#include "game/ui/kit/tooltip.h"

#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/platform/window.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/control.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"

COMPONENT(TipOnSelect, Active, cutText, textLocalized, locID, customText, replaceTexts,
          customPosition, customOffset, left, top, useBG, canBeShowedByClick, customSize)
COMPONENT(TipsManager, tipTemplate, canvasTransform)

using engine::Label;
using engine::RectTransform;
using engine::Ref;
using engine::Vec2;

Ref<TipsManager> TipsManager::Instance;

namespace {

constexpr Vec2 padding{14, 10};  // between the box's edge and its text

// Moves the box back by the distance it sticks out of the window. With a window 1280 wide and a
// box of 300, `free.x` is 980, so a box at 1100 moves 120 to the left. The outer max wins if the
// box is larger than the window, which puts it at 0.
void keepOnScreen(RectTransform& box) {
  const engine::Rect place = box.onScreen();
  const Vec2 free = Vec2(engine::window::size()) - place.size();
  const Vec2 inside{std::max(0.f, std::min(place.x, free.x)),
                    std::max(0.f, std::min(place.y, free.y))};
  box.object().position(Vec2(box.object().position()) + inside - place.min());
}

}  // namespace

std::string TipOnSelect::GetText() const {
  // The 1 leaves room for rounding, so a label that just fits does not count as cut off. An empty
  // text means no tooltip, since OnObjectSelected then hides the box.
  if (cutText)
    return cutText->preferredWidth() > cutText->get<RectTransform>()->realSize().x + 1
               ? cutText->text()
               : "";
  if (!engine::texts::isBlank(customText)) return customText;
  std::string text = textLocalized.text();
  if (engine::texts::isBlank(text))
    return locID.empty() ? "" : engine::texts::translate("Tips/OnSelect/" + locID);
  // Replacements reach this text alone: `customText` and the term of `locID` have been returned
  // before.
  for (const ReplaceText& replacement : replaceTexts) text = replacement.Replace(text);
  return text;
}

void TipOnSelect::ResetTempVector() {
  const auto rect = get<RectTransform>();
  const Vec2 size = rect ? rect->realSize() : Vec2{};
  // With a size of 100 by 30 and both flags off, the corner shifts by -20 and -10.
  const Vec2 offset = customOffset + Vec2{size.x / (left ? 5 : -5), size.y / (top ? 3 : -3)};
  tempVector = Vec2((customPosition ? *customPosition : object()).position()) +
               offset * object().worldScale().y;
}

void TipOnSelect::created() {
  const auto control = get<engine::Control>();
  if (!control) return;
  control->onSelected.add(this, [this] {
    if (engine::selection::isShown() && isEnabled()) showTip();
  });
  control->onDeselected.add(this, &TipOnSelect::hideTip);
}

void TipOnSelect::enabled() { ResetTempVector(); }

void TipOnSelect::disabled() {
  // The text is compared, too, because a tooltip shown without a TipOnSelect leaves
  // `currentSelected` unchanged.
  const auto tips = TipsManager::Instance;
  if (tips && tips->tip && (tips->currentSelected == this || tips->tip->text() == GetText()))
    tips->Disable();
}

bool TipOnSelect::pointerClicked(const engine::PointerEvent&) {
  const auto tips = TipsManager::Instance;
  if (!Active || !tips) return false;
  // A second click on the same object closes its tooltip. Without `canBeShowedByClick`, the first
  // click closes it already.
  if (canBeShowedByClick && tips->currentSelected != this)
    showTip();
  else
    hideTip();
  return false;  // the button around it still needs the click
}

// The position is calculated each time, as windows slide and lists scroll.
void TipOnSelect::showTip() {
  if (!Active) return;
  ResetTempVector();
  if (const auto tips = TipsManager::Instance)
    tips->OnObjectSelected(tempVector, this, GetText(), left, top, useBG, customSize);
}

void TipOnSelect::hideTip() {
  if (TipsManager::Instance) TipsManager::Instance->Disable();
}

void TipsManager::created() {
  // The first manager stays. A later one removes itself before it spawns a second box.
  if (Instance) return engine::destroy(Ref<engine::Component>(this));
  const auto box = engine::spawn(tipTemplate, canvasTransform);
  tipBG = box->get<engine::Image>();
  tip = box->getInChildren<Label>(engine::SceneObject::Inactive::Include);
  // Read before the first tooltip, as OnObjectSelected overwrites the label's size.
  defaultSize = tip->get<RectTransform>()->size;
  box->setActive(false);
  Instance = this;
}

void TipsManager::OnObjectSelected(Vec2 position, Ref<TipOnSelect> tipObject, const std::string& s,
                                   bool left, bool top, bool showBG, Vec2 customSize) {
  if (engine::texts::isBlank(s)) return Disable();
  tipBG->setEnabled(showBG);
  tip->text(s);
  tip->align = left ? Label::Align::Right : Label::Align::Left;
  tip->vertical = top ? Label::Vertical::Bottom : Label::Vertical::Top;

  // The text starts at the corner given by `position`. The box adapts to the text.
  RectTransform &box = *tipBG->get<RectTransform>(), &room = *tip->get<RectTransform>();
  // `left` puts the pivot at the right edge and `top` at the lower one, so the box extends from
  // `position` to the wanted side.
  box.pivot = room.pivot = room.anchorMin = room.anchorMax = {left ? 1.f : 0.f, top ? 0.f : 1.f};
  room.anchored = {left ? -padding.x : padding.x, top ? padding.y : -padding.y};
  room.size = {customSize.x != 0 ? customSize.x : defaultSize.x,
               customSize.y != 0 ? customSize.y : defaultSize.y};
  box.object().setActive(true);
  // A text 500 wide in a room of 300, where it needs a height of 40, gives a box of 328 by 60.
  box.size = Vec2{std::min(tip->preferredWidth(), room.size.x), tip->preferredHeight(room.size.x)} +
             padding * 2;
  box.object().position(position);
  // Needs the final size and position, so it comes after both.
  keepOnScreen(box);
  if (tipObject) currentSelected = tipObject;
}

void TipsManager::Disable() {
  if (tipBG) tipBG->object().setActive(false);
  // Emptied so that a click on the same object opens its tooltip again.
  currentSelected = {};
}

// A finger never leaves what it has tapped, so the next touch elsewhere closes the tooltip.
void TipsManager::frame() {
  // Taken before the loop, as Disable empties `currentSelected` while more touches may follow.
  const auto rect = currentSelected ? currentSelected->get<RectTransform>() : nullptr;
  for (const engine::input::Touch& touch : engine::input::touches())
    if (rect && touch.began && !rect->contains(touch.position)) Disable();
}
