#include "game/input/touch_move.h"

#include "engine/core/types/type.h"
#include "engine/input/touch_stick.h"
#include "engine/platform/window.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/control.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/kinds.h"
#include "game/foundation/autosave.h"
#include "game/foundation/keys/settings.h"
#include "game/foundation/prefs.h"
#include "game/input/key_binding.h"
#include "game/ui/settings/settings_manager.h"

COMPONENT(UI_move, id, screenPointRelative, raycastTargetImage, moveStick, onlySingleMod,
          onlyTouchScreen)

using engine::Vec2;

void UI_move::enabled() { Load(); }

void UI_move::ChangeMoveState(bool activate) {
  moveUI = activate;
  if (raycastTargetImage) raycastTargetImage->setEnabled(activate);
  if (moveStick) moveStick->setEnabled(!activate);
  if (const auto button = get<engine::Control>()) button->setEnabled(!activate);
}

void UI_move::Load() {
  if (onlySingleMod && KeyBinding::isSplitScreen()) return;
  if (onlyTouchScreen && SettingsManager::input_type() > InputTypes::ARROWS) return;
  const std::string wasReset = "1.35_reset_" + id;
  if (!FileBasedPrefs::HasKey(id + "_x") || !FileBasedPrefs::HasKey(wasReset)) {
    ResetMethod();
    return FileBasedPrefs::SetInt(wasReset, 1);
  }
  Vec2 share{FileBasedPrefs::GetFloat(id + "_x", 0), FileBasedPrefs::GetFloat(id + "_y", 0)};
  if (share.x == 0) share.x = screenPointRelative.x;
  if (share.y == 0) share.y = screenPointRelative.y;
  Place(share);
}

void UI_move::ResetMethod() {
  Place(screenPointRelative);
  Store(screenPointRelative);
}

engine::Routine UI_move::HardResetStick() {
  co_await engine::nextFrame();
  FileBasedPrefs::SetInt(keys::stick, 1);
  moveStick->followsThumb = true;
  ResetMethod();
  FileBasedPrefs::SetInt("1.32.1_ResetStick", 1);
  Load();
  co_await engine::nextFrame();
  moveStick->setEnabled(true);  // the stick's own position is relative to this control
  co_await engine::nextFrame();
  moveStick->reposition();
  moveStick->setEnabled(false);
  co_await engine::nextFrame();
  std::exchange(moveStick, {})->setEnabled(true);
  setEnabled(false);
}

engine::Int2 UI_move::GetCurrentResolution() {
  const engine::Int2 screen = engine::window::size();
  return {std::max(1, screen.x), std::max(1, screen.y)};
}

void UI_move::dragged(const engine::PointerEvent& event) {
  const engine::Int2 screen = GetCurrentResolution();
  // Keeps the control on the screen when the finger leaves it.
  const auto shareOf = [](float at, int side) {
    return std::clamp(at / float(side), 0.01f, 0.99f);
  };
  const Vec2 share{shareOf(event.position.x, screen.x), shareOf(event.position.y, screen.y)};
  Place(share);
  Store(share);
}

void UI_move::Place(Vec2 share) {
  const auto rect = get<engine::RectTransform>();
  rect->anchorMin = rect->anchorMax = share;
  rect->anchored = {};
}

void UI_move::Store(Vec2 share) const {
  storeOption(id + "_x", share.x);
  storeOption(id + "_y", share.y);
}
