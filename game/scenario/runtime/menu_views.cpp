/*
 * Shows a scenario's menu: a panel with a background, texts and a scrolling list, and the buttons
 * in that list. The panel creates each button from a model, and Bind then fills it with texts,
 * colours and a callback that receives the button's index on a click. Once the buttons exist, they
 * are linked for keyboard and gamepad. Closing hides the content at once, fades the background,
 * and then resets the panel before it reports completion. The fade and the delayed selection are
 * routines whose handles the panel keeps, so opening or closing again can cancel them.
 */
#include "game/scenario/runtime/menu_views.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/texts.h"
#include "engine/storage/trimmed.h"
#include "engine/ui/control.h"
#include "engine/ui/layout.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/label.h"
#include "game/input/key_binding.h"
#include "game/scenario/runtime/menus.h"
#include "game/ui/kit/window_layer.h"

COMPONENT(QD_ScenarioCustomMenuPanelView, _panelRoot, _backgroundImage, _contentRoot,
          _backgroundCloseFadeDuration, _titleText, _descriptionText, _buttonsContent, _scrollRect,
          leaveButton, mostListHeight, Leave)
COMPONENT(QD_ScenarioCustomMenuButtonView, _button, _background, _label, _disabledReason,
          _costsLine, _icon)

using engine::Colour;
using engine::Ref;
using engine::SceneObject;
using Panel = QD_ScenarioCustomMenuPanelView;
using ButtonView = QD_ScenarioCustomMenuButtonView;

// --- Panel ---

void Panel::created() {
  // Remembers the picture's own colour, because a fade changes its alpha and show() needs a colour
  // to return to.
  if (_backgroundImage) _backgroundColorTarget = _backgroundImage->colour;
}

// A panel without a separate root uses its own object.
Ref<SceneObject> Panel::PanelRoot() { return _panelRoot ? _panelRoot : Ref(&object()); }

void Panel::SetBackgroundColor(Colour colour) {
  // The target must change along with the picture, or the next show() would bring the old colour
  // back.
  _backgroundColorTarget = colour;
  if (_backgroundImage) _backgroundImage->colour = colour;
}

void Panel::PrepareForOpen() { show(true); }
// The background still catches the pointer, so clicks do not reach what lies behind it while the
// content is hidden.
void Panel::HideContentKeepBackground() { show(false); }
void Panel::ResetAfterClose() { show(true); }

void Panel::show(bool content) {
  // Has to come first. A fade still running would go on lowering the alpha set below and would
  // finally switch the panel off.
  CancelCloseAnimation();
  CancelGamepadSelection();
  if (_contentRoot) _contentRoot->setActive(content);
  if (!_backgroundImage) return;
  _backgroundImage->catchesPointer = true;
  _backgroundImage->colour = _backgroundColorTarget;
}

void Panel::ApplyToController(QD_ScenarioCustomMenuController& controller) {
  controller.BindPanelReferences(PanelRoot(), _titleText, _descriptionText, _buttonsContent,
                                 _scrollRect);
}

// --- Closing ---

void Panel::CloseWithBackgroundFade(Done onComplete) {
  // Without a background, or while inactive, there is nothing to fade, so the panel closes at once
  // and the callback runs before this returns.
  if (!isActiveAndEnabled() || !_backgroundImage) return CompleteClose(onComplete);
  CancelCloseAnimation();
  CancelGamepadSelection();
  if (_contentRoot) _contentRoot->setActive(false);
  // From here on the pointer reaches what is behind the panel, though the background is still
  // visible.
  _backgroundImage->catchesPointer = false;
  _closeFadeRoutine = start(BackgroundCloseFadeRoutine(std::move(onComplete)));
}

// Uses real time, because the game may be paused.
engine::Routine Panel::BackgroundCloseFadeRoutine(Done onComplete) {
  const Colour opaque = _backgroundImage->colour;
  // The minimum keeps the division below from dividing by zero.
  const float duration = std::max(0.01f, _backgroundCloseFadeDuration);
  for (float elapsed = 0; elapsed < duration;) {
    elapsed += engine::time::unscaledDelta();
    // Scales the starting alpha, which need not be 1. With an alpha of 0.8 and a duration of 0.2,
    // after 0.05 seconds it is 0.8 * 0.75 = 0.6.
    _backgroundImage->colour.a = opaque.a * (1 - std::min(elapsed / duration, 1.f));
    co_await engine::nextFrame();
  }
  _backgroundImage->colour.a = 0;
  // Must be cleared before CompleteClose, which resets the panel and so cancels any fade. With the
  // handle still set, the routine would stop itself.
  _closeFadeRoutine = {};
  CompleteClose(onComplete);
}

void Panel::CancelCloseAnimation() {
  // A cancelled fade does not call its onComplete, since that happens only at the routine's end.
  stop(_closeFadeRoutine);
  _closeFadeRoutine = {};
}

