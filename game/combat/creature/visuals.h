#pragma once

#include <map>

#include "engine/scene/scene_object.h"

// Removes the visual effect of this kind from a body.
template <class Kind>
void removeVisual(std::map<Kind, engine::Ref<engine::SceneObject>>& visuals, Kind kind) {
  const auto shown = visuals.find(kind);
  if (shown == visuals.end()) return;
  if (shown->second) engine::destroy(shown->second);
  visuals.erase(shown);
}
