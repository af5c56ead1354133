/*
 * Keeps the state of controls, shows it and finds where the selection goes next. Pointer and
 * selection callbacks update the flags and lead to showState(), which works out the look anew from
 * the flags and the selection, so no callback has to know what was shown before. neighbour()
 * compares the places of the other controls on the screen. Buttons and toggles lead both clicks
 * and submits through one check of isUsable().
 */
#include "engine/ui/control.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene.h"
#include "engine/ui/graphic.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/tree.h"

COMPONENT(engine::Control, navigation, up, down, left, right, graphic, look, normalTint, overTint,
          pressedTint, selectedTint, offTint, normalPicture, pressedPicture, selectedPicture,
          offPicture, pressedShift, focusFrame, onSelected, onDeselected, interactable_)
COMPONENT(engine::Button, onClick, click)
COMPONENT(engine::Toggle, mark, offMark, group, onChanged, value_)

namespace engine {

// --- State ---

void Control::interactable(bool on) {
  interactable_ = on;
  showState();
}

bool Control::isUsable() const {
  return interactable_ && isActiveAndEnabled() && Interface::isUsable(object());
}
bool Control::isSelected() const { return selection::get() == &object(); }

void Control::created() {
  if (!graphic) graphic = object().get<Graphic>();
}
void Control::enabled() { showState(); }
// The flags are reset so that the control does not look hovered or pressed when it returns;
// enabled() draws the state then.
void Control::disabled() {
  over_ = pressed_ = false;
  if (isSelected()) selection::clear();
}

// showState() asks the selection whether it is here, so the selection must have changed before
// this call. Listeners come last and find the new look.
void Control::selected() {
  showState();
  onSelected();
}
void Control::deselected() {
  showState();
  onDeselected();
}

// --- Pointer ---

void Control::pointerEntered(const PointerEvent&) {
  over_ = true;
  showState();
}
void Control::pointerLeft(const PointerEvent&) {
  over_ = false;
  showState();
}
bool Control::pointerPressed(const PointerEvent& event) {
  if (event.button != 0) return false;
  // An unusable control still answers true, but is neither pressed nor selected.
  if (!isUsable()) return true;
  press(true);
  if (navigation != Navigation::None) selection::set(&object());
  return true;
}
void Control::pointerReleased(const PointerEvent&) { press(false); }

void Control::press(bool on) {
  // Without this, a release that follows no press would restart the time, and shift() would jump
  // to the full pressedShift and slide back.
  if (on == pressed_) return;
  pressed_ = on;
  pressChanged_ = time::unscaledNow();
  showState();
}

// --- Look ---

bool Control::showsFocus() const { return isSelected() && selection::isShown(); }

void Control::showState() {
  // Set before the early return, so the frame also works without a graphic or with Look::None.
  if (focusFrame) focusFrame->setActive(showsFocus());
  if (!graphic || look == Look::None) return;
  bool isOff = !interactable_, isChosen = isSelected() && selection::isShown();
  if (look == Look::Pictures) {
    if (auto image = as<Image>(graphic)) {
      // Remembers the image's own picture before a state replaces it, as there would be no way
      // back otherwise.
      if (!normalPicture) normalPicture = image->picture;
      Ref<Picture> p = isOff      ? offPicture
                       : pressed_ ? pressedPicture
                       : isChosen ? selectedPicture
                                  : Ref<Picture>();
      image->picture = p ? p : normalPicture;
    }
  }
  bool isPressed = pressed_ && look == Look::Tint;
  bool isOver = over_ && !selection::isShown();  // ignored while players use keys
  // The first state that applies wins: off, pressed, over, chosen. The alpha of offTint is left
  // out because fade() returns it for the whole control; used in both places, 0.45 would become
  // about 0.2.
  graphic->tint = isOff       ? offTint.withAlpha(1)
                  : isPressed ? pressedTint
                  : isOver    ? overTint
                  : isChosen  ? selectedTint
                              : normalTint;
}

float Control::fade() const { return interactable_ ? 1 : offTint.a; }

// Moves within 0.06 seconds: 0.03 after a press, way is 0.5 and half of pressedShift applies.
// pressChanged_ starts at -1, so a control that was never pressed rests at 1 - 1 = 0 even at time
// 0.
Vec2 Control::shift() const {
  float passed = float(time::unscaledNow() - pressChanged_) / 0.06f;
  float way = std::clamp(passed, 0.f, 1.f);
  return pressedShift * (pressed_ ? way : 1 - way);
}

// --- Navigation ---

namespace {

// Returns a measure of the distance, or infinity if the target is not in this direction.
float navigationDistance(const Rect& from, const Rect& to, Int2 direction) {
  // Gaps between the edges count, and those to the side count double. For buttons of 100 x 40,
  // going down to one centred 60 lower costs 60 - 40 = 20. If it is also 120 to the side, it costs
  // 20 + 2 * 20 + 0.2 * 120 = 84.
  Vec2 offset = to.centre() - from.centre();
  bool sideways = direction.x != 0;
  float sign = float(sideways ? direction.x : direction.y);
  float along = sign * (sideways ? offset.x : offset.y);
  float across = std::abs(sideways ? offset.y : offset.x);
  Vec2 halves = (from.size() + to.size()) / 2;
  // The other centre must lie beyond the edge of this control, not just beyond its centre.
  if (along <= (sideways ? from.width : from.height) / 2) return infinity;
  float ahead = std::max(0.f, along - (sideways ? halves.x : halves.y));
  float aside = std::max(0.f, across - (sideways ? halves.y : halves.x));
  return ahead + 2 * aside + 0.2f * across;
}

// True if the two overlap in height; merely touching is not enough.
bool isInRow(const Rect& from, const Rect& to) {
  return std::abs(to.centre().y - from.centre().y) < (from.height + to.height) / 2;
}

Rect placeOf(const Control& c) {
  Ref<RectTransform> rect = c.get<RectTransform>();
  return rect ? rect->onScreen() : Rect{};
}

// Whether the control is in a list but scrolled out of view. Lists are entered at visible rows.
bool isScrolledAway(const Control& c, const Control& from) {
  Ref<ScrollView> list = c.object().getInParents<ScrollView>();
  // Moves that start inside the list may reach its hidden rows.
  return list && list->viewport && !from.object().isBelow(list->object()) &&
         !list->viewport->onScreen().overlaps(placeOf(c));
}

}  // namespace

Ref<Control> Control::neighbour(Int2 direction) const {
  if (navigation == Navigation::None) return {};
  // Explicit links are final: if the linked control is missing or inactive, no other is searched
  // for.
  if (navigation == Navigation::Explicit) {
    const Ref<Control>& next = direction.x > 0   ? right
                               : direction.x < 0 ? left
                               : direction.y > 0 ? up
                                                 : down;
    return next && next->isActiveAndEnabled() ? next : Ref<Control>();
  }
  Rect from = placeOf(*this);
  Ref<Control> best, bestInRow;
  float least = infinity, leastInRow = infinity;
  bool rowGoesOn = false;  // perhaps only with disabled buttons
  for (const Ref<Control>& c : findAll<Control>()) {
    if (c == this || c->navigation == Navigation::None || !c->isUsable()) continue;
    if (!selection::reaches(c->object())) continue;
    Rect to = placeOf(*c);
    float way = navigationDistance(from, to, direction);
    bool inRow = direction.x != 0 && way < infinity && isInRow(from, to);
    // Once a usable sibling lies ahead in the row, only controls in the row can be the result,
    // even if one above or below is closer by the measure.
    rowGoesOn |= inRow && c->object().parent() == object().parent();
    // Infinity is not less than infinity, so controls in other directions are never taken. Of
    // equals, the first one found stays.
    if (way < least && !isScrolledAway(*c, *this)) best = c, least = way;
    if (inRow && way < leastInRow && !isScrolledAway(*c, *this)) bestInRow = c, leastInRow = way;
  }
  return rowGoesOn ? bestInRow : best;
}

// --- Button ---

void Button::click() {
  if (isUsable()) onClick();
}
void Button::submitted() { click(); }
bool Button::pointerClicked(const PointerEvent& event) {
  if (event.button != 0) return false;
  click();
  return true;
}

// --- Toggle ---

void Toggle::created() {
  Control::created();
  showValue();
}

void Toggle::showValue() {
  if (mark) mark->setEnabled(value_);
  if (offMark) offMark->setEnabled(!value_);
}

// Leaves the rest of the group as it is, unlike value().
void Toggle::setSilent(bool on) {
  value_ = on;
  showValue();
}

void Toggle::value(bool on) {
  if (on == value_) return;
  setSilent(on);
  // The others are switched off with value(false), which never enters this branch, so the calls
  // end there. Their onChanged(false) comes before the onChanged(true) of this one, whose value is
  // already set.
  if (on && !group.empty() && object().parent())
    for (const Ref<Toggle>& t :
         object().parent()->getAllInChildren<Toggle>(SceneObject::Inactive::Include))
      if (t && t != this && t->group == group) t->value(false);
  onChanged(on);
}

void Toggle::submitted() {
  // Players can't switch off the toggle that is on in a group, only choose another; value(false)
  // still can.
  if (isUsable() && !(value_ && !group.empty())) value(!value_);
}
bool Toggle::pointerClicked(const PointerEvent& event) {
  if (event.button != 0) return false;
  submitted();
  return true;
}

}  // namespace engine
