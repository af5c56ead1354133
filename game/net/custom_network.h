#pragma once

#include <string>

#include "engine/core/types/values.h"

// Creates objects in all games of a session. Offline, or if the others do not know the template, it
// only creates an ordinary copy.
class CustomNetwork {
 public:
  static engine::Ref<engine::SceneObject> Instantiate(engine::Ref<engine::SceneObject> go,
                                                      engine::Vec3 position, float rotation = 0);
  static engine::Ref<engine::SceneObject> Instantiate(
      const std::string& path, engine::Vec3 position,
      float rotation = 0);  // empty if there is no such template
  // Hides an object of another game.
  static void DisableReaction(engine::Ref<engine::SceneObject> entity);
};
