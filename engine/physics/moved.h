#pragma once

namespace engine {
class SceneObject;
// An object that is watched by SceneObject::watchPlace, or has such a one below it, has another
// place now, or was isolated or destroyed (isGone).
void physicsMoved(SceneObject& object);
}  // namespace engine
