/*
 * Turns touches and pointer events into a movement direction and a run flag, and shows or hides
 * hints according to the saved input type. Arrows are polled through Direction(), while the stick
 * keeps InputDirection up to date from presses and drags. MoveVJ wraps a stick: it moves it under
 * the finger, passes the events on and puts it back on release.
 */
#include "game/input/touch.h"

#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text/label.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(MovementArrows, up, right, down, left)
COMPONENT(RightPanel)
COMPONENT(VirtualJoystick, joystickImage, joystickRange, rangeMod)
COMPONENT(MoveVJ)
COMPONENT(ActiveIfGamepad, deactive)

using engine::PointerEvent;
using engine::Vec2;

engine::Ref<MovementArrows> MovementArrows::Instance;
engine::Ref<RightPanel> RightPanel::Instance;

static bool isTouchLayout() {
  const InputTypes type = SettingsManager::input_type();
  return type == InputTypes::STICK || type == InputTypes::ARROWS;
}

// --- Arrows ---

void MovementArrows::created() { Instance = this; }

Vec2 MovementArrows::Direction() {
  const std::vector<engine::input::Touch>& touches = engine::input::touches();
  int arrow = 0;
  // The order fixes the indices used below: 0 up, 1 right, 2 down, 3 left. The counter also
  // advances for an unset rectangle, so the others keep their places.
  for (const auto& rect : {up, right, down, left}) {
    const auto lies = [&rect](const engine::input::Touch& touch) {
      return !touch.ended && rect->contains(touch.position);
    };
    if (rect) enters[std::size_t(arrow)] = std::any_of(touches.begin(), touches.end(), lies);
    ++arrow;
  }
  if (touches.empty() || touches[0].position.x < 0.5f) enters = {};
  // Right wins over left and up over down. Up and right together give (1, 1), which unit()
  // shortens to about (0.71, 0.71), so diagonals are no faster.
  direction = {enters[1] ? 1.f : enters[3] ? -1.f : 0.f, enters[0] ? 1.f : enters[2] ? -1.f : 0.f};
  return direction.unit();
}

// --- Running ---

void RightPanel::created() { Instance = this; }

void RightPanel::started() {
  image = get<engine::Image>();
  if (image) image->catchesPointer = true;
}

bool RightPanel::pointerPressed(const PointerEvent&) {
  if (isTouchLayout()) _runPressed = true;
  // With a mouse, further clicks must reach what is below.
  if (SettingsManager::input_type() == InputTypes::PC && image) image->catchesPointer = false;
  return true;
}

void RightPanel::pointerReleased(const PointerEvent&) {
  if (isTouchLayout()) _runPressed = false;
}

// --- Sticks ---

void VirtualJoystick::started() {
  // Relies on the hierarchy: the image's parent is the part that moves, and its grandparent is the
  // ring that measures the touch.
  const auto parent = joystickImage->object().parent();
  joystickObject = parent->get<engine::RectTransform>();
  axisObject = parent->parent()->get<engine::RectTransform>();
  show(false);
}

void VirtualJoystick::show(bool on) {
  touched = on;
  joystickImage->colour = on ? engine::Colour{0.5f, 0.5f, 0.5f, 1} : engine::Colour{0, 0, 0, 0};
  if (const auto ring = axisObject->get<engine::Image>()) ring->setEnabled(on);
  // Letting go recentres the stick and clears the direction; otherwise the last one would persist.
  if (on) return;
  joystickObject->anchored = {};
  InputDirection = {};
}

bool VirtualJoystick::pointerPressed(const PointerEvent& event) {
  show(true);
  // Makes the press itself count, before any drag.
  dragged(event);
  return true;
}

bool VirtualJoystick::dragBegan(const PointerEvent& event) {
  dragged(event);
  return true;
}

void VirtualJoystick::dragged(const PointerEvent& event) {
  // Half the range is full deflection. With a range of 200, a touch 50 from the centre gives 0.5
  // and puts the handle at 0.5 * 200 / 2 = 50, under the finger; beyond 100 the length stays 1.
  const Vec2 way =
      (axisObject->fromScreen(event.position) - axisObject->rect().centre()) * 2 / _range();
  InputDirection = way.length() > 1 ? way.unit() : way;
  joystickObject->anchored = InputDirection * _range() / 2;
}

void VirtualJoystick::pointerReleased(const PointerEvent&) { show(false); }

void MoveVJ::started() {
  VJ = object().getInChildren<VirtualJoystick>();
  VJ_RT = VJ->get<engine::RectTransform>();
  VJ_startPosition = VJ_RT->anchored;
  RT = get<engine::RectTransform>();
}

bool MoveVJ::pointerPressed(const PointerEvent& event) {
  // A second finger must not move a stick that is already held.
  if (VJ->touched) return false;
  // Shifts the stick by the finger's distance from its centre, so that later drags are measured
  // from where the finger landed.
  VJ_RT->anchored += VJ_RT->fromScreen(event.position) - VJ_RT->rect().centre();
  return VJ->pointerPressed(event);
}

bool MoveVJ::dragBegan(const PointerEvent& event) { return VJ->dragBegan(event); }

void MoveVJ::dragged(const PointerEvent& event) { VJ->dragged(event); }

void MoveVJ::pointerReleased(const PointerEvent& event) {
  VJ_RT->anchored = VJ_startPosition;
  VJ->pointerReleased(event);
}

// --- Hints ---

void ActiveIfGamepad::enabled() {
  // Read only here, so a changed setting shows after the hint is next enabled.
  show = FileBasedPrefs::GetInt(keys::input, 0) == int(InputTypes::GAMEPAD);
  image = get<engine::Image>();
  if (!image) text = get<engine::Label>();
  // The random interval spreads the checks of many hints over different steps.
  time_delay = engine::cosmeticRandom().range(0.5f, 1.5f);
  apply();
}

void ActiveIfGamepad::physicsStep() {
  const auto now = engine::time::nowSeconds();
  if (now <= time) return;
  apply();
  time = now + time_delay;
}

void ActiveIfGamepad::apply() {
  // With deactive set, the hint is inverted: it shows for every input type except the gamepad.
  const bool on = show != deactive;
  if (image && image->isEnabled() != on) image->setEnabled(on);
  if (text && text->isEnabled() != on) text->setEnabled(on);
}
