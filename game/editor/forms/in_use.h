#pragma once

#include <functional>

#include "engine/core/component.h"

// Recreating a form removes what the author is using. So it waits while they hold a button, have a
// list open or are typing.
bool isInUse(const engine::SceneObject& window);
engine::Routine onceUnused(engine::Ref<engine::SceneObject> window, std::function<void()> then);

// For deleting rows: the next row moves up, and a double click would delete it too.
std::function<void()> oncePerDoubleClick(const std::function<void()>& action);
