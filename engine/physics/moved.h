#pragma once

namespace engine {
class SceneObject;
// An object with a body or collider at or below it has another place now.
void physicsMoved(SceneObject& object);
}  // namespace engine
