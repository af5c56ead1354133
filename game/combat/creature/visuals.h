#pragma once

#include <map>

#include "engine/scene/scene_object.h"

// What a body shows for each effect of a kind, in the scene until it is taken off.
template <class Kind>
void takeOff(std::map<Kind, engine::Ref<engine::SceneObject>>& visuals, Kind kind) {
  const auto shown = visuals.find(kind);
  if (shown == visuals.end()) return;
  if (shown->second) engine::destroy(shown->second);
  visuals.erase(shown);
}
