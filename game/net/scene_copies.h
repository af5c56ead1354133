#pragma once

#include "engine/core/ref.h"

namespace engine {
class SceneObject;
}

// Each game loads the objects of a scene, but all players must share the same ones. So the host
// shares its objects, and the others replace theirs.
namespace sharing {

// Whether other games can create the object. If not, they have it as a part of something else.
bool hasTemplate(const engine::SceneObject& object);
// Moves an object and all shared ones below it out of their parents. Not for use with `replace`,
// whose new object has the same parts.
void detachAll(engine::SceneObject& object);
// Shares an object. Other games create it from its saved template, whatever its name is.
void attach(engine::SceneObject& object);
// Creates a shared object in place of the old one, which no longer touches anything and is
// destroyed by its owner. Returns empty if there is no such template.
engine::Ref<engine::SceneObject> replace(engine::SceneObject& old,
                                         const engine::Ref<engine::SceneObject>& model);
// For attached objects: shares changes, such as being used up. See object_states.
void shareChanges(const engine::SceneObject& object);
// Returns the template named by its `SavingObject`, or empty.
engine::Ref<engine::SceneObject> templateOf(const engine::SceneObject& object);

}  // namespace sharing