void Panel::CompleteClose(const Done& onComplete) {
  // The root is hidden before the reset makes the background opaque again, so that does not flash
  // up. The callback comes last and finds the panel ready to be opened again.
  if (_panelRoot) _panelRoot->setActive(false);
  ResetAfterClose();
  if (onComplete) onComplete();
}

void Panel::allowLeaving(bool on) {
  canLeave = on;
  if (leaveButton) leaveButton->setActive(on);
}

void Panel::Leave() {
  // Checked here as well as by hiding the button, because Leave can be called without it, and the
  // panel may have no such button.
  if (canLeave) onLeft();
}

// --- Buttons ---

Ref<ButtonView> Panel::addButton(const Ref<SceneObject>& model) {
  constexpr float leastHeight = 56;
  constexpr int mostWithoutScrolling = 6;
  const Ref<SceneObject> button = engine::spawn(model, _buttonsContent);
  // The model may be inactive, and its copy would be too.
  button->setActive(true);
  // Only raises low buttons: a height of 40 becomes 56, and 80 stays.
  if (const auto rect = button->get<engine::RectTransform>())
    rect->realHeight(std::max(rect->size.y, leastHeight));
  // A model with its own layout element keeps its wishes, and only one without gets the minimum.
  if (!button->get<engine::LayoutElement>()) {
    auto& wish = button->add<engine::LayoutElement>();
    wish.minSize.y = wish.preferredSize.y = leastHeight;
  }
  // The new button is already counted, so scrolling starts with the seventh child.
  if (_scrollRect) _scrollRect->setEnabled(_buttonsContent->childCount() > mostWithoutScrolling);
  return button->get<ButtonView>();
}

// The list grows with its buttons, up to a maximum.
void Panel::lateFrame() {
  // Runs each frame, so it follows buttons being added or removed. With a maximum of 400, content
  // 300 high gives a list of 300, and content 700 high gives 400. If any part is missing, the list
  // keeps its height.
  const auto list = _scrollRect ? _scrollRect->get<engine::LayoutElement>() : nullptr;
  const auto content =
      list && _buttonsContent ? _buttonsContent->get<engine::RectTransform>() : nullptr;
  if (content)
    list->preferredSize.y = std::min(engine::layout::preferredSize(*content).y, mostListHeight);
}

// --- Keyboard and gamepad ---

void Panel::ApplyGamepadNavigation() {
  // Call this after the buttons were added, because later ones are not linked. It drops the old
  // selection first, which could belong to an earlier set of buttons.
  CancelGamepadSelection();
  const Buttons buttons = CollectMenuButtons();
  if (buttons.empty()) return;
  ConfigureVerticalExplicitNavigation(buttons);
  const auto first = FindFirstSelectableButton(buttons);
  // `first` cannot be null here, since the list is not empty. The layer learns of it whatever
  // device is used, but only a gamepad gets the selection straight away.
  if (const auto layer = _contentRoot ? _contentRoot->get<WindowLayer>() : nullptr)
    layer->firstSelected = &first->object();
  if (ShouldSelectFirstButtonForGamepad())
    _selectButtonRoutine = start(SelectButtonDeferred(first));
}

Panel::Buttons Panel::CollectMenuButtons() const {
  Buttons buttons;
  // Keeps the order of the children, which becomes the order of moving up and down. Hidden buttons
  // are left out, so the selection cannot land on them.
  if (_buttonsContent)
    for (const SceneObject* child : _buttonsContent->children())
      if (const auto button = child->get<engine::Button>(); button && child->isActiveInHierarchy())
        buttons.push_back(button);
  return buttons;
}

void Panel::ConfigureVerticalExplicitNavigation(const Buttons& buttons) {
  for (std::size_t i = 0; i < buttons.size(); ++i) {
    engine::Button& button = *buttons[i];
    button.navigation = engine::Control::Navigation::Explicit;
    // The ends have no neighbour, so moving does not wrap round. Of three buttons, the first leads
    // only down, the second both ways and the third only up. Left and right lead nowhere, which
    // keeps the selection in the list.
    button.up = i > 0 ? buttons[i - 1] : nullptr;
    button.down = i + 1 < buttons.size() ? buttons[i + 1] : nullptr;
    button.left = button.right = nullptr;
  }
}

bool Panel::ShouldSelectFirstButtonForGamepad() {
  // Without a KeyBinding the player is treated as using a gamepad.
  return !KeyBinding::Instance || KeyBinding::Instance->isGamepad();
}

Ref<engine::Button> Panel::FindFirstSelectableButton(const Buttons& buttons) {
  const auto found = std::ranges::find_if(buttons, [](const Ref<engine::Button>& button) {
    return button && button->isActiveAndEnabled() && button->interactable();
  });
  // If no button can be used, the first one is returned anyway, so only an empty list gives null.
  return found != buttons.end() ? *found : buttons.empty() ? nullptr : buttons[0];
}

