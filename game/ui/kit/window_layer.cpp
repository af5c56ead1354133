/*
 * Keeps a stack of open windows and gives the input to the last one. Opening and closing update
 * the stack, then the area in which the focus may move, then the focus itself, and mark the
 * presses of the frame as spent. Around each reading of the input, `readBack` turns a press into a
 * click on a button of the innermost window, and `sharePresses` hands presses to a dialog or
 * withholds them. All windows share `layers` and `spent`.
 */
#include "game/ui/kit/window_layer.h"

#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/selection.h"
#include "engine/ui/text/text_input.h"
#include "game/foundation/show.h"
#include "game/input/key_binding.h"

COMPONENT(WindowLayer, firstSelected, backButton, usePresses, keepsFocus, isDialog, openSound,
          closeSound)

using engine::Ref;
using engine::SceneObject;
namespace selection = engine::selection;

namespace {

std::vector<Ref<WindowLayer>> layers;  // the innermost one comes last

struct {
  Ref<KeyBinding> keys;  // tells games apart, as each counts frames from the start
  int frame = -1;
} spent;

// Clears the presses and also marks the frame, so that code which reads keys directly can ask
// `isPressSpent`.
void spendPress() {
  spent = {KeyBinding::Instance, engine::time::frameNumber()};
  if (spent.keys)
    for (InputData& in : spent.keys->_inputData) in.WasPressed.Reset();
}

void confineFocus() {
  const auto layer = WindowLayer::innermost();
  selection::confine(layer && layer->keepsFocus ? &layer->object() : nullptr);
}

bool canSelect(const Ref<SceneObject>& object) {
  return object && object->isActiveInHierarchy() && selection::reaches(*object);
}

bool isTyping() {
  const auto selected = selection::get();
  const auto field = selected ? selected->get<engine::TextInput>() : nullptr;
  return field && field->isEditing();
}

// A window belongs to the player who opened it. The other player may be fighting.
Ref<engine::Button> buttonOfKeys(const WindowLayer& layer) {
  // Needs a KeyBinding. A window with `usePresses` must have `firstSelected` set.
  const auto* player = KeyBinding::GetPlayer(KeyBinding::Instance->lastActivePlayer());
  const bool escapes = engine::input::keyPressed("Escape") && selection::obeysPointer();
  if (escapes || player->pressed("Cancel") || (layer.isDialog && player->pressed("Pause")))
    return layer.backButton;
  // On a gamepad, this button already clicks the selected control.
  return layer.usePresses && !KeyBinding::menusUseGamepad() && player->pressed("ActionInteract")
             ? layer.firstSelected->get<engine::Button>()
             : nullptr;
}

}  // namespace

Ref<WindowLayer> WindowLayer::innermost() {
  // Destroyed windows leave empty references, which are dropped first so that `back` gives an
  // existing window.
  std::erase_if(layers, [](const Ref<WindowLayer>& layer) { return !layer; });
  return layers.empty() ? nullptr : layers.back();
}

bool WindowLayer::wasRead() {
  constexpr double toRead = 0.6;  // seconds
  const auto layer = innermost();
  // A window shown at 10.0 counts as read from 10.6 on, also in a pause, as the time is unscaled.
  return !layer || engine::time::unscaledNow() >= layer->shownAt_ + toRead;
}

void WindowLayer::restartReadingTime() { shownAt_ = engine::time::unscaledNow(); }

void WindowLayer::open() {
  restartReadingTime();
  // A window that is already open keeps its place in the stack, but its reading time has started
  // again.
  if (!isActiveAndEnabled() || std::ranges::count(layers, Ref(this))) return;
  const auto selected = selection::last();
  const bool isInside = selected && selected->isBelow(object());
  // A focus inside the window itself is no place to return to after closing.
  if (selected && !isInside) prevSelected_ = selected;
  layers.emplace_back(this);
  openedAt_ = engine::time::frameNumber();
  // Must follow the entry in `layers`, since it confines the focus to the innermost window.
  // `canSelect` below then tests against the new area.
  takePresses(true);
  if (KeyBinding::Instance && KeyBinding::Instance->isGamepad()) selection::reveal();
  if (!isInside) selection::set(canSelect(firstSelected) ? firstSelected : nullptr);
}

// With windows A, B and C open, closing B hands its remembered focus to C, so that closing C later
// leads back into A.
void WindowLayer::close() {
  // Comes before the search, because `innermost` may erase entries, which would make `place`
  // invalid.
  const bool wasInnermost = isInnermost();
  const auto place = std::ranges::find(layers, Ref(this));
  if (place == layers.end()) return;
  // The window above can no longer return the focus to this one.
  if (!wasInnermost) place[1]->prevSelected_ = prevSelected_;
  layers.erase(place);
  takePresses(false);
  // The focus and sounds are left alone while the whole scene goes away.
  if (engine::scenes::isUnloading(object().scene())) return;
  if (wasInnermost) selection::set(canSelect(prevSelected_) ? prevSelected_ : nullptr);
  if (std::exchange(wasSeen_, false)) show::menuSound(closeSound);
}

// A closing window is still visible, but takes no input.
void WindowLayer::takePresses(bool on) {
  if (const auto group = get<engine::CanvasGroup>()) group->interactable = on;
  pressed_.Reset();
  confineFocus();
  spendPress();
}

void WindowLayer::lateFrame() {
  pressed_.Reset();
  if (!isInnermost()) return;
  if (!std::exchange(wasSeen_, true)) show::menuSound(openSound);
  // Gives the focus a place again if nothing holds it while it should be visible.
  if (selection::isShown() && !selection::last() && canSelect(firstSelected))
    selection::set(firstSelected);
}

bool WindowLayer::isPressSpent() {
  return (spent.keys && spent.frame == engine::time::frameNumber()) || selection::tookCancel() ||
         (innermost() && isTyping());
}

void WindowLayer::readBack() {
  const auto layer = innermost();
  if (!layer || !layer->backButton || isPressSpent()) return;
  const auto button = buttonOfKeys(*layer);
  if (!button) return;
  // Spent before the click, so the press does nothing else even if the button neither opens nor
  // closes a window.
  spendPress();
  button->click();
}

void WindowLayer::sharePresses(KeyBinding& keys) {
  const bool isSpent = isPressSpent(), toDialog = isDialogOpen();
  // Copied before the loop below clears it. A spent press does not reach the dialog either.
  if (toDialog && !isSpent) innermost()->pressed_ = keys.InputData().WasPressed;
  if (toDialog || isSpent)
    for (InputData& in : keys._inputData) in.WasPressed.Reset();
}
