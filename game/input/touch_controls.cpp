#include "game/input/touch_controls.h"

#include "engine/core/type.h"
#include "engine/input/devices.h"
#include "engine/ui/graphic.h"
#include "engine/ui/rect_transform.h"
#include "game/dungeon/kinds.h"
#include "game/ui/settings_manager.h"

COMPONENT(MovementArrows, up, right, down, left)
COMPONENT(RightPanel)

using engine::Vec2;

engine::Ref<MovementArrows> MovementArrows::Instance;
engine::Ref<RightPanel> RightPanel::Instance;

void MovementArrows::created() { Instance = this; }

Vec2 MovementArrows::Direction() {
  const std::vector<engine::input::Touch>& touches = engine::input::touches();
  int arrow = 0;
  for (const auto& rect : {up, right, down, left}) {
    const auto lies = [&rect](const engine::input::Touch& touch) {
      return !touch.ended && rect->contains(touch.position);
    };
    if (rect) enters[std::size_t(arrow)] = std::any_of(touches.begin(), touches.end(), lies);
    ++arrow;
  }
  if (touches.empty() || touches[0].position.x < 0.5f) enters = {};
  direction = {enters[1] ? 1.f : enters[3] ? -1.f : 0.f, enters[0] ? 1.f : enters[2] ? -1.f : 0.f};
  return direction.unit();
}

void RightPanel::created() { Instance = this; }

void RightPanel::started() {
  image = get<engine::Image>();
  if (image) image->catchesPointer = true;
}

bool RightPanel::pointerPressed(const engine::PointerEvent&) {
  const InputTypes type = SettingsManager::input_type();
  if (type == InputTypes::PC && image) image->catchesPointer = false;  // clicks are for the world
  if (type == InputTypes::STICK || type == InputTypes::ARROWS) _runPressed = true;
  return true;
}

void RightPanel::pointerReleased(const engine::PointerEvent&) {
  const InputTypes type = SettingsManager::input_type();
  if (type == InputTypes::STICK || type == InputTypes::ARROWS) _runPressed = false;
}