// Waits until new buttons have their positions.
engine::Routine Panel::SelectButtonDeferred(Ref<engine::Button> button) {
  co_await engine::nextFrame();
  // The button may have been removed or disabled during the wait.
  if (button && button->isActiveAndEnabled()) engine::selection::set(&button->object());
  _selectButtonRoutine = {};
}

void Panel::CancelGamepadSelection() {
  stop(_selectButtonRoutine);
  _selectButtonRoutine = {};
  const auto selected = engine::selection::get();
  // Clears the selection only if it lies in this list, so a selection elsewhere in the interface
  // is left alone.
  if (selected && _buttonsContent && selected->isBelow(*_buttonsContent))
    engine::selection::clear();
}

// --- Buttons of the menu ---

// Also called by Bind(), which can happen before created().
void ButtonView::findParts() {
  // Only empty fields are filled, so parts assigned beforehand stay and repeated calls do no harm.
  if (!_button) _button = get<engine::Button>();
  if (!_background) _background = get<engine::Image>();
  if (!_label) _label = object().getInChildren<engine::Label>(SceneObject::Inactive::Include);
  const auto texts = object().getAllInChildren<engine::Label>(SceneObject::Inactive::Include);
  // The other labels are recognised by position, which only works if the main label comes first.
  // Then the second is the reason and the third the costs. Reordering the labels in the model
  // changes which text goes where.
  if (texts.empty() || texts[0] != _label) return;
  if (!_disabledReason && texts.size() > 1) _disabledReason = texts[1];
  if (!_costsLine && texts.size() > 2) _costsLine = texts[2];
}

void ButtonView::Bind(int authorIndex, const std::string& buttonId, const std::string& labelText,
                      const std::string& disabledReason, const std::string& costsDisplay,
                      Presets colorPreset, bool interactable, const std::string& iconId,
                      std::function<void(int)> onClicked) {
  const auto write = [](const Ref<engine::Label>& label, const std::string& text) {
    if (!label) return;
    // An empty text hides its label, so that it takes no visible place in the button.
    label->object().setActive(!text.empty());
    label->text(text);
  };
  findParts();
  _authorIndex = authorIndex;
  _buttonId = buttonId;
  _onClicked = std::move(onClicked);
  if (_label) _label->text(labelText);
  // A usable button shows no reason, even if one was passed.
  write(_disabledReason, interactable ? "" : disabledReason);
  write(_costsLine, costsDisplay);
  ApplyColorPreset(colorPreset, interactable);
  ApplyIcon(iconId);
  if (!_button) return;
  // Bind may be called again for the same button. Without clearing, one click would call the
  // handler several times. A disabled button ends up with no handler at all.
  _button->onClick.clear();
  _button->interactable(interactable);
  if (interactable) _button->onClick.add(this, &ButtonView::OnButtonClicked);
}

void ButtonView::ApplyColorPreset(Presets preset, bool interactable) {
  static const std::map<Presets, Colour> colours{{Presets::Positive, {0.25f, 0.55f, 0.3f, 0.95f}},
                                                 {Presets::Warning, {0.75f, 0.55f, 0.15f, 0.95f}},
                                                 {Presets::Danger, {0.65f, 0.2f, 0.2f, 0.95f}},
                                                 {Presets::Special, {0.35f, 0.35f, 0.75f, 0.95f}},
                                                 {Presets::Disabled, {0.4f, 0.4f, 0.4f, 0.9f}}};
  if (!_background) return;
  const auto found = colours.find(preset);
  // Being disabled overrides every preset, and a preset missing from the table gives a light grey.
  // Presets::Disabled only sets a colour: a button with it still reacts if it is interactable.
  _background->colour = !interactable            ? Colour{0.45f, 0.45f, 0.45f, 0.9f}
                        : found == colours.end() ? Colour{0.8f, 0.8f, 0.8f, 0.95f}
                                                 : found->second;
}

void ButtonView::ApplyIcon(const std::string& iconId) {
  if (!_icon) return;
  // An empty id hides the icon. Otherwise only its tint changes, and the picture stays the same.
  _icon->object().setActive(!iconId.empty());
  if (!iconId.empty()) _icon->colour = ResolveIconTint(iconId);
}

Colour ButtonView::ResolveIconTint(const std::string& iconId) {
  static const std::map<std::string, Colour, std::less<>> tints{
      {"gold", {1, 0.82f, 0.2f, 1}},
      {"crystal", {0.55f, 0.85f, 1, 1}},
      {"skillpoint", {0.75f, 0.55f, 1, 1}},
      {"skill_point", {0.75f, 0.55f, 1, 1}}};
  // Ignores case and outer spaces, like iconInText for the prices. The two tables have the same
  // keys, so a new icon needs an entry in both. Unknown ids get the default colour.
  const auto found = tints.find(engine::texts::lower(std::string(engine::texts::trimmed(iconId))));
  return found == tints.end() ? Colour{} : found->second;
}

void ButtonView::OnButtonClicked() {
  // Passes on the index given to Bind, not the button's position in the list, so the two may
  // differ.
  if (_onClicked) _onClicked(_authorIndex);
}
