#pragma once

#include <functional>

#include "engine/core/component.h"

// A form that is made anew after a change takes away what its author is just using. So it waits
// while he holds a button, has opened a list, or types on.
//
//   if (isInUse(object())) rebuild_ = start(onceUnused(object(), [this] { build(); }));
bool isInUse(const engine::SceneObject& window);
engine::Routine onceUnused(engine::Ref<engine::SceneObject> window, std::function<void()> then);

// For what deletes a row: the next one moves up, and would get the second press of a double click.
std::function<void()> oncePerDoubleClick(const std::function<void()>& action);
