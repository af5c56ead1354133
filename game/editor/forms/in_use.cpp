/*
 * Delays the rebuilding of a form until the author's input is finished, and drops the second press
 * of a double click. isInUse polls the mouse, the touches and the fields below a window.
 * onceUnused waits on that in a routine and then runs the callback.
 */
#include "game/editor/forms/in_use.h"

#include <algorithm>

#include "engine/core/routine.h"
#include "engine/core/time.h"
#include "engine/input/devices.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/double_press.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/text/text_input.h"

bool isInUse(const engine::SceneObject& window) {
  if (engine::input::mouseHeld(0) || !engine::input::touches().empty()) return true;
  const auto isOpen = [](const auto& list) { return list->isOpen(); };
  const auto isTyped = [](const auto& field) { return field->isEditing(); };
  return std::ranges::any_of(window.getAllInChildren<engine::Dropdown>(), isOpen) ||
         std::ranges::any_of(window.getAllInChildren<engine::TextInput>(), isTyped);
}

engine::Routine onceUnused(engine::Ref<engine::SceneObject> window, std::function<void()> then) {
  // The wait also ends when the window is gone, because it could never become unused then. The
  // callback is skipped in that case.
  co_await engine::until([window] { return !window || !isInUse(*window); });
  if (window) then();
}

std::function<void()> oncePerDoubleClick(const std::function<void()>& action) {
  if (!action) return {};
  return [action] {
    constexpr double longest = engine::DoublePress::slowestInList;
    // Starting at -longest lets a first click at time 0 through: 0 - (-longest) is not less than
    // longest.
    static double last = -longest;  // shared by all rows; time restarts at 0 in a new game
    const double now = engine::time::unscaledNow();
    if (now >= last && now - last < longest) return;
    last = now;
    action();
  };
}
