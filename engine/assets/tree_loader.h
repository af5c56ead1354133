#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/scene_object.h"

// Object trees from files, and copies of trees. They are complete (components, values, references
// by name) but without life: in no scene, inactive in the hierarchy, and no callback has run.
// Scenes and spawn() take them over from there. Templates come from resources::find.
namespace engine {

struct TreeBuilder {
  // The objects without parent of a scene's file, in order; the caller owns them. Names match
  // without regard to case. An unknown name throws.
  static std::vector<SceneObject*> loadScene(std::string_view name);
  static bool sceneExists(std::string_view name);
  // As its file spells it, and that file, in whatever folder; empty when there is none.
  static std::string sceneName(std::string_view name);
  static std::string sceneFile(std::string_view name);
  static std::vector<std::string> sceneNames();  // sorted

  // A copy of a template or of a live object with all below it, owned by the caller. References
  // that point into the model point into the copy.
  static SceneObject* copy(const SceneObject& model);

  // What trees are made with.
  static SceneObject* make(SceneObject* parent);
  static Component& add(SceneObject& object, const Type& type);
  static void enable(Component& component, bool on);
  static void activate(SceneObject& object, bool on);
  static void place(SceneObject& object, Vec3 position, float angle, Vec2 scale);
  static void markTemplate(SceneObject& tree);

  // An object that nobody has taken over, or a template, with all below it.
  static void discard(SceneObject* tree);
};

}  // namespace engine
