#pragma once

namespace engine {
class SceneObject;
// Called when an object was moved, isolated, destroyed (isGone) or lost a component, if it or an
// object below it is watched by SceneObject::watchPlace.
void physicsMoved(SceneObject& object);
}  // namespace engine
