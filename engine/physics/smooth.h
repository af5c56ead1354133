#pragma once

namespace engine {

class SceneObject;

// Steps of physics and pictures come at different times. So that bodies, and cameras that follow
// them, don't judder, pictures show them on their way between their last two places. Everything
// else reads where they are.
namespace smooth {

void add(SceneObject& object);
void remove(SceneObject& object);

// While it lives, objects stand where they are to be drawn.
struct Places {
  Places();
  ~Places();
  Places(const Places&) = delete;
};

}  // namespace smooth
}  // namespace engine
