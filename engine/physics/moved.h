#pragma once

namespace engine {
class SceneObject;
// An object that is watched by SceneObject::watchPlace, or has such a one below it, has another
// place now, was isolated or destroyed (isGone), or lost a component.
void physicsMoved(SceneObject& object);
}  // namespace engine
