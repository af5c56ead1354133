#pragma once

#include "engine/core/ref.h"

namespace engine {
class SceneObject;
}

// A scene brings its things along for every player, but all must have the same ones. So the host
// shares his, and the others give up theirs.
namespace sharing {

// Others can make it too. Else it is theirs already: a part of another thing, or of the scene.
bool hasTemplate(const engine::SceneObject& object);
// What is shared below it, and it too, hangs on nothing any more. Not before `replace`: the new one
// brings the same along.
void detachAll(engine::SceneObject& object);
// Others copy the template that it was saved or placed as, whatever its name is here.
void attach(engine::SceneObject& object);
// A new one stands in the same place, which all players see. The old one no longer touches
// anything, and its owner destroys it. None: there is no such template.
engine::Ref<engine::SceneObject> replace(engine::SceneObject& old,
                                         const engine::Ref<engine::SceneObject>& model);
// Once it is attached: copies become as it is, such as used up. See objectStates.
void keepAlike(const engine::SceneObject& object);
// The template that its `SavingObject` names. None: it has none, or nobody knows it.
engine::Ref<engine::SceneObject> templateOf(const engine::SceneObject& object);

}  // namespace sharing
