#pragma once

#include <string>

#include "engine/core/types/values.h"

// Makes objects that the other players see too. Offline, and for templates that no peer knows, the
// copy is an ordinary one.
class CustomNetwork {
 public:
  static engine::Ref<engine::SceneObject> Instantiate(engine::Ref<engine::SceneObject> go,
                                                      engine::Vec3 position, float rotation = 0);
  static engine::Ref<engine::SceneObject> Instantiate(
      const std::string& path, engine::Vec3 position,
      float rotation = 0);  // none: no such template
  static void DisableReaction(
      engine::Ref<engine::SceneObject> entity);  // hides what another peer owns
};
