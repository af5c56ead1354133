/*
 * Moves a drawn pointer to the mouse each frame, or hands a picture to the system's pointer. The
 * options choose between the two and fix the type or let screens change it: UpdateType is ignored
 * unless the mode is automatic, while UpdateTypeForced always applies. SetVisible alone decides
 * what is seen, for both kinds of pointer, and also sets the mouse lock. With a gamepad the
 * pointer rests until the mouse moves.
 */
#include "game/ui/kit/cursor.h"

#include "engine/assets/resources.h"
#include "engine/core/time.h"
#include "engine/core/types/type.h"
#include "engine/input/devices.h"
#include "engine/platform/device.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "engine/ui/rect_transform.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(CustomCursorManager, isEnabled, defaultSize, defCursor, altCursor, altHotSpot,
          _gamepadHideDelay, _gamepadMoveThreshold, cursorsArray, rect)

namespace input = engine::input;
using engine::Ref;

static bool isInputType(InputTypes type) { return SettingsManager::input_type() == type; }

Ref<CustomCursorManager> CustomCursorManager::ensureInstance() {
  constexpr char path[] = "Other/Canvas - Custom Cursor";
  // The new object's created() fills Instance, which is why it is read again for the result.
  if (!Instance && engine::resources::exists(path))
    engine::spawn(engine::resources::find<engine::SceneObject>(path));
  return Instance;
}

void CustomCursorManager::created() {
  // A second copy removes itself, so the first one and its state survive a change of scene.
  if (Instance) return engine::destroy(Ref(&object()));
  Instance = this;
  followOptions();
  if (rect) rect->size = defaultSize;
  UpdateSize();
  SetVisible(isEnabled && isInputType(InputTypes::PC));
  // Without this, the first frame could take the distance from zero to the mouse for a movement
  // and wake the pointer.
  _lastMousePosition = input::mouse();
  engine::scenes::keep(&object());
}

void CustomCursorManager::followOptions() {
  using Mode = SettingsManager::CursorMods;
  const Mode mode = SettingsManager::inp_cursorMod();
  // Every mode but Aim starts with the arrow; in Auto, UpdateType may replace it later.
  UpdateSettings(SettingsManager::inp_cursorSystem(), mode == Mode::Auto,
                 mode == Mode::Aim ? CursorTypes::Aim : CursorTypes::MainArrow);
}

void CustomCursorManager::UpdateSettings(bool system, bool automatic, CursorTypes type) {
  systemCursor = system;
  autoMod = automatic;
  UpdateTypeForced(type);
}

void CustomCursorManager::UpdateType(CursorTypes type) {
  if (autoMod) UpdateTypeForced(type);
}

void CustomCursorManager::UpdateTypeForced(CursorTypes type) {
  SetVisible(!systemCursor);
  if (systemCursor) {
    const bool aims = type == CursorTypes::Aim;
    // The crosshair points with its centre, the arrow with the zero point of its picture.
    return input::cursorPicture(aims ? altCursor : defCursor, aims ? altHotSpot : engine::Vec2{});
  }
  for (auto [kind, image] : cursorsArray)
    if (image) image->setActive(kind == type);
}

void CustomCursorManager::UpdateSize() {
  if (rect) rect->object().localScale(SettingsManager::inp_cursorSize());
}

void CustomCursorManager::SetVisible(bool visible) {
  const bool gamepad = isInputType(InputTypes::GAMEPAD), pc = isInputType(InputTypes::PC);
  // The time starts at -1, so with a gamepad the pointer rests until the first movement.
  const bool rests = gamepad && engine::time::unscaledNow() > _gamepadVisibleUntil;
  const bool shown = visible && !systemCursor && !rests;
  // Only the object of rect is hidden. This one stays active so that lateFrame keeps running and
  // can show the pointer again.
  object().setActive(true);
  if (rect) rect->object().setActive(shown);
  // When a desktop computer simulates a phone, the mouse is the finger and must be visible.
  const bool isFinger = !pc && engine::platform::device() == engine::platform::Device::Phone;
  input::cursorVisible((systemCursor && !rests) || (isFinger && !shown));
  input::cursorLocked(pc && !systemCursor && !shown);
  isVisible = shown || systemCursor;
}

// With a delay of 2, a movement at second 10 keeps the pointer until second 12. The time must be
// set before SetVisible, which reads it.
void CustomCursorManager::WakeFromMouse() {
  if (isInputType(InputTypes::GAMEPAD))
    _gamepadVisibleUntil = engine::time::unscaledNow() + _gamepadHideDelay;
  SetVisible(true);
}

void CustomCursorManager::lateFrame() {
  if (!isEnabled || !rect) return;
  const engine::Vec2 mouse = input::mouse();
  const bool gamepad = isInputType(InputTypes::GAMEPAD);
  // The distance is measured from the last frame, so a slow drift of half a pixel per frame never
  // wakes the pointer at a threshold of 1.
  if (gamepad && distance(mouse, _lastMousePosition) > _gamepadMoveThreshold) WakeFromMouse();
  SetVisible(gamepad || isInputType(InputTypes::PC));
  rect->anchored = get<engine::RectTransform>()->fromScreen(mouse);
  _lastMousePosition = mouse;
}
