#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"

// Loads and copies object trees. The results are complete, but inactive and in no scene, and have
// had no callbacks; scenes and spawn() take care of that. For templates, use resources::find.
namespace engine {

struct TreeBuilder {
  // Returns the root objects in a scene's file, which the caller then owns. Names are not
  // case-sensitive. Throws if there is no such scene.
  static std::vector<SceneObject*> loadScene(std::string_view name);
  static bool sceneExists(std::string_view name);
  // Return the scene's name as spelled by its file, and that file; empty if there is none.
  static std::string sceneName(std::string_view name);
  static std::string sceneFile(std::string_view name);
  static std::vector<std::string> sceneNames();  // sorted

  // Copies a template or a live object with everything below it. The caller owns the copy.
  // References within the model become references within the copy.
  static SceneObject* copy(const SceneObject& model);

  // Building blocks of trees.
  static SceneObject* make(SceneObject* parent);
  static Component& add(SceneObject& object, const Type& type);
  static void enable(Component& component, bool on);
  static void activate(SceneObject& object, bool on);
  static void place(SceneObject& object, Vec3 position, float angle, Vec2 scale);
  static void markTemplate(SceneObject& tree);

  // Deletes a template, or a tree that belongs to no scene.
  static void discard(SceneObject* tree);
};

}  // namespace engine
