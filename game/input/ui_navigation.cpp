#include "game/input/ui_navigation.h"

#include "engine/core/log.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/text_input.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"

COMPONENT(ButtonSelectGamepad, img_select, checkPrefs, checkOnEnable)
COMPONENT(ActivateOnSelectIfButton, activateObjects, AllButtonsInveract, onSelect)
COMPONENT(GamepadAutoScroller, scrollSpeed, scrollPadding, currentIndexCustom, maxIndexCustom)
COMPONENT(ButtonSelectionController, debug, scrollRect, scrollPadding)
COMPONENT(GamepadKeyboard_InputField, _maxLength, _nextSelectableAfterSubmit,
          _keepSelectionAfterClose, TryOpenOverlayKeyboard)

using engine::Control;
using engine::Rect;
using engine::RectTransform;
using engine::Ref;
using engine::TextInput;
namespace selection = engine::selection;

// Converts a rectangle into the coordinates of another.
static Rect isSeenFrom(const RectTransform& viewer, const RectTransform& item) {
  const auto corners = item.corners();
  const engine::Vec2 low = viewer.fromScreen(corners[0]), high = viewer.fromScreen(corners[2]);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

static float topOf(const Rect& rect) { return rect.y + rect.height; }

// --- Highlights and hints ---

bool ButtonSelectGamepad::isGamepad() const {
  return (checkPrefs && FileBasedPrefs::GetInt(keys::input) == int(InputTypes::GAMEPAD)) ||
         KeyBinding::menusUseGamepad();
}

void ButtonSelectGamepad::created() {
  get<Control>()->onSelected.add(this, &ButtonSelectGamepad::OnSelect);
  get<Control>()->onDeselected.add(this, &ButtonSelectGamepad::OnDeselect);
}

void ButtonSelectGamepad::enabled() {
  img_select->setEnabled(false);
  if (checkOnEnable) OnSelect();
}

void ButtonSelectGamepad::OnSelect() {
  if (isGamepad()) img_select->setEnabled(true);
}

// Also without a gamepad, as the player may have switched to the mouse.
void ButtonSelectGamepad::OnDeselect() { img_select->setEnabled(false); }

void ActivateOnSelectIfButton::created() {
  show(false);
  get<Control>()->onSelected.add(this, &ActivateOnSelectIfButton::OnSelect);
  get<Control>()->onDeselected.add(this, &ActivateOnSelectIfButton::OnDeselect);
}

void ActivateOnSelectIfButton::show(bool on) {
  for (const auto& hint : activateObjects)
    if (hint) hint->setActive(on);
}

bool ActivateOnSelectIfButton::GetState() const {
  return KeyBinding::menusUseGamepad() &&
         std::ranges::all_of(AllButtonsInveract,
                             [](const auto& b) { return !b || b->interactable(); });
}

void ActivateOnSelectIfButton::OnSelect() {
  if (!KeyBinding::Instance) return;
  show(GetState());
  onSelect();
}

void ActivateOnSelectIfButton::OnDeselect() { show(false); }

// --- Scrolling ---

void GamepadAutoScroller::created() {
  if (const auto control = get<Control>())
    control->onSelected.add(this, &GamepadAutoScroller::ScrollSelectedIntoView);
}

void GamepadAutoScroller::enabled() {
  scrollRect = object().getInParents<engine::ScrollView>();
  if (!scrollRect)
    return engine::log::info("<color=red>IndexBasedScroll:</color> ScrollRect not found in " +
                             object().name);
  contentRect = scrollRect->content;
  viewportRect = scrollRect->viewport ? scrollRect->viewport : scrollRect->get<RectTransform>();
}

void GamepadAutoScroller::ScrollSelectedIntoView() {
  if (!scrollRect || !contentRect || !viewportRect || !KeyBinding::menusUseGamepad()) return;
  engine::layout::rebuild(contentRect);
  SmoothScroll(CalculateTargetScrollPosition());
}

float GamepadAutoScroller::CalculateTargetScrollPosition() const {
  const auto item = get<RectTransform>();
  if (!item) return scrollRect->value().y;
  return scrollRect->vertical ? CalculateRectBasedScrollPosition(*item)
                              : CalculateIndexBasedScrollPosition();
}

float GamepadAutoScroller::CalculateRectBasedScrollPosition(const RectTransform& item) const {
  return scrollRect->valueShowing(item, scrollPadding).y;
}

float GamepadAutoScroller::CalculateIndexBasedScrollPosition() const {
  const engine::SceneObject& list = contentRect->object();
  int index = currentIndexCustom == -1 ? object().siblingIndex() : currentIndexCustom;
  int count = maxIndexCustom == -1 ? list.childCount() : maxIndexCustom;
  if (maxIndexCustom == -1 && currentIndexCustom != -1)
    for (int i = 0; i < list.childCount(); ++i)
      if (!list.child(i)->isActive()) {
        --count;
        if (i < currentIndexCustom) --index;
      }
  return count <= 1 ? 1 : 1 - float(index) / float(count - 1);
}

void GamepadAutoScroller::SmoothScroll(float target) {
  scrollRect->glideTo({scrollRect->value().x, target}, scrollSpeed);
}

void ButtonSelectionController::DetectScroll() {
  const auto selected = selection::get();
  if (std::exchange(previous_, selected) == selected || !selected ||
      selected->parent() != &object())
    return;
  RectTransform& moved = *scrollRect->get<RectTransform>();
  Rect view = moved.rect();
  view.y -= moved.anchored.y + moved.size.y * (1 - moved.pivot.y);  // its original position
  const Rect item = isSeenFrom(moved, *selected->get<RectTransform>());
  const bool isAbove = item.centre().y > view.centre().y;
  const float outside = isAbove ? topOf(item) - topOf(view) : view.y - item.y;
  if (isAbove ? outside < 0 : outside <= 0) return;
  const float way = outside + scrollPadding;
  moved.anchored.y += isAbove ? -way : way;
  if (debug)
    engine::log::info(engine::texts::format(isAbove ? "Scroll up {0}" : "Scroll down {0}",
                                            {engine::texts::plainNumber(way)}));
}

// --- Text ---

bool GamepadOverlayKeyboard::TryOpen(const Request& request) {
  if (!request.InlineFallbackField) return false;
  request.InlineFallbackField->limit = request.MaxLength;
  request.InlineFallbackField->edit();
  return true;
}

bool GamepadOverlayKeyboard::IsGamepadUiInput() {
  return KeyBinding::Instance ? KeyBinding::menusUseGamepad() : !engine::input::gamepads().empty();
}

void GamepadKeyboard_InputField::created() {
  const auto field = get<TextInput>();
  field->limit = _maxLength;
  field->onSubmit.add(this, [this](std::string) {
    if (ShouldUseOverlayKeyboardMode()) return ExitEditModeAndRestoreNavigation(true);
    editNextField();
    const auto button = engine::as<engine::Button>(_nextSelectableAfterSubmit);
    if (button && button->isUsable()) button->submitted();
  });
  field->onTab.add(this, &GamepadKeyboard_InputField::editNextField);
}

void GamepadKeyboard_InputField::editNextField() {
  if (const auto field = engine::as<TextInput>(_nextSelectableAfterSubmit)) field->edit();
}

bool GamepadKeyboard_InputField::ShouldUseOverlayKeyboardMode() const {
  return get<TextInput>()->interactable() && GamepadOverlayKeyboard::IsGamepadUiInput();
}

void GamepadKeyboard_InputField::TryOpenOverlayKeyboard() {
  if (ShouldUseOverlayKeyboardMode())
    GamepadOverlayKeyboard::TryOpen({_maxLength, get<TextInput>()});
}

void GamepadKeyboard_InputField::ExitEditModeAndRestoreNavigation(bool submitted) {
  get<TextInput>()->endEdit();
  if (submitted && _nextSelectableAfterSubmit && _nextSelectableAfterSubmit->interactable())
    selection::set(&_nextSelectableAfterSubmit->object());
  else
    selection::set(_keepSelectionAfterClose ? &object() : nullptr);
}
